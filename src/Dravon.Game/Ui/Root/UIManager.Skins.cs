namespace Dravon;

public sealed partial class UIManager
{
    static readonly Dictionary<string, UISkin> Skins = [];

    /// <summary>Replaces an earlier skin of the same name.</summary>
    public static void RegisterSkin(UISkin? skin)
    {
        if (skin != null)
            Skins[skin.Name] = skin;
    }

    public static void ReleaseSkin(UISkin? skin)
    {
        if (skin != null)
            Skins.Remove(skin.Name);
    }

    public static UISkin? GetSkin(string? name) => name == null ? null : Skins.GetValueOrDefault(name);
}
