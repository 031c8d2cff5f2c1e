namespace Dravon;

/// <summary>
/// Shrinks the text on its object, a little each step, until it is no higher than the room it was given.
/// </summary>
public sealed class UIScaleTextToFitHeight : Script
{
    const float ScaleStep = 0.05f;
    const float SmallestScale = 0.1f;

    UITextBlock? textBl;

    protected override void OnStarted() => textBl = Get<UITextBlock>();

    protected override void OnStep()
    {
        if (textBl != null && textBl.RenderSize.Height > textBl.FinalRect.Height && textBl.FontScale > SmallestScale)
            textBl.FontScale = MathF.Max(SmallestScale, textBl.FontScale - ScaleStep);
    }
}
