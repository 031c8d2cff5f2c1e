/*
 * Turns bytes into base-85 text and back, with the symbols held as chars or as bytes. Both
 * directions measure first and convert second: GetEncodeLen feeds Write and Measure feeds Read,
 * through a struct of lengths that must come from the very data being converted. Overloads that
 * fill a caller's span leave that order to the caller, who provides at least DstLen elements. Only
 * the Decode that returns an array checks the symbols before reading them.
 */
using System.Buffers;
using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Text;

namespace QOR;

/// <summary>Bytes as text for the wire: four bytes become five symbols, least significant first.</summary>
/// <remarks>One to three bytes that are left become the digits they need and a pad for each missing byte.</remarks>
public static class Base85V2
{
    /// <summary>
    /// Not in the alphabet, so a pad is never mistaken for a digit.
    /// </summary>
    public const char Pad = '>';

    /// <summary>Printable ASCII without the signs that JSON, the protocol or data use as separators.</summary>
    public const string Alphabet =
        "!#$%'()*+,-./0123456789=@ABCDEFGHIJKLMNOPQRSTUVWXYZ[]^_`abcdefghijklmnopqrstuvwxyz{}~";

    const uint Base = 85;
    const int GroupBytes = 4, GroupSymbols = 5;

    static readonly byte[] EncTab = Encoding.ASCII.GetBytes(Alphabet);
    /// <summary>
    /// Indexed by the symbol's byte. A foreign symbol gets 0, the same as the digit '!', so this
    /// table cannot reveal damage; Symbols serves that check.
    /// </summary>
    static readonly byte[] DecTab =
        [.. Enumerable.Range(0, 256).Select(symbol => (byte)int.Max(0, Alphabet.IndexOf((char)symbol)))];

    static readonly SearchValues<char> Symbols = SearchValues.Create(Alphabet);

    /// <param name="ToRead">Bytes in the tail.</param>
    public readonly record struct EncodeParams(uint DstLen, uint FullBlockCnt, uint ToRead);

    /// <param name="ToRead">Digits in the tail.</param>
    public readonly record struct DecodeParams(uint DstLen, uint FullBlockCnt, uint ToRead);

    public static string Encode(ReadOnlySpan<byte> srcBuf) => string.Create(
        (int)GetEncodeLen(srcBuf).DstLen, srcBuf, static (text, bytes) => Write(bytes, text, GetEncodeLen(bytes)));

    /// <returns>Null for a text that no encoder wrote: foreign symbols, or digits and pads that do not agree.</returns>
    public static byte[]? Decode(ReadOnlySpan<char> src)
    {
        var lengths = GetDecodeLen(src);
        var digits = (int)(lengths.FullBlockCnt * GroupSymbols + lengths.ToRead);
        // Measure takes at most three pads, so a fourth lands among the digits and is foreign
        // there. Tail digits and pads must also appear together: two digits without a pad, or a
        // pad right after a full group, give null.
        if (src[..digits].ContainsAnyExcept(Symbols) || (lengths.ToRead > 0) != (digits < src.Length))
            return null;

        var bytes = new byte[lengths.DstLen];
        Read(src, bytes, lengths);
        return bytes;
    }

    public static EncodeParams GetEncodeLen(ReadOnlySpan<byte> srcBuf)
    {
        var (groups, tail) = uint.DivRem((uint)srcBuf.Length, GroupBytes);
        // The length depends on the tail's value, not just on its size: the single byte 65 needs
        // one digit and three pads, 200 needs two digits and three pads.
        var tailSymbols = tail == 0 ? 0 : DigitCount(TailValue(srcBuf[^(int)tail..])) + GroupBytes - tail;
        return new EncodeParams(groups * GroupSymbols + tailSymbols, groups, tail);
    }

    /// <param name="src">One byte in each letter.</param>
    public static EncodeParams GetEncodeLen(string src) => GetEncodeLen(Encoding.Latin1.GetBytes(src));

    public static void Encode(ReadOnlySpan<byte> srcBuf, Span<byte> dstBuf, EncodeParams encodeParams) =>
        Write(srcBuf, dstBuf, encodeParams);

    /// <param name="src">One byte in each letter.</param>
    public static void Encode(string src, Span<byte> dstBuf, EncodeParams encodeParams) =>
        Write(Encoding.Latin1.GetBytes(src), dstBuf, encodeParams);

    public static DecodeParams GetDecodeLen(ReadOnlySpan<char> src) => Measure(src);

    public static DecodeParams GetDecodeLen(ReadOnlySpan<byte> src) => Measure(src);

    /// <summary>Checks nothing: a foreign symbol counts as 0, and digits without a pad are dropped.</summary>
    public static void Decode(ReadOnlySpan<char> src, Span<byte> dstBuf, DecodeParams decodeParams) =>
        Read(src, dstBuf, decodeParams);

    /// <inheritdoc cref="Decode(ReadOnlySpan{char}, Span{byte}, DecodeParams)"/>
    public static void Decode(ReadOnlySpan<byte> src, Span<byte> dstBuf, DecodeParams decodeParams) =>
        Read(src, dstBuf, decodeParams);

