namespace QOR;

public static partial class Rand
{
    /// <summary>A 64-bit xorshift generator with a multiplied output.</summary>
    public sealed class RandClass
    {
        const ulong Multiplier = 0x2545F4914F6CDD1D;
        const ulong SeedMask = 0x38ECAC5FB3251641;

        // Normal values come in pairs; the second waits here for the next call.
        float laststate;
        bool uselast;

        public RandClass(ulong seed) => SetSeed(seed);

        public ulong CurState { get; set; }

        public void SetSeed(ulong seed)
        {
            CurState = seed ^ SeedMask;
            CurState = Random64();
        }

        public void SetState(RandClass state) =>
            (CurState, laststate, uselast) = (state.CurState, state.laststate, state.uselast);

        public RandClass GetState() => this;

        public ulong Random64()
        {
            var state = CurState;
            state ^= state >> 21;
            state ^= state << 35;
            state ^= state >> 4;
            CurState = state;
            return state * Multiplier;
        }

        public uint Random32() => (uint)Random64();

        public int Random31() => (int)(Random32() >> 1);

        /// <summary>Below <paramref name="maxval"/>. An empty range gives 0 and draws nothing.</summary>
        public int RandomInt(int maxval) => maxval == 0 ? 0 : (int)(Random32() % (uint)maxval);

        public int RandomInt(int minval, int maxval) => minval + RandomInt(maxval - minval);

        /// <summary>From 0 to 1; one draw in 2^25 is exactly 1.</summary>
        public float RandomFloat() => Random31() * (1 / RandMaxFloat);

        public float RandomFloat(float maxval) => RandomFloat() * maxval;

        public float RandomFloat(float minval, float maxval) => (maxval - minval) * RandomFloat() + minval;

        public float RandomFloatNormal(float mean, float standardDeviation)
        {
            if (uselast)
            {
                uselast = false;
                return laststate * standardDeviation + mean;
            }

            // The polar method: a point in the unit circle, apart from its centre, which has no logarithm.
            float u, w, square;
            do
            {
                u = 2 * RandomFloat() - 1;
                w = 2 * RandomFloat() - 1;
                square = u * u + w * w;
            }
            while (square is >= 1 or 0);

            var factor = MathF.Sqrt(MathF.Log(square) * -2 / square);
            laststate = w * factor;
            uselast = true;
            return u * factor * standardDeviation + mean;
        }

        /// <summary>Fills the first <paramref name="count"/> bytes, with one draw each.</summary>
        public void RandomFloatill(Span<byte> buffer, uint count)
        {
            for (var i = 0; i < count; i++)
                buffer[i] = (byte)Random32();
        }
    }
}
