namespace Dravon.Engine;

/// <summary>A rectangle of whole pixels.</summary>
public record struct RectInt(int X, int Y, int Width, int Height)
{
    public readonly int XMax => X + Width;

    public readonly int YMax => Y + Height;

    /// <summary>Reads "x, y, width, height".</summary>
    public static RectInt Parse(string text)
    {
        var n = NumberList.Parse(text, 4);
        return new RectInt((int)n[0], (int)n[1], (int)n[2], (int)n[3]);
    }
}
