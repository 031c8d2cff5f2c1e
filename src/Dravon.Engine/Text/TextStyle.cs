namespace Dravon.Engine;

/// <summary>How <see cref="TextRaster"/> sets a text. Lengths are pixels.</summary>
/// <param name="Font">A file of content/fonts without its extension, or a name given to AddFont.</param>
public readonly record struct TextStyle(string Font, float Size)
{
    /// <summary>Thickens fonts that are not bold by themselves.</summary>
    public bool Bold { get; init; }

    public bool Italic { get; init; }

    /// <summary>How far the outline reaches beyond the letter.</summary>
    public float Outline { get; init; }

    /// <summary>How far the shadow lies below the letter and its outline.</summary>
    public float Shadow { get; init; }

    /// <summary>
    /// For targets of one channel: 0.5 on the letter's edge, 0 at <see cref="Spread"/> outside it. Outline and
    /// shadow are then the shader's to draw.
    /// </summary>
    public bool DistanceField { get; init; }

    /// <summary>Where shorter lines stand beside the longest.</summary>
    public TextAlign Align { get; init; }

    /// <summary>Lines are broken so that the image is no wider; 0 for no limit.</summary>
    public int MaxWidth { get; init; }

    /// <summary>Lines that do not fit are left out, but never the first; 0 for no limit.</summary>
    public int MaxHeight { get; init; }

    /// <summary>The image holds the ink only, not whole lines: for the glyphs of an atlas.</summary>
    public bool Tight { get; init; }

    /// <summary>The letters in a coloured target.</summary>
    public Colour Fill { get; init; } = new(1, 1, 1, 1);

    /// <summary>Outline and shadow in a coloured target.</summary>
    public Colour Edge { get; init; } = new(0, 0, 0, 1);

    /// <summary>
    /// How far a distance field reaches to each side of the edge. By itself: room for outline and shadow.
    /// </summary>
    public float Spread { get => field > 0 ? field : MathF.Max(4, Outline + Shadow + 1); init; }

    internal float Margin => DistanceField ? Spread : Outline;

    internal bool HasEdge => !DistanceField && (Outline > 0 || Shadow > 0);
}

public enum TextAlign
{
    Left,
    Centre,
    Right,
}