    static void Write<TSymbol>(ReadOnlySpan<byte> src, Span<TSymbol> dst, EncodeParams lengths)
        where TSymbol : IBinaryInteger<TSymbol>
    {
        // Cut to the exact length so that, once the groups are consumed, what remains is precisely
        // the tail's digits and pads.
        dst = dst[..(int)lengths.DstLen];
        for (var group = 0; group < lengths.FullBlockCnt; group++)
        {
            var value = BinaryPrimitives.ReadUInt32BigEndian(src);
            var symbols = dst[..GroupSymbols];
            symbols[0] = NextSymbol<TSymbol>(ref value);
            symbols[1] = NextSymbol<TSymbol>(ref value);
            symbols[2] = NextSymbol<TSymbol>(ref value);
            symbols[3] = NextSymbol<TSymbol>(ref value);
            // Four divisions leave at most 82, as 2^32 / 85^4 is about 82.3, so the rest is itself
            // the last digit.
            symbols[4] = TSymbol.CreateTruncating(EncTab[value]);
            src = src[GroupBytes..];
            dst = dst[GroupSymbols..];
        }

        var tail = TailValue(src);
        // Each missing byte takes one pad at the end. Bytes 1 and 2 make 258 = 3 * 85 + 3, hence
        // digits 3 and 3, then two pads. Without a tail, dst is empty here and the loop does not
        // run.
        var digits = dst.Length - (GroupBytes - src.Length);
        for (var i = 0; i < dst.Length; i++)
            dst[i] = i < digits ? NextSymbol<TSymbol>(ref tail) : TSymbol.CreateTruncating(Pad);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static TSymbol NextSymbol<TSymbol>(ref uint value) where TSymbol : IBinaryInteger<TSymbol>
    {
        (value, var digit) = uint.DivRem(value, Base);
        return TSymbol.CreateTruncating(EncTab[digit]);
    }

    static uint TailValue(ReadOnlySpan<byte> tail)
    {
        var value = 0u;
        foreach (var part in tail)
            value = value << 8 | part;
        return value;
    }

    /// <summary>
    /// Zero still counts one digit. Leading zero bytes need none of their own, because the pads
    /// carry the number of bytes.
    /// </summary>
    static uint DigitCount(uint value) => value < Base ? 1 : 1 + DigitCount(value / Base);

    static DecodeParams Measure<TSymbol>(ReadOnlySpan<TSymbol> src) where TSymbol : IBinaryInteger<TSymbol>
    {
        var pads = 0;
        while (pads < GroupBytes - 1 && pads < src.Length && byte.CreateTruncating(src[^(pads + 1)]) == Pad)
            pads++;

        var (groups, tail) = uint.DivRem((uint)(src.Length - pads), GroupSymbols);
        // The tail's bytes follow from the pads alone. Nine symbols with three pads leave six
        // digits: one group and one tail digit, for 4 + 1 bytes.
        return new DecodeParams(groups * GroupBytes + (uint)(pads == 0 ? 0 : GroupBytes - pads), groups, tail);
    }

    static void Read<TSymbol>(ReadOnlySpan<TSymbol> src, Span<byte> dst, DecodeParams lengths)
        where TSymbol : IBinaryInteger<TSymbol>
    {
        dst = dst[..(int)lengths.DstLen];
        var groups = lengths.FullBlockCnt;
        for (; groups >= 4; groups -= 4)
        {
            // Slices of a known length spare the checks of all twenty symbols.
            var symbols = src[..(4 * GroupSymbols)];
            var bytes = dst[..(4 * GroupBytes)];
            ReadGroup(symbols, bytes, 0);
            ReadGroup(symbols, bytes, 1);
            ReadGroup(symbols, bytes, 2);
            ReadGroup(symbols, bytes, 3);
            src = src[symbols.Length..];
            dst = dst[bytes.Length..];
        }

        for (; groups > 0; groups--)
        {
            ReadGroup(src, dst, 0);
            src = src[GroupSymbols..];
            dst = dst[GroupBytes..];
        }

        // The most significant digit stands last, so digits are gathered from the back; bytes are
        // big-endian and filled from the end. Digits 3 and 3 give 258, which writes 2 and then 1
        // before it.
        var tail = 0u;
        for (var i = (int)lengths.ToRead - 1; i >= 0; i--)
            tail = tail * Base + Digit(src[i]);
        for (var i = dst.Length - 1; i >= 0; i--, tail >>= 8)
            dst[i] = (byte)tail;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static void ReadGroup<TSymbol>(ReadOnlySpan<TSymbol> src, Span<byte> dst, int group)
        where TSymbol : IBinaryInteger<TSymbol>
    {
        var at = group * GroupSymbols;
        var value = Digit(src[at])
            + Digit(src[at + 1]) * Base
            + Digit(src[at + 2]) * (Base * Base)
            + Digit(src[at + 3]) * (Base * Base * Base)
            + Digit(src[at + 4]) * (Base * Base * Base * Base);
        BinaryPrimitives.WriteUInt32BigEndian(dst[(group * GroupBytes)..], value);
    }

    /// <summary>
    /// The lowest byte alone picks the entry, which keeps the index within the table for chars too.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static uint Digit<TSymbol>(TSymbol symbol) where TSymbol : IBinaryInteger<TSymbol> =>
        DecTab[byte.CreateTruncating(symbol)];
}
