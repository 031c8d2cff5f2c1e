namespace Dravon;

/// <summary>A column of a grid. After changing one in place, call <see cref="UIGrid.InvalidateGrid"/>.</summary>
public sealed class UIGridColumn : UIGridLayout
{
    public UIGridLength Width { get; set; } = new(1, UIGridUnitType.Star);

    public float MinWidth { get; set; }

    public float MaxWidth { get; set; } = float.PositiveInfinity;

    public override UIGridLength UserSize => Width;

    public override float UserMinSize => MinWidth;

    public override float UserMaxSize => MaxWidth;

    public static UIGridColumn Parse(string text)
    {
        var (length, min, max) = ParseTrack(text);
        return new() { Width = length, MinWidth = min, MaxWidth = max };
    }
}
