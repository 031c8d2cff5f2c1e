namespace Dravon.Engine;

/// <summary>The measures of a set text, in pixels.</summary>
/// <param name="Width">Of the drawn image, outline and shadow included; so is the height.</param>
/// <param name="BearingX">From where the pen starts to the image's left edge.</param>
/// <param name="BearingY">From the first baseline up to the image's top edge.</param>
/// <param name="Descent">Below the baseline, as a positive number.</param>
/// <param name="Advance">How far the pen moves in the longest line.</param>
public readonly record struct TextMetrics(
    int Width, int Height, int BearingX, int BearingY, int Lines,
    float LineHeight, float Ascent, float Descent, float Advance);
