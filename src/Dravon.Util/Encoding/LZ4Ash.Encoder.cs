using System.Buffers;
using System.Runtime.CompilerServices;

namespace QOR;

public static partial class LZ4Ash
{
    /// <summary>Writes one block. Words are read as the processor has them, which is little-endian.</summary>
    static unsafe class Encoder
    {
        /// <summary>The largest table fits into the processor's nearest cache. A small reply gets one of its size.</summary>
        const int FewestTableBits = 8, MostTableBits = 13;

        /// <summary>So many bytes are looked up together. Matches that are shorter can be missed.</summary>
        const int LookedUp = 6;

        const ulong HashMultiplier = 0x9E3779B97F4A7C15;

        /// <summary>After so many bytes without a match the search begins to skip.</summary>
        const int Patience = 64;

        const int Window = ushort.MaxValue;

        // The format's two rules for the end of a block.
        const int LastLiterals = 5, NoMatchWithin = 12;

        /// <param name="block">Must hold the compression bound: nothing below checks it again.</param>
        public static int Write(ReadOnlySpan<byte> raw, Span<byte> block)
        {
            var tableBits = int.Clamp(BitOperations.Log2((uint)raw.Length), FewestTableBits, MostTableBits);
            var table = ArrayPool<uint>.Shared.Rent(1 << tableBits);
            Array.Clear(table);

            int length;
            fixed (byte* src = raw, dst = block)
            fixed (uint* latest = table)
                length = (int)(Sequences(src, (uint)raw.Length, dst, latest, tableBits) - dst);

            ArrayPool<uint>.Shared.Return(table);
            return length;
        }

        /// <param name="latest">By hash, where those bytes were last seen; 0 if never.</param>
        static byte* Sequences(byte* src, uint length, byte* dst, uint* latest, int tableBits)
        {
            uint pos = 1, anchor = 0, misses = 0;
            while (pos + NoMatchWithin < length)
            {
                var word = Unsafe.ReadUnaligned<ulong>(src + pos);
                var hash = (word << (64 - 8 * LookedUp)) * HashMultiplier >> (64 - tableBits);
                var earlier = latest[hash];
                latest[hash] = pos;
                if (Unsafe.ReadUnaligned<uint>(src + earlier) != (uint)word || pos - earlier > Window)
                {
                    pos += 1 + misses++ / Patience;
                    continue;
                }

                for (; pos > anchor && earlier > 0 && src[pos - 1] == src[earlier - 1]; earlier--)
                    pos--;

                var more = SharedLength(src + pos + MinMatch, src + earlier + MinMatch, src + length - LastLiterals);
                dst = Sequence(dst, src + anchor, pos - anchor, pos - earlier, more);
                anchor = pos += MinMatch + more;
                misses = 0;
            }

            var rest = length - anchor;
            dst = Token(dst, rest, 0);
            Unsafe.CopyBlockUnaligned(dst, src + anchor, rest);
            return dst + rest;
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        static uint SharedLength(byte* here, byte* earlier, byte* end)
        {
            var start = here;
            for (; here + sizeof(ulong) <= end; here += sizeof(ulong), earlier += sizeof(ulong))
            {
                var difference = Unsafe.ReadUnaligned<ulong>(here) ^ Unsafe.ReadUnaligned<ulong>(earlier);
                if (difference != 0)
                    return (uint)(here - start) + (uint)BitOperations.TrailingZeroCount(difference) / 8;
            }

            for (; here < end && *here == *earlier; earlier++)
                here++;
            return (uint)(here - start);
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        static byte* Sequence(byte* dst, byte* literals, uint count, uint offset, uint matchBeyondMinimum)
        {
            dst = Token(dst, count, matchBeyondMinimum);

            // Whole words may overshoot: twelve bytes of input follow a match's start, and the bound has slack.
            var copied = 0u;
            do
                Unsafe.WriteUnaligned(dst + copied, Unsafe.ReadUnaligned<ulong>(literals + copied));
            while ((copied += sizeof(ulong)) < count);

            Unsafe.WriteUnaligned(dst + count, (ushort)offset);
            dst += count + sizeof(ushort);
            return matchBeyondMinimum < MlMask ? dst : Extension(dst, matchBeyondMinimum - MlMask);
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        static byte* Token(byte* dst, uint literals, uint matchBeyondMinimum)
        {
            *dst = (byte)(uint.Min(literals, RunMask) << MlBits | uint.Min(matchBeyondMinimum, MlMask));
            return literals < RunMask ? dst + 1 : Extension(dst + 1, literals - RunMask);
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        static byte* Extension(byte* dst, uint rest)
        {
            for (; rest >= byte.MaxValue; rest -= byte.MaxValue)
                *dst++ = byte.MaxValue;
            *dst = (byte)rest;
            return dst + 1;
        }
    }
}
