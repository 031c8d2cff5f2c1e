namespace Dravon;

/// <summary>A font with its size and materials.</summary>
public sealed class UIFontStyle : DataAsset
{
    public static void Substitute(UIFontStyle used, UIFontStyle best) => EventManager.BroadcastEvent("FontChanged", null, null);
}
