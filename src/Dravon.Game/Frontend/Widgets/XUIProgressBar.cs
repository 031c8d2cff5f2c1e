/*
 * Shows a number as the filled part of an image and as a text made from a template. The setters
 * for range, value and template only store what they get and mark the bar when it differs; Update,
 * called by the owner after Bind, then draws several changes in one go. Colours, sprites and
 * visibility bypass the mark and apply at once.
 */
namespace Dravon;

/// <summary>A value within a range, as a bar and a text. Changes show at its owner's next update.</summary>
public sealed class XUIProgressBar
{
    UIElement? uiParent;
    UIImage? uiImageValue;
    UITextBlock? uiTextBlockValue;
    float rangeMin, rangeMax, value;
    string valueTextTemplate = "<VALUE> / <MAX>";
    bool needsToRepaint = true;
    bool useMinimalNumbers;

    /// <param name="useMinimalNumbers">Writes 12.4k for 12,400.</param>
    public void Bind(UIElement element, string? template = null, bool useMinimalNumbers = false)
    {
        (uiParent, this.useMinimalNumbers, needsToRepaint) = (element, useMinimalNumbers, true);
        uiImageValue = element.Host.Need<UIImage>("Value");
        uiTextBlockValue = element.Host.Below<UITextBlock>("ValueText");
        // A null template keeps the present one, including one that was set before binding.
        valueTextTemplate = template ?? valueTextTemplate;
    }

    public void SetRange(float min, float max)
    {
        // The mark is only ever added to here, so an unchanged range does not cancel a repaint
        // that another setter asked for.
        needsToRepaint |= (min, max) != (rangeMin, rangeMax);
        (rangeMin, rangeMax) = (min, max);
    }

    public void SetValue(float newValue)
    {
        needsToRepaint |= newValue != value;
        value = newValue;
    }

    public void SetTextTemplate(string template)
    {
        needsToRepaint |= template != valueTextTemplate;
        valueTextTemplate = template;
    }

    /// <summary>A bar without a range keeps its look.</summary>
    public void Update()
    {
        // The mark is dropped even while the range is empty. Nothing is lost, since the SetRange
        // call that opens the range sets it again.
        var due = needsToRepaint && rangeMax > rangeMin;
        needsToRepaint = false;
        if (!due)
            return;

        // Clamps only what is shown; the stored value stays and counts again if the range grows.
        // In a range of 20 to 60, a value of 30 fills (30 - 20) / 40 = 0.25, while the text still
        // says 30.
        var shown = float.Clamp(value, rangeMin, rangeMax);
        uiImageValue.Alive?.FillAmount = (shown - rangeMin) / (rangeMax - rangeMin);
        SetText(valueTextTemplate.Replace("<VALUE>", Format(shown)).Replace("<MAX>", Format(rangeMax)));
    }

    /// <summary>Stands until the next repaint.</summary>
    public void SetText(string text) => uiTextBlockValue.Alive?.Text = text;

    public void SetValueBarColour(Colour colour) => uiImageValue.Alive?.VertexColour = colour;

    public void SetValueBarAtlasSprite(string sprite) => uiImageValue.Alive?.AtlasSprite = sprite;

    public Colour GetTextColour() => uiTextBlockValue.Alive?.FontColour ?? Colour.Black;

    public void SetTextColour(Colour colour) => uiTextBlockValue.Alive?.FontColour = colour;

    public void ShowText(bool state) => uiTextBlockValue.Alive?.Host.Active = state;

    public void SetVisibility(UIElement.VisibilityType visibility) => uiParent.Alive?.Visibility = visibility;

    public void SetActive(bool state) => uiParent.Alive?.Host.Active = state;

    public UIElement? GetUIElement() => uiParent;

    /// <summary>
    /// The short form drops the fraction before formatting.
    /// </summary>
    string Format(float number) => useMinimalNumbers
        ? MenuMode_Helpers.FormatNumberToMinimal((long)number)
        : MenuMode_Helpers.FormatFPNumber(number);
}
