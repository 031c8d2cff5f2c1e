namespace Dravon.Engine;

/// <summary>One rung of the ladder that a slow machine climbs down. The interface is never touched by it.</summary>
/// <param name="Scale">The size of the world's picture, as a share of the window's.</param>
readonly record struct PictureDetail(float Scale, int Samples, int ShadowSize, bool CoarseModels)
{
    public static readonly PictureDetail[] FullLadder =
    [
        new(1, Samples: 4, 2048, CoarseModels: false),
        new(1, Samples: 1, 1024, CoarseModels: false),
        new(0.7f, Samples: 1, 1024, CoarseModels: true),
    ];

    public static readonly PictureDetail[] SoftwareLadder =
    [
        new(1, Samples: 4, 1024, CoarseModels: false),
        new(1, Samples: 1, 1024, CoarseModels: false),
        new(1, Samples: 1, 1024, CoarseModels: true),
        new(0.7f, Samples: 1, 1024, CoarseModels: true),
    ];
}
