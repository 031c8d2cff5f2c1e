namespace QOR;

public static partial class Rand
{
    /// <summary>A 32-bit linear congruential generator: cheap, and poor in its low bits.</summary>
    public sealed class RandomFastClass(uint seed)
    {
        public uint Seed { get; private set; } = seed;

        public void SetSeed(uint seed) => Seed = seed;

        public void SetState(RandomFastClass state) => Seed = state.Seed;

        public RandomFastClass GetState() => this;

        public uint Random32() => Seed = Seed * 1_664_525 + 1_013_904_223;

        public int Random31() => (int)(Random32() >> 1);

        public ulong Random64() => (ulong)Random32() << 32 | Random32();

        /// <summary>Below the size of <paramref name="maxval"/>. An empty range gives 0 and draws nothing.</summary>
        public int RandomInt(int maxval) => maxval == 0 ? 0 : (int)(Random32() % (long)maxval);

        public int RandomInt(int minval, int maxval) => minval + RandomInt(maxval - minval);

        /// <summary>From 0 to 1; one draw in 2^25 is exactly 1.</summary>
        public float RandomFloat() => Random31() * (1 / RandMaxFloat);

        public float RandomFloat(float maxval) => RandomFloat() * maxval;

        public float RandomFloat(float minval, float maxval) => (maxval - minval) * RandomFloat() + minval;
    }
}
