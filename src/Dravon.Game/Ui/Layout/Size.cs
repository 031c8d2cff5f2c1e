namespace Dravon;

/// <summary>A width and a height, as the layout passes hand them to each other.</summary>
public struct Size(float width, float height) : IEquatable<Size>
{
    public float Width = width;
    public float Height = height;

    public static Size Zero => default;

    /// <summary>As much room as anybody may want.</summary>
    public static Size Unbounded => new(float.PositiveInfinity, float.PositiveInfinity);

    /// <summary>Reads "120,40", or "64" for a square. "Auto" stands for NaN: as large as the content.</summary>
    public static Size Parse(string text) => text.Split(',', StringSplitOptions.TrimEntries) switch
    {
        [var both] => new(ParseLength(both), ParseLength(both)),
        [var width, var height] => new(ParseLength(width), ParseLength(height)),
        _ => throw new FormatException($"\"{text}\" is no size: write width,height"),
    };

    public static bool operator ==(Size a, Size b) => a.Width == b.Width && a.Height == b.Height;

    public static bool operator !=(Size a, Size b) => !(a == b);

    /// <summary>Unlike <c>==</c>, this takes NaN to equal NaN.</summary>
    public static bool Equals(Size a, Size b) => a.Width.Equals(b.Width) && a.Height.Equals(b.Height);

    public static bool IsCloseTo(Size a, Size b) =>
        MathF.Abs(a.Width - b.Width) < float.Epsilon && MathF.Abs(a.Height - b.Height) < float.Epsilon;

    public readonly bool Equals(Size other) => Equals(this, other);

    public override readonly bool Equals(object? obj) => obj is Size other && Equals(this, other);

    public override readonly int GetHashCode() => Width.GetHashCode() ^ Height.GetHashCode();

    public override readonly string ToString() => $"{Width} x {Height}";

    public readonly Vector2 ToVector() => new(Width, Height);

    /// <summary>What is left after taking <paramref name="used"/> away; never less than nothing.</summary>
    public readonly Size Less(Size used) => new(MathF.Max(0, Width - used.Width), MathF.Max(0, Height - used.Height));

    static float ParseLength(string text) => text == "Auto" ? float.NaN : float.Parse(text);
}
