namespace Dravon.Engine;

/// <summary>How a run of the loop begins.</summary>
public sealed record LoopOptions
{
    /// <summary>Folders that are read as the application's own package. Later ones win.</summary>
    public IReadOnlyList<string> Content { get; init; } = [];

    /// <summary>Of each content folder only these subfolders count. Without them, all of it does.</summary>
    public IReadOnlyList<string>? ContentParts { get; init; }

    /// <summary>
    /// Where settings and saved files lie. Without one, a run gets an empty folder that goes with it.
    /// </summary>
    public string? DataFolder { get; init; }

    /// <summary>The scene whose objects the main scene begins with.</summary>
    public string? FirstScene { get; init; }

    /// <summary>Runs before any content is read, while the window opens: the place to name the game's types.</summary>
    public Action? BeforeContent { get; init; }

    /// <summary>The date at which a headless run begins. Without one it is today's.</summary>
    public DateTime? StartTime { get; init; }

    /// <summary>Where a headless run draws. <see cref="GameLoop.Run"/> always opens a window.</summary>
    public Display Display { get; init; }

    /// <summary>
    /// The game area in pixels. Without it a headless run has 540 by 960, and the game fits the desktop.
    /// </summary>
    public (int Width, int Height)? PictureSize { get; init; }

    /// <summary>
    /// Runs once the window shows its first picture: the place for all that the picture need not wait for.
    /// </summary>
    public Action? FirstPictureShown { get; init; }
}
