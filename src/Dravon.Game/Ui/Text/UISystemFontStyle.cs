namespace Dravon;

/// <summary>The name by which free texts know their font.</summary>
public sealed class UISystemFontStyle : UIStyle
{
    public const string SystemFontChanged = "SystemFontChanged";

    public UISystemFont? Font = new();

    /// <summary>Among the loaded styles, whatever the case.</summary>
    public static UISystemFontStyle? Find(string assetName) =>
        Array.Find(
            InMemory<UISystemFontStyle>(), style => style.Name.Equals(assetName, StringComparison.OrdinalIgnoreCase));

    public static void Substitute(UISystemFontStyle? existingStyle, UISystemFontStyle? replacementStyle)
    {
        if (existingStyle == null || replacementStyle == null || replacementStyle.Font == null)
            return;

        existingStyle.Font = replacementStyle.Font;
        EventManager.BroadcastEvent(SystemFontChanged, null, null);
    }
}
