using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Dravon;

public static partial class Helper
{
    /// <summary>MurmurHash3 (x86, 32 bits) of the first <paramref name="cbSize"/> words.</summary>
    public static uint GenerateHash32(ReadOnlySpan<uint> array, int cbSize, uint seed)
    {
        var hash = seed;
        for (var i = 0; i < cbSize; i++)
            MM3AddHash(array[i], ref hash);
        return MM3Finalization(hash, cbSize * sizeof(uint));
    }

    public static uint MM3RotateLeft32(uint x, byte r) => BitOperations.RotateLeft(x, r);

    /// <summary>Mixes one word into a running hash.</summary>
    public static void MM3AddHash(uint k1, ref uint h1)
    {
        h1 ^= MM3RotateLeft32(k1 * 0xCC9E2D51, 15) * 0x1B873593;
        h1 = MM3RotateLeft32(h1, 13) * 5 + 0xE6546B64;
    }

    public static uint MM3FMix(uint h)
    {
        h = (h ^ h >> 16) * 0x85EBCA6B;
        h = (h ^ h >> 13) * 0xC2B2AE35;
        return h ^ h >> 16;
    }

    /// <param name="len">Bytes hashed: four for each word.</param>
    public static uint MM3Finalization(uint h, int len) => MM3FMix(h ^ (uint)len);

    /// <summary>A digest of the array's bytes. Never 0, so that 0 can mean "not computed".</summary>
    public static int GenerateHash<T>(T[] array) where T : unmanaged
    {
        Span<byte> digest = stackalloc byte[MD5.HashSizeInBytes];
        MD5.HashData(MemoryMarshal.AsBytes(array.AsSpan()), digest);
        var hash = BinaryPrimitives.ReadInt32LittleEndian(digest);
        return hash == 0 ? 1 : hash;
    }
}
