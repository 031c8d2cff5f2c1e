namespace QOR;

/// <summary>The game's two shared generators: a good one for its logic, a cheap one for shakes and noise.</summary>
/// <remarks>Main thread only. Both start from a fixed state in every process.</remarks>
public static partial class Rand
{
    public const float RandMaxFloat = 2_147_483_648f;
    public const int RandMaxInt = int.MaxValue;

    const ulong FirstState = 0xA9E871786D2F4054;
    const uint FirstFastSeed = 1;

    static RandClass randclass = new(0) { CurState = FirstState };
    static RandomFastClass randfastclass = new(FirstFastSeed);

    /// <summary>Puts both generators where a fresh process has them.</summary>
    public static void Reset()
    {
        randclass = new RandClass(0) { CurState = FirstState };
        randfastclass = new RandomFastClass(FirstFastSeed);
    }

    public static void SetRandomSeed(ulong seed) => randclass.SetSeed(seed);

    public static void SetRandomState(RandClass state) => randclass.SetState(state);

    /// <summary>The live generator, not a copy.</summary>
    public static RandClass GetRandState() => randclass.GetState();

    public static ulong Random64() => randclass.Random64();

    public static uint Random32() => randclass.Random32();

    public static int RandomInt() => randclass.Random31();

    public static int RandomInt(int maxval) => randclass.RandomInt(maxval);

    public static int RandomInt(int minval, int maxval) => randclass.RandomInt(minval, maxval);

    public static float RandomFloat() => randclass.RandomFloat();

    public static float RandomFloat(float maxval) => randclass.RandomFloat(maxval);

    public static float RandomFloat(float minval, float maxval) => randclass.RandomFloat(minval, maxval);

    public static float RandomFloatNormal(float mean, float standardDeviation) =>
        randclass.RandomFloatNormal(mean, standardDeviation);

    public static void SetRandomFastSeed(uint seed) => randfastclass.SetSeed(seed);

    public static void SetRandomFastState(RandomFastClass state) => randfastclass.SetState(state);

    /// <summary>The live generator, not a copy.</summary>
    public static RandomFastClass GetRandomFastState() => randfastclass.GetState();

    public static ulong RandomFast64() => randfastclass.Random64();

    public static uint RandomFast32() => randfastclass.Random32();

    public static int RandomFast() => randfastclass.Random31();

    /// <summary>Takes the bound as unsigned, unlike <see cref="RandomFastClass.RandomInt(int)"/>.</summary>
    public static int RandomFast(int maxval) => maxval == 0 ? 0 : (int)(RandomFast32() % (uint)maxval);

    public static int RandomFast(int minval, int maxval) => minval + RandomFast(maxval - minval);

    public static float RandomFastFloat() => randfastclass.RandomFloat();

    public static float RandomFastFloat(float maxval) => randfastclass.RandomFloat(maxval);

    public static float RandomFastFloat(float minval, float maxval) => randfastclass.RandomFloat(minval, maxval);
}
