using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;

namespace Dravon;

public sealed partial class ServerDataManager
{
    static (TimeSpan Time, int Count) encoded, decoded;

    public static string Base85Encode(byte[] data)
    {
        var start = Stopwatch.GetTimestamp();
        var text = Base85V2.Encode(data);
        encoded = (encoded.Time + Stopwatch.GetElapsedTime(start), encoded.Count + 1);
        return text;
    }

    /// <exception cref="FormatException">The text is damaged.</exception>
    public static byte[] Base85Decode(string text)
    {
        var start = Stopwatch.GetTimestamp();
        var data = Base85V2.Decode(text);
        decoded = (decoded.Time + Stopwatch.GetElapsedTime(start), decoded.Count + 1);
        return data ?? throw new FormatException("A text is no Base85.");
    }

    public static void DumpBase85Time()
    {
        Log.Error($"ENC TIME = {encoded.Time}, ENC COUNT = {encoded.Count}");
        Log.Error($"DEC TIME = {decoded.Time}, DEC COUNT = {decoded.Count}");
    }

    public static byte[] Compress(byte[] data) => LZ4Ash.Pack(data);

    public static byte[] Compress(string text) => Compress(Encoding.ASCII.GetBytes(text));

    /// <exception cref="InvalidDataException">The block is damaged.</exception>
    public static byte[] Decompress(byte[] packed) =>
        LZ4Ash.Unpack(packed) ?? throw new InvalidDataException("A packed block is damaged.");

    public static string DecompressToSting(byte[] packed) => Encoding.ASCII.GetString(Decompress(packed));

    public static string GetD5(byte[] data) => Convert.ToHexStringLower(MD5.HashData(data));

    public static string GetD5(string text) => GetD5(Encoding.ASCII.GetBytes(text));

    public static string ConvertBytesToString(byte[] data) => Encoding.UTF8.GetString(data);

    public static string GetArrayString(byte[] data) => string.Concat(data.Select(value => $"{value} "));

    public static byte[] ReadAllBytes(BinaryReader reader)
    {
        var all = new MemoryStream();
        reader.BaseStream.CopyTo(all, bufferSize: 4096);
        return all.ToArray();
    }
}
