namespace Dravon;

/// <summary>What a grid's rows and columns have in common: the sizes that its passes work out for them.</summary>
public abstract class UIGridLayout
{
    public abstract UIGridLength UserSize { get; }

    public abstract float UserMinSize { get; }

    public abstract float UserMaxSize { get; }

    /// <summary>The kind in this pass: where there is no end of room, a star counts as Auto.</summary>
    [Runtime]
    public UIGrid.LayoutTimeSizeType SizeType { get; set; }

    /// <summary>What the track's content has been found to need.</summary>
    [Runtime]
    public float MinSize { get; set; }

    /// <summary>The room that the track's cells are measured with.</summary>
    [Runtime]
    public float MeasureSize { get; set; }

    /// <summary>Scratch during the passes; the track's size after arrange.</summary>
    [Runtime]
    public float SizeCache { get; set; }

    /// <summary>Where the track begins after arrange. The first track holds the size of all instead.</summary>
    [Runtime]
    public float FinalOffset { get; set; }

    /// <summary>The authored limit, in scaled units.</summary>
    public float MaxSize => UIUtility.AdjustForDefinition(UserMaxSize);

    public float MinSizeForArrange => MinSize;

    public float PreferredSize =>
        SizeType == UIGrid.LayoutTimeSizeType.Auto ? MinSize : MathF.Max(MinSize, MeasureSize);

    public void UpdateMinSize(float minSize)
    {
        if (minSize > MinSize)
            MinSize = minSize;
    }

    public void OnBeforeLayout() => MinSize = 0;

    /// <summary>Reads a length with optional limits: "Auto", "2*:100..300", "*:..200".</summary>
    private protected static (UIGridLength Length, float Min, float Max) ParseTrack(string text)
    {
        if (text.Split(':', 2) is not [var length, var limits])
            return (UIGridLength.Parse(text), 0, float.PositiveInfinity);

        if (limits.Split("..", StringSplitOptions.TrimEntries) is not [var min, var max])
            throw new FormatException($"\"{text}\" is no grid track: write its limits as least..most");

        return (
            UIGridLength.Parse(length),
            min == "" ? 0 : float.Parse(min),
            max == "" ? float.PositiveInfinity : float.Parse(max));
    }
}
