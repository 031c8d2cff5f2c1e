using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Dravon.Engine;

/// <summary>Makes the engine's paints for Skia.</summary>
/// <remarks>
/// <c>new SKPaint()</c> asks for the system's default typeface, and on Linux that opens every installed font.
/// </remarks>
static class Brush
{
    static readonly SKFont NoFont = new(SKTypeface.Empty);

    /// <summary>It fills with smooth edges.</summary>
    public static SKPaint Of(SKColor colour)
    {
        var paint = NewPaint(NoFont);
        (paint.Color, paint.IsAntialias) = (colour, true);
        return paint;
    }

    // The one public constructor that leaves the system's fonts alone is marked as obsolete.
    [UnsafeAccessor(UnsafeAccessorKind.Constructor)]
    static extern SKPaint NewPaint(SKFont font);
}
