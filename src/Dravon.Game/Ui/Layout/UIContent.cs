namespace Dravon;

/// <summary>How far a picture is stretched to fill the room it is given.</summary>
public static class UIContent
{
    public enum Stretch { None, Fill, Uniform, UniformToFill, FillHorizontal, FillVertical }

    public enum StretchDirection { UpOnly, DownOnly, Both }

    /// <returns>The factors for the content's width and height.</returns>
    public static Size ComputeScaleFactor(
        Size availableSize, Size contentSize, Stretch stretch, StretchDirection stretchDirection)
    {
        var anyWidth = float.IsPositiveInfinity(availableSize.Width);
        var anyHeight = float.IsPositiveInfinity(availableSize.Height);
        if (stretch == Stretch.None || (anyWidth && anyHeight))
            return new(1, 1);

        var x = contentSize.Width == 0 ? 0 : availableSize.Width / contentSize.Width;
        var y = contentSize.Height == 0 ? 0 : availableSize.Height / contentSize.Height;
        if (anyWidth)
            x = y;
        else if (anyHeight)
            y = x;

        (x, y) = stretch switch
        {
            Stretch.None or Stretch.Fill => (x, y),
            Stretch.Uniform => (MathF.Min(x, y), MathF.Min(x, y)),
            Stretch.UniformToFill => (MathF.Max(x, y), MathF.Max(x, y)),
            Stretch.FillHorizontal => (x, MathF.Min(1, x)),
            Stretch.FillVertical => (MathF.Min(1, y), y),
        };

        return stretchDirection switch
        {
            StretchDirection.UpOnly => new(MathF.Max(x, 1), MathF.Max(y, 1)),
            StretchDirection.DownOnly => new(MathF.Min(x, 1), MathF.Min(y, 1)),
            StretchDirection.Both => new(x, y),
        };
    }
}
