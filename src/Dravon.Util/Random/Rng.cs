namespace Dravon.Util;

/// <summary>The engine's shared source of chance: seedable, and the same sequence on every machine.</summary>
/// <remarks>Main thread only. The server and whatever must repeat on its own keep a generator of their own.</remarks>
public static class Rng
{
    static readonly Rand.RandClass Generator = new(0);

    /// <summary>Read it before seeding and set it afterwards, and nobody else's draws are disturbed.</summary>
    public static ulong State
    {
        get => Generator.CurState;
        set => Generator.CurState = value;
    }

    /// <summary>From 0 to 1, both included.</summary>
    public static float Value => Generator.RandomFloat();

    public static Vector2 OnCircle
    {
        get
        {
            var (sine, cosine) = MathF.SinCos(Value * MathF.Tau);
            return new Vector2(cosine, sine);
        }
    }

    public static Vector2 InCircle => OnCircle * MathF.Sqrt(Value);

    public static Vector3 OnSphere
    {
        get
        {
            // Slices of equal height have equal area, so the height may be drawn evenly.
            var height = Range(-1f, 1f);
            return new Vector3(OnCircle * MathF.Sqrt(1 - height * height), height);
        }
    }

    public static Vector3 InSphere => OnSphere * MathF.Cbrt(Value);

    public static void Seed(int seed) => Generator.SetSeed((uint)seed);

    /// <summary>Both ends can be drawn.</summary>
    public static float Range(float from, float to) => Generator.RandomFloat(from, to);

    /// <summary><paramref name="to"/> is never drawn, on whichever side it lies. Equal ends draw nothing.</summary>
    public static int Range(int from, int to) =>
        from <= to ? from + Generator.RandomInt(to - from) : from - Generator.RandomInt(from - to);
}
