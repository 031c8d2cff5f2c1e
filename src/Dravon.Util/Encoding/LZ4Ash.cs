using System.Buffers;
using System.Buffers.Binary;
using System.Diagnostics;

namespace QOR;

/// <summary>The frame of server traffic and downloads: the raw length in four bytes, then one LZ4 block.</summary>
/// <remarks>
/// Any thread may call. A destination that is missing or too short is replaced; a refusal leaves the caller's
/// reference as it was and gives 0. An empty payload packs, but its frame is refused: never send one.
/// </remarks>
public static partial class LZ4Ash
{
    public const int MaxInputSize = 0x7E000000;

    const int HeaderSize = 4;
    const int MinMatch = 4;
    const int MlBits = 4, MlMask = (1 << MlBits) - 1;
    const int RunBits = 8 - MlBits, RunMask = (1 << RunBits) - 1;

    /// <summary>One byte of a block can stand for no more raw bytes than this.</summary>
    const int BestRatio = 255;

    static long packTicks, unpackTicks;
    static int packCount, unpackCount;

    public static TimeSpan PackTime => new(packTicks);

    public static TimeSpan UnpackTime => new(unpackTicks);

    public static int PackCount => packCount;

    public static int UnpackCount => unpackCount;

    /// <returns>The frame.</returns>
    public static byte[] Pack(ReadOnlySpan<byte> src)
    {
        byte[]? frame = null;
        Pack(src, ref frame);
        return frame ?? throw new ArgumentException("Too long for one frame.", nameof(src));
    }

    /// <returns>The raw bytes, or null for a damaged frame.</returns>
    public static byte[]? Unpack(ReadOnlySpan<byte> src)
    {
        byte[]? raw = null;
        Unpack(src, ref raw);
        return raw;
    }

    /// <returns>The length of the frame.</returns>
    public static int Pack(ReadOnlySpan<byte> src, ref byte[]? dst)
    {
        var start = Stopwatch.GetTimestamp();
        var length = PackManaged(src, ref dst);
        Interlocked.Add(ref packTicks, Stopwatch.GetElapsedTime(start).Ticks);
        Interlocked.Increment(ref packCount);
        return length;
    }

    /// <returns>The length of the destination.</returns>
    public static int Unpack(ReadOnlySpan<byte> src, ref byte[]? dst)
    {
        var start = Stopwatch.GetTimestamp();
        var length = UnpackNative(src, ref dst);
        Interlocked.Add(ref unpackTicks, Stopwatch.GetElapsedTime(start).Ticks);
        Interlocked.Increment(ref unpackCount);
        return length;
    }

    /// <summary>Leaves exactly the frame in the destination.</summary>
    public static int PackManaged(ReadOnlySpan<byte> src, ref byte[]? dst)
    {
        if (src.Length >= MaxInputSize)
            return 0;

        var scratch = ArrayPool<byte>.Shared.Rent(CompressBound((uint)src.Length));
        dst = scratch[..PackInto(src, scratch)];
        ArrayPool<byte>.Shared.Return(scratch);
        return dst.Length;
    }

    /// <summary>Packs in place and does not shrink the destination.</summary>
    /// <returns>The length of the destination.</returns>
    public static int PackNative(ReadOnlySpan<byte> src, ref byte[]? dst)
    {
        if (src.Length >= MaxInputSize)
            return 0;

        dst = AtLeast(dst, CompressBound((uint)src.Length));
        PackInto(src, dst);
        return dst.Length;
    }

    /// <summary>Packs into a buffer of the caller's, which holds at least <see cref="CompressBound"/> bytes.</summary>
    /// <returns>The length of the frame.</returns>
    public static int PackInto(ReadOnlySpan<byte> src, Span<byte> dst)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(src.Length, MaxInputSize);
        ArgumentOutOfRangeException.ThrowIfLessThan(dst.Length, CompressBound((uint)src.Length));
        PutUint32(dst, (uint)src.Length);
        return HeaderSize + Encoder.Write(src, dst[HeaderSize..]);
    }

    /// <returns>The length of the destination.</returns>
    public static int UnpackNative(ReadOnlySpan<byte> src, ref byte[]? dst) =>
        UnpackManaged(src, ref dst) == 0 ? 0 : dst!.Length;

    /// <returns>The number of raw bytes.</returns>
    public static int UnpackManaged(ReadOnlySpan<byte> src, ref byte[]? dst)
    {
        if (src.Length < HeaderSize)
            return 0;

        // The header is not believed beyond what the block could hold, or five bytes could ask for 2 GB.
        var block = src[HeaderSize..];
        var length = GetUint32(src);
        if (length is 0 or > MaxInputSize || length > (long)block.Length * BestRatio)
            return 0;

        var raw = AtLeast(dst, (int)length);
        if (!Decoder.Fill(block, raw.AsSpan(0, (int)length)))
            return 0;

        dst = raw;
        return (int)length;
    }

    /// <summary>The most that a frame of so many raw bytes can take; 0 if they are too many.</summary>
    public static int CompressBound(uint isize) => isize > MaxInputSize ? 0 : (int)(isize + isize / 255 + 20);

    public static void PutUint32(Span<byte> dst, uint data) => BinaryPrimitives.WriteUInt32LittleEndian(dst, data);

    public static uint GetUint32(ReadOnlySpan<byte> dst) => BinaryPrimitives.ReadUInt32LittleEndian(dst);

    public static void DumpPakTime()
    {
        Log.Error($" PAK TIME = {PackTime},  PAK COUNT = {PackCount}");
        Log.Error($"UPAK TIME = {UnpackTime}, UPAK COUNT = {UnpackCount}");
    }

    static byte[] AtLeast(byte[]? buffer, int length) => buffer?.Length >= length ? buffer : new byte[length];
}
