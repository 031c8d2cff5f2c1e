namespace Dravon;

/// <summary>The name by which texts know a font, so that a change of language can put another font behind it.</summary>
public sealed class UIFontStyle : UIStyle
{
    public UIFont? Font = new();

    /// <summary>Among the loaded styles, whatever the case.</summary>
    public static UIFontStyle? Find(string assetName) =>
        Array.Find(InMemory<UIFontStyle>(), style => style.Name.Equals(assetName, StringComparison.OrdinalIgnoreCase));

    /// <summary>From now on both styles have the replacement's font, and every text is set anew.</summary>
    public static void Substitute(UIFontStyle? existingStyle, UIFontStyle? replacementStyle)
    {
        if (existingStyle == null || replacementStyle == null || replacementStyle.Font is not { } font)
            return;

        font.Init(UIManager.Definition, replacementStyle);
        existingStyle.Font = font;
        EventManager.BroadcastEvent(UIFontManager.FontChanged, null, null);
    }

    /// <summary>The font, made ready for the present definition if it was not.</summary>
    /// <param name="toDraw">Whether it must have its texture.</param>
    internal UIFont? ReadyFont(bool toDraw = true)
    {
        if (Font != null && !(toDraw ? Font.CanDraw : Font.CanMeasure))
            Font.Init(UIManager.Definition, this);
        return Font;
    }
}
