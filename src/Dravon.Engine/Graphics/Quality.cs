namespace Dravon.Engine;

public enum RenderProfile
{
    /// <summary>Software if the driver says that it has no graphics card.</summary>
    Automatic,
    Full,
    Software,
}

/// <summary>How much a picture may cost. The game's steps never depend on it.</summary>
public static class Quality
{
    static Quality()
    {
        Reset();
        GameLoop.OnReset(Reset);
    }

    public static RenderProfile Render
    {
        get;
        set
        {
            field = value;
            DrawRecords.Invalidate();
        }
    }

    /// <summary>Whether the software profile is in force, by choice or by itself.</summary>
    public static bool Software =>
        Render == RenderProfile.Automatic
            ? GraphicsDevice.Current is { IsSoftware: true }
            : Render == RenderProfile.Software;

    /// <summary>Above 1, finer levels of detail are kept for longer.</summary>
    public static float LodBias { get; set; }

    /// <summary>
    /// How far shadows reach, counted from where the camera first sees something. 0 switches them off.
    /// </summary>
    public static float ShadowDistance { get; set; }

    /// <summary>How often textures of content are halved when they first go to the device.</summary>
    public static int MaxTextureHalving { get; set; }

    /// <summary>With 1, a vertex follows only its strongest bone.</summary>
    public static int SkinBones { get; set; }

    public static bool Anisotropic { get; set; }

    /// <summary>The names that <see cref="Select"/> knows.</summary>
    public static IReadOnlyList<string> Levels { get; } = ["Standard", "Low"];

    public static string Level { get; private set; } = "";

    /// <summary>How far down its profile's ladder the picture has had to go on this machine.</summary>
    internal static int Rung { get; set; }

    internal static PictureDetail[] Ladder => Software ? PictureDetail.SoftwareLadder : PictureDetail.FullLadder;

    internal static PictureDetail Detail => Ladder[Math.Min(Rung, Ladder.Length - 1)];

    /// <summary>Sets distances and limits as the level has them. An unknown name selects the first.</summary>
    public static void Select(string level)
    {
        var low = level == "Low";
        Level = Levels[low ? 1 : 0];
        (LodBias, ShadowDistance, MaxTextureHalving, SkinBones, Anisotropic) =
            low ? (0.5f, 60f, 1, 1, false) : (1f, 150f, 0, 4, true);
    }

    static void Reset()
    {
        Render = RenderProfile.Automatic;
        Rung = 0;
        Select(Levels[0]);
    }
}
