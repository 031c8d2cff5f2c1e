namespace Dravon.Engine;

/// <summary>How the edges of the world's picture are kept from looking like stairs.</summary>
enum Edges
{
    /// <summary>Four samples a pixel. That more than doubles what a picture costs a processor.</summary>
    Sampled,

    /// <summary>The finished picture is blurred along its edges.</summary>
    Smoothed,
    Hard,
}

/// <summary>One rung of the ladder that a slow machine climbs down. The interface is never touched by it.</summary>
/// <param name="Scale">The size of the world's picture, as a share of the window's.</param>
readonly record struct PictureDetail(float Scale, Edges Edges, int ShadowSize, bool CoarseModels)
{
    public static readonly PictureDetail[] FullLadder =
    [
        new(1, Edges.Sampled, 2048, CoarseModels: false),
        new(1, Edges.Smoothed, 1024, CoarseModels: false),
        new(0.7f, Edges.Smoothed, 1024, CoarseModels: true),
    ];

    public static readonly PictureDetail[] SoftwareLadder =
    [
        new(1, Edges.Sampled, 1024, CoarseModels: false),
        new(1, Edges.Smoothed, 1024, CoarseModels: false),
        new(0.7f, Edges.Smoothed, 1024, CoarseModels: true),
        new(0.7f, Edges.Hard, 1024, CoarseModels: true),
        new(0.5f, Edges.Hard, 1024, CoarseModels: true),
    ];

    // With fewer pixels than this, one could no longer tell who stands there.
    const float LeastPixels = 360 * 640;

    public int Samples => Edges == Edges.Sampled ? 4 : 1;

    public float ScaleFor(int windowWidth, int windowHeight) =>
        MathF.Max(Scale, MathF.Min(MathF.Sqrt(LeastPixels / (windowWidth * windowHeight)), 1));
}
