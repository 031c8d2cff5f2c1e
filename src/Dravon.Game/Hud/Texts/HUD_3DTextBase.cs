/*
 * Writes one string, in a normal or a low colour, into the text blocks below its host. SetText
 * stores the string and writes it at once if forced; otherwise it waits for TextUpdate, which
 * writes only while the element is showing. Both paths end in HandleStringChange, which fills and
 * recolours the blocks and then calls StringChanged, the hook for subclasses. Override colours
 * taken from a hit go straight to the blocks and leave the text and the two base colours alone.
 */
namespace Dravon;

/// <summary>One text, shown by every <see cref="UITextBlockCustom"/> below the element.</summary>
public class HUD_3DTextBase : HUD_TimelineController
{
    public string TextString = "";
    public Colour ColorNormal = Colour.White, ColorLow = Colour.Red;
    public bool LowValue;
    public bool UseColors = true;

    /// <summary><see cref="TextUpdate"/> applies only a text that has changed.</summary>
    public bool UseStringChangeCheck = true;

    /// <summary>Blocks with "shadow" in their name keep their colour.</summary>
    public bool UseShadowCheck = true;

    string? previousTextString;

    /// <summary>
    /// Compares the text alone, so a flip of LowValue or a new colour does not count as a change
    /// here.
    /// </summary>
    protected virtual bool TextChanged => TextString != previousTextString;

    protected override void OnStarted()
    {
        base.OnStarted();
        HandleStringChange();
    }

    public void SetText(string text, bool forceUpdate)
    {
        TextString = text;
        if (forceUpdate)
            HandleStringChange();
    }

    public void TextUpdate()
    {
        if (IsShowing && (!UseStringChangeCheck || TextChanged))
            HandleStringChange();
    }

    public virtual void HandleStringChange()
    {
        // Noted before the blocks are filled, so TextChanged is already false when StringChanged
        // runs.
        previousTextString = TextString;
        foreach (var block in Host.AllBelow<UITextBlockCustom>())
        {
            block.Text = TextString;
            if (Recolour(block))
                block.Get<HUD_UseZAlpha>().Alive?.MainColor = block.FontColour;
            block.Refresh();
        }

        StringChanged();
    }

    /// <summary>Pale above, the attacker's colour below.</summary>
    public void SetOverrideColoursFromAttackElement(HitInfo? hit)
    {
        // Without a hit, a handler or a defined element the result is null, and the blocks keep
        // the override colours they had. RED gives pure red below and a mix halfway to white
        // above.
        Colour? colour = hit?.AttackDamageHandler?.GetDamageElement() switch
        {
            DamageElement.RED => Colour.Red,
            DamageElement.GREEN => Colour.Green,
            DamageElement.BLUE => Colour.Blue,
            DamageElement.PURPLE => Colour.Magenta,
            DamageElement.YELLOW => Colour.Yellow,
            DamageElement.Undefined or null => null,
        };
        if (colour is not { } bottom)
            return;

        foreach (var block in Host.AllBelow<UITextBlockCustom>())
            block.SetOverrideColours(Colour.Lerp(bottom, Colour.White, 0.5f), bottom);
    }

    protected virtual void StringChanged()
    {
    }

    /// <returns>Whether its colour has changed.</returns>
    protected bool Recolour(UITextBlockCustom block)
    {
        var colour = LowValue ? ColorLow : ColorNormal;
        var isShadow = UseShadowCheck && block.Name.Contains("SHADOW", StringComparison.OrdinalIgnoreCase);
        // False also tells HandleStringChange to leave the block's HUD_UseZAlpha colour as it is.
        if (!UseColors || isShadow || block.FontColour == colour)
            return false;

        block.FontColour = colour;
        block.Get<HUD_AlphaTextFade>().Alive?.SetTextColor(colour);
        return true;
    }
}
