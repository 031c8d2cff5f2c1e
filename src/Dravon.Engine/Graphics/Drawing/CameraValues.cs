namespace Dravon.Engine;

/// <summary>What all shaders know of the camera and its light, laid out as their uniform block.</summary>
struct CameraValues
{
    /// <summary>
    /// The seconds after which the shaders' time begins anew, for it must stay small to be exact. Noise that drifts by
    /// hundredths a second has then come round, and so has whatever turns by the prelude's Turned: nothing jumps.
    /// </summary>
    public const int TimeLap = 3200;

    // The sun of a clear day is this much brighter than white.
    const float Daylight = 1.75f;

    static readonly Colour StudioAmbient = Colour.FromBytes(168, 174, 186);

    public Matrix4x4 ViewProjection, ShadowProjection;
    public Vector3 Eye;
    public float Time;
    public Vector3 ToSun;
    public float ShadowTexel;
    public Vector3 SunColour;
    public float ShadowOffset;
    public Vector4 Ambient, FogColour, FogShape, PictureSize;

    /// <summary>What the vignette takes away at the edges, as it is shown and not as light.</summary>
    public Vector4 EdgeLoss;

    public Vector4 Fill;

    static float ShaderTime => (float)(Clock.Now % TimeLap);

    /// <param name="sun">Without one, daylight comes over the camera's left shoulder.</param>
    public static CameraValues Of(Camera camera, Light? sun) => new()
    {
        ViewProjection = camera.View * camera.Projection,
        Eye = camera.Transform.Position,
        Time = ShaderTime,
        ToSun = sun == null
            ? Quaternion.Euler(0, camera.Transform.Right.Heading - 90, 0)
                * Vector3.Normalize(new Vector3(-0.5f, 0.65f, -0.6f))
            : -sun.Transform.Forward,
        SunColour = Linear(sun.Alive?.Colour ?? Light.Daylight).AsVector3() * (sun.Alive?.Intensity ?? 1) * Daylight,
        Ambient = Linear(camera.Studio ? StudioAmbient : Atmosphere.Ambient),
        FogColour = Linear(Atmosphere.FogColour),
        FogShape = camera.Studio ? Vector4.UnitZ : Atmosphere.FogShape,
        EdgeLoss = camera.Studio ? Vector4.Zero : Vector4.One - (Vector4)Atmosphere.Vignette,
        Fill = camera.Studio ? Vector4.Zero : Linear(Atmosphere.Fill),
    };

    /// <summary>For painting with positions in pixels from the bottom left.</summary>
    public static CameraValues OfPixels(int width, int height) => new()
    {
        ViewProjection = new Matrix4x4 { M11 = 2f / width, M22 = 2f / height, M41 = -1, M42 = -1, M44 = 1 },
        Time = ShaderTime,
        FogShape = Vector4.UnitZ,
    };

    static Vector4 Linear(Vector4 c) => c * (c * (c * 0.305306f + new Vector4(0.682171f)) + new Vector4(0.012523f));
}
