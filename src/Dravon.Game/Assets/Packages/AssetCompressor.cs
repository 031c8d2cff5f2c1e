namespace Dravon;

/// <summary>Packs and unpacks whole files in the block format of <see cref="LZ4Ash"/>.</summary>
public static class AssetCompressor
{
    public static int Pack(byte[] src, ref byte[]? dst) => LZ4Ash.Pack(src, ref dst);

    public static int Unpack(byte[] src, ref byte[]? dst) => LZ4Ash.Unpack(src, ref dst);

    public static void CompressFile(string srcPath, string dstPath) =>
        File.WriteAllBytes(dstPath, LZ4Ash.Pack(File.ReadAllBytes(srcPath)));

    /// <exception cref="InvalidDataException">The file is not packed, or is damaged.</exception>
    public static void DecompressFile(string srcPath, string dstPath) =>
        DecompressBytes(File.ReadAllBytes(srcPath), dstPath);

    /// <exception cref="InvalidDataException">The bytes are not packed, or are damaged.</exception>
    public static void DecompressBytes(byte[] src, string dstPath) => File.WriteAllBytes(
        dstPath, DecompressBytes(src) ?? throw new InvalidDataException($"The bytes for {dstPath} are damaged."));

    /// <returns>Null if the bytes are damaged.</returns>
    public static byte[]? DecompressBytes(byte[] src) => LZ4Ash.Unpack(src);
}
