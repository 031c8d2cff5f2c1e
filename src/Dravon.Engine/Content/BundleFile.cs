using System.Buffers;
using System.Buffers.Binary;
using Microsoft.Win32.SafeHandles;

namespace Dravon.Engine;

/// <summary>The stored form of a bundle: a table of paths, lengths and checksums, then the files as they are.</summary>
public sealed class BundleFile : IDisposable
{
    const int HeadBytes = 12; // the mark, the table's length, the table's checksum
    const int VerifiedAtOnce = 1 << 16; // a multiple of what the checksum takes at a time

    readonly Dictionary<string, (long Offset, int Length, uint Checksum)> table = [];
    readonly SafeFileHandle handle;
    uint identity;

    /// <exception cref="IOException">It cannot be read, or is damaged.</exception>
    internal BundleFile(string file)
    {
        handle = File.OpenHandle(file, share: FileShare.Read | FileShare.Delete);
        try
        {
            ReadTable();
        }
        catch
        {
            handle.Dispose();
            throw;
        }
    }

    internal IEnumerable<string> Paths => table.Keys;

    static ReadOnlySpan<byte> Mark => "DRB1"u8;

    /// <summary>The same files in the same order always give the same bytes.</summary>
    public static byte[] Pack(IReadOnlyList<(string Path, byte[] Bytes)> files)
    {
        var table = new MemoryStream();
        using var rows = new BinaryWriter(table);
        foreach (var (path, bytes) in files)
        {
            rows.Write(path);
            rows.Write(bytes.Length);
            rows.Write(Checksum(bytes));
        }

        var packed = new MemoryStream();
        using var writer = new BinaryWriter(packed);
        writer.Write(Mark);
        writer.Write((int)table.Length);
        writer.Write(Checksum(table.ToArray()));
        table.WriteTo(packed);
        foreach (var (_, bytes) in files)
            writer.Write(bytes);
        return packed.ToArray();
    }

    /// <summary>The checksum of a bundle's table, which holds those of its files: so it tells any two apart.</summary>
    /// <param name="packed">The bundle, or its beginning.</param>
    public static uint IdentityOf(ReadOnlySpan<byte> packed) => BinaryPrimitives.ReadUInt32LittleEndian(packed[8..]);

    /// <summary>Reads all of a bundle against its checksums. Any thread may call it.</summary>
    /// <exception cref="IOException">It cannot be read, is damaged, or is another one.</exception>
    public static void Verify(string file, uint identity)
    {
        using var bundle = new BundleFile(file);
        if (bundle.identity != identity)
            throw new IOException("It is another bundle, or one of another version.");

        var block = ArrayPool<byte>.Shared.Rent(VerifiedAtOnce);
        foreach (var (offset, length, checksum) in bundle.table.Values)
            bundle.Verify(offset, length, checksum, block.AsSpan(0, VerifiedAtOnce));
        ArrayPool<byte>.Shared.Return(block);
    }

    public void Dispose() => handle.Dispose();

    internal byte[] Read(string path) => table.TryGetValue(path, out var row)
        ? Read(row.Offset, row.Length, row.Checksum)
        : throw new InvalidDataException($"The bundle does not hold {path}."); // built so, not damaged

    static uint Checksum(ReadOnlySpan<byte> bytes) => ~Sum(uint.MaxValue, bytes);

    static uint Sum(uint sum, ReadOnlySpan<byte> bytes)
    {
        for (; bytes.Length >= sizeof(ulong); bytes = bytes[sizeof(ulong)..])
            sum = BitOperations.Crc32C(sum, BinaryPrimitives.ReadUInt64LittleEndian(bytes));
        foreach (var rest in bytes)
            sum = BitOperations.Crc32C(sum, rest);
        return sum;
    }

    void ReadTable()
    {
        Span<byte> head = stackalloc byte[HeadBytes];
        if (RandomAccess.Read(handle, head, 0) < HeadBytes || !head.StartsWith(Mark))
            throw new IOException("It is no bundle.");

        var length = BinaryPrimitives.ReadInt32LittleEndian(head[4..]);
        identity = IdentityOf(head);
        var rows = Read(HeadBytes, length, identity);
        using var reader = new BinaryReader(new MemoryStream(rows));
        long offset = HeadBytes + length;
        while (reader.BaseStream.Position < length)
        {
            var (path, size, checksum) = (reader.ReadString(), reader.ReadInt32(), reader.ReadUInt32());
            table[path] = (offset, size, checksum);
            offset += size;
        }
    }

    byte[] Read(long offset, int length, uint checksum)
    {
        RequireWhole(offset, length);
        var bytes = GC.AllocateUninitializedArray<byte>(length);
        if (RandomAccess.Read(handle, bytes, offset) != length || Checksum(bytes) != checksum)
            throw new IOException("The bundle is damaged.");
        return bytes;
    }

    /// <summary>The same through a small block: all of the content at once would be much garbage.</summary>
    void Verify(long offset, int length, uint checksum, Span<byte> block)
    {
        RequireWhole(offset, length);
        var sum = uint.MaxValue;
        for (var end = offset + length; offset < end; offset += block.Length)
        {
            block = block[..(int)Math.Min(block.Length, end - offset)];
            if (RandomAccess.Read(handle, block, offset) != block.Length)
                throw new IOException("The bundle is damaged.");
            sum = Sum(sum, block);
        }

        if (~sum != checksum)
            throw new IOException("The bundle is damaged.");
    }

    void RequireWhole(long offset, int length)
    {
        if (length < 0 || offset + length > RandomAccess.GetLength(handle))
            throw new IOException("The bundle is cut off.");
    }
}
