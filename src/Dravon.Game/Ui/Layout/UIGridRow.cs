namespace Dravon;

/// <summary>A row of a grid. After changing one in place, call <see cref="UIGrid.InvalidateGrid"/>.</summary>
public sealed class UIGridRow : UIGridLayout
{
    public UIGridLength Height { get; set; } = new(1, UIGridUnitType.Star);

    public float MinHeight { get; set; }

    public float MaxHeight { get; set; } = float.PositiveInfinity;

    public override UIGridLength UserSize => Height;

    public override float UserMinSize => MinHeight;

    public override float UserMaxSize => MaxHeight;

    public static UIGridRow Parse(string text)
    {
        var (length, min, max) = ParseTrack(text);
        return new() { Height = length, MinHeight = min, MaxHeight = max };
    }
}
