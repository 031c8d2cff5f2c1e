using System.Buffers.Binary;
using SharpCompress.Compressors.LZMA;

namespace LibPack;

/// <summary>The compression of patch files: classic LZMA with its 13-byte header. Any thread may use it.</summary>
public static class Utils
{
    public const int DataError = -1, TooLarge = -101;

    const int SettingsBytes = 5, HeaderBytes = 13;
    const int LeastDictionary = 1 << 12, MostDictionary = 1 << 24, FastBytes = 128;

    /// <returns>1; 0 if the range is not in the data.</returns>
    public static int Compress(byte[] data, int ind, int len, out byte[] outBuf)
    {
        outBuf = [];
        if (ind < 0 || len < 0 || len > data.Length - ind)
            return 0;

        var packed = new MemoryStream();
        packed.Write(stackalloc byte[HeaderBytes]);
        byte[] settings;
        var properties = new LzmaEncoderProperties(false, DictionaryFor(len), FastBytes);
        using (var lzma = new LzmaStream(properties, false, packed))
        {
            settings = lzma.Properties;
            lzma.Write(data, ind, len);
        }

        outBuf = packed.ToArray();
        settings.CopyTo(outBuf, 0);
        BinaryPrimitives.WriteInt64LittleEndian(outBuf.AsSpan(SettingsBytes), len);
        return 1;
    }

    /// <returns>What the header claims, or <see cref="DataError"/> if there is none.</returns>
    public static long UnpackedSize(byte[] data) =>
        data.Length < HeaderBytes ? DataError : BinaryPrimitives.ReadUInt32LittleEndian(data.AsSpan(SettingsBytes));

    /// <returns>The unpacked size, <see cref="TooLarge"/> or <see cref="DataError"/>.</returns>
    public static int Decompress(byte[] data, byte[] outBuf)
    {
        var size = UnpackedSize(data);
        if (size <= 0)
            return (int)size;
        if (size > outBuf.Length)
            return TooLarge;

        // Whatever the header says: no match reaches further back than the data is long.
        var settings = data[..SettingsBytes];
        var claimed = BinaryPrimitives.ReadUInt32LittleEndian(settings.AsSpan(1));
        var needed = Math.Max(LeastDictionary, Math.Min(claimed, size));
        BinaryPrimitives.WriteInt32LittleEndian(settings.AsSpan(1), (int)needed);
        try
        {
            var packed = new MemoryStream(data, HeaderBytes, data.Length - HeaderBytes);
            using var lzma = new LzmaStream(settings, packed, -1, size);
            lzma.ReadExactly(outBuf, 0, (int)size);
            return (int)size;
        }
        catch (Exception) // the decoder's own kinds of failure are not public
        {
            return DataError;
        }
    }

    // The encoder sets aside ten times its dictionary, and gains nothing from one that is larger than the data.
    static int DictionaryFor(int length) =>
        (int)BitOperations.RoundUpToPowerOf2((uint)Math.Clamp(length, LeastDictionary, MostDictionary));
}
