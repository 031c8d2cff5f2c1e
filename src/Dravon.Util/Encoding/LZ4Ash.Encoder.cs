using System.Buffers;
using System.Runtime.CompilerServices;

namespace QOR;

public static partial class LZ4Ash
{
    const int HashLog = 17;
    const int HashTableSize = 1 << HashLog;
    const int HashShift = 32 - HashLog;

    /// <summary>After so many bytes without a match the search begins to skip.</summary>
    const int Incompressible = 128;

    /// <summary>The position that an empty table entry stands for: too far from any real one to match.</summary>
    const uint UninitHash = 0x88888888;

    /// <summary>Writes one block. Words are read as the processor has them, which is little-endian.</summary>
    static unsafe class Encoder
    {
        const uint HashMultiplier = 2_654_435_761;
        const int Window = 65_536;

        // The format's two rules for the end of a block.
        const int LastLiterals = 5, NoMatchWithin = 12;

        /// <param name="block">Must hold the compression bound: nothing below checks it again.</param>
        public static int Write(ReadOnlySpan<byte> raw, Span<byte> block)
        {
            var table = ArrayPool<uint>.Shared.Rent(HashTableSize);
            Array.Clear(table);

            int length;
            fixed (byte* src = raw, dst = block)
            fixed (uint* hashTable = table)
                length = (int)(Sequences(src, (uint)raw.Length, dst, hashTable) - dst);

            ArrayPool<uint>.Shared.Return(table);
            return length;
        }

        static byte* Sequences(byte* src, uint length, byte* dst, uint* hashTable)
        {
            uint pos = 0, anchor = 0, step = 1, threshold = Incompressible;
            while (pos + NoMatchWithin < length)
            {
                var word = Unsafe.ReadUnaligned<uint>(src + pos);
                var entry = hashTable + (word * HashMultiplier >> HashShift);
                var candidate = *entry + UninitHash;
                *entry = pos - UninitHash;

                if (pos - candidate >= Window || Unsafe.ReadUnaligned<uint>(src + candidate) != word)
                {
                    if (pos - anchor > threshold)
                    {
                        threshold *= 2;
                        step += step / 4 + 1;
                    }

                    pos += step;
                    continue;
                }

                if (step > 1)
                {
                    // The match may begin among the bytes that were skipped: go over them one by one.
                    *entry = candidate - UninitHash;
                    pos -= step - 1;
                    step = 1;
                    continue;
                }

                var more = SharedLength(src + pos + MinMatch, src + candidate + MinMatch, src + length - LastLiterals);
                dst = Sequence(dst, src + anchor, pos - anchor, pos - candidate, more);
                anchor = pos += MinMatch + more;
                threshold = Incompressible;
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
