namespace Dravon;

/// <summary>Four whole insets: a margin, a border or a padding. Whoever changes one in place must invalidate.</summary>
public sealed class Thickness
{
    public int Left;
    public int Right;
    public int Top;
    public int Bottom;

    public Thickness()
    {
    }

    public Thickness(int left, int right, int top, int bottom) => Set(left, right, top, bottom);

    public int Horizontal => Left + Right;

    public int Vertical => Top + Bottom;

    /// <summary>Reads "8" (all sides), "8,4" (left and right, top and bottom) or "left,right,top,bottom".</summary>
    public static Thickness Parse(string text) => Array.ConvertAll(text.Split(','), int.Parse) switch
    {
        [var all] => new(all, all, all, all),
        [var sides, var ends] => new(sides, sides, ends, ends),
        [var left, var right, var top, var bottom] => new(left, right, top, bottom),
        _ => throw new FormatException($"\"{text}\" is no thickness: write one, two or four numbers"),
    };

    public void Set(int left, int right, int top, int bottom)
    {
        Left = left;
        Right = right;
        Top = top;
        Bottom = bottom;
    }

    public Thickness WithMoreOnTop(int more) => new(Left, Right, Top + more, Bottom);

    public bool SameAs(Thickness other) =>
        Left == other.Left && Right == other.Right && Top == other.Top && Bottom == other.Bottom;

    public override string ToString() => $"{Left},{Right},{Top},{Bottom}";
}
