namespace Dravon.Engine;

public enum FogMode
{
    Linear = 1,
    Exponential = 2,
    ExponentialSquared = 3,
}

/// <summary>The air and the light of the sky, the same for all cameras. It begins as a clear day.</summary>
public static class Atmosphere
{
    static Atmosphere()
    {
        Reset();
        GameLoop.OnReset(Reset);
    }

    /// <summary>Shaders spread it into a blue light from above and a warm one from the ground.</summary>
    public static Colour Ambient { get; set; }

    /// <summary>Tints the scenery towards the picture's edges. White does nothing.</summary>
    public static Colour Vignette { get; set; }

    /// <summary>Light from the camera, so that people and walls have a shape with the sun behind them.</summary>
    public static Colour Fill { get; set; }

    public static bool Fog { get; set; }

    public static FogMode FogMode { get; set; }

    public static Colour FogColour { get; set; }

    public static float FogDensity { get; set; }

    public static float FogStart { get; set; }

    public static float FogEnd { get; set; }

    /// <summary>All modes as one formula: what is left at distance d is 2^-(x d + y d²) · clamp(z - w d).</summary>
    internal static Vector4 FogShape
    {
        get
        {
            const float Log2E = 1.442695f;
            var span = MathF.Max(FogEnd - FogStart, 0.001f);
            return !Fog ? Vector4.UnitZ : FogMode switch
            {
                FogMode.Linear => new Vector4(0, 0, FogEnd / span, 1 / span),
                FogMode.Exponential => new Vector4(FogDensity * Log2E, 0, 1, 0),
                FogMode.ExponentialSquared => new Vector4(0, FogDensity * FogDensity * Log2E, 1, 0),
            };
        }
    }

    static void Reset()
    {
        Ambient = Colour.FromBytes(0x98, 0xa0, 0xae);
        (Vignette, Fill) = (Colour.White, Colour.Black);
        FogColour = Colour.FromBytes(0xbf, 0xea, 0xf7);
        (Fog, FogMode, FogDensity, FogStart, FogEnd) = (false, FogMode.ExponentialSquared, 0.002f, 120, 500);
    }
}
