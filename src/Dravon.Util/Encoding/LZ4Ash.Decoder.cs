using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace QOR;

public static partial class LZ4Ash
{
    /// <summary>Reads one block. Whatever it holds, nothing outside the two buffers is touched.</summary>
    static unsafe class Decoder
    {
        /// <summary>Copies go in pieces of this size where there is room to overshoot.</summary>
        const int Piece = 16;

        /// <returns>Whether the block is sound and gives exactly as many bytes as there is room for.</returns>
        public static bool Fill(ReadOnlySpan<byte> block, Span<byte> raw)
        {
            fixed (byte* src = block, dst = raw)
                return Sequences(src, src + block.Length, dst, dst + raw.Length);
        }

        static bool Sequences(byte* src, byte* srcEnd, byte* dst, byte* dstEnd)
        {
            var dstStart = dst;
            while (src < srcEnd)
            {
                long token = *src++;
                var literals = token >> MlBits;
                if (literals < RunMask && srcEnd - src >= Piece && dstEnd - dst >= Piece)
                {
                    // At most fourteen literals, so the offset lies within the piece too.
                    CopyPiece(src, dst);
                }
                else
                {
                    if (literals == RunMask)
                        literals += Extension(ref src, srcEnd);
                    if (literals > srcEnd - src || literals > dstEnd - dst)
                        return false;

                    Unsafe.CopyBlockUnaligned(dst, src, (uint)literals);
                    if (srcEnd - src - literals < sizeof(ushort))
                        return src + literals == srcEnd && dst + literals == dstEnd;
                }

                dst += literals;
                long offset = Unsafe.ReadUnaligned<ushort>(src + literals);
                src += literals + sizeof(ushort);
                if (offset == 0 || offset > dst - dstStart)
                    return false;

                var match = (token & MlMask) + MinMatch;
                if (match == MlMask + MinMatch)
                    match += Extension(ref src, srcEnd);

                if (offset >= Piece && dstEnd - dst >= match + 2 * Piece)
                {
                    CopyPiece(dst - offset, dst);
                    CopyPiece(dst - offset + Piece, dst + Piece);
                    for (long copied = 2 * Piece; copied < match; copied += Piece)
                        CopyPiece(dst - offset + copied, dst + copied);
                }
                else if (match <= dstEnd - dst)
                {
                    Repeat(dst - offset, dst, match);
                }
                else
                {
                    return false;
                }

                dst += match;
            }

            return false; // a block ends with literals, never with a match
        }

        /// <returns>If the input ends first, a length that no buffer has.</returns>
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        static long Extension(ref byte* src, byte* srcEnd)
        {
            long sum = 0;
            while (src < srcEnd)
            {
                var part = *src++;
                sum += part;
                if (part != byte.MaxValue)
                    return sum;
            }

            return int.MaxValue;
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        static void CopyPiece(byte* from, byte* to) => Vector128.Load(from).Store(to);

        /// <summary>A match may overlap what it writes; the pattern that can be copied doubles each round.</summary>
        static void Repeat(byte* pattern, byte* dst, long count)
        {
            while (count > 0)
            {
                var part = long.Min(dst - pattern, count);
                Unsafe.CopyBlockUnaligned(dst, pattern, (uint)part);
                dst += part;
                count -= part;
            }
        }
    }
}
