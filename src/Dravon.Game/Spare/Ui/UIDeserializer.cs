namespace Dravon;

/// <summary>Names the layout document of a tree. The skins that came with it go when it goes.</summary>
public sealed class UIDeserializer : Script
{
    public string LayoutID { get; set; } = "";

    public string OverrideSkin { get; set; } = "";

    [Runtime]
    public UISkin? RootSkin { get; set; }

    protected override void OnDestroyed()
    {
        // Released first and followed then, so that a chain which leads back to itself ends.
        for (; RootSkin != null; RootSkin = UIManager.GetSkin(RootSkin.DerivedFrom))
            UIManager.ReleaseSkin(RootSkin);
    }
}
