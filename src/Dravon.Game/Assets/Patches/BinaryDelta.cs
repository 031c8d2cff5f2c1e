using System.Security.Cryptography;

namespace LibPatchApply;

/// <summary>A changed file, told as pieces of the old one and new bytes, with the hash of the result.</summary>
public static class BinaryDelta
{
    public const byte CopyCommand = 0x60, DataCommand = 0x80;

    const byte Version = 1;
    const string HashAlgorithm = "SHA1";
    const int PieceBytes = 4 << 20;

    static ReadOnlySpan<byte> Magic => "OCTODELTA"u8;

    static ReadOnlySpan<byte> EndOfMetadata => ">>>"u8;

    /// <summary>Writes all that comes before the commands.</summary>
    public static void WriteMetadata(BinaryWriter delta, byte[] result)
    {
        delta.Write(Magic);
        delta.Write(Version);
        delta.Write(HashAlgorithm);
        delta.Write(SHA1.HashSizeInBytes);
        delta.Write(SHA1.HashData(result));
        delta.Write(EndOfMetadata);
    }

    /// <exception cref="InvalidDataException">The delta is damaged, or was made from another file.</exception>
    public static void Apply(Stream delta, Stream old, Stream result)
    {
        using var reader = new BinaryReader(delta);
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA1);
        var piece = new byte[Math.Min(PieceBytes, Math.Max(old.Length, delta.Length))];
        try
        {
            var expected = ReadMetadata(reader);
            for (int command; (command = delta.ReadByte()) >= 0;)
            {
                if (command == CopyCommand)
                    Append(old, reader.ReadInt64(), reader.ReadInt64());
                else if (command == DataCommand)
                    Append(delta, length: reader.ReadInt64(), start: delta.Position);
            }

            if (!hash.GetHashAndReset().AsSpan().SequenceEqual(expected))
                throw Corrupt("its result has another hash");
        }
        catch (EndOfStreamException)
        {
            throw Corrupt("it ends too early");
        }

        void Append(Stream from, long start, long length)
        {
            if (start < 0 || length < 0 || length > from.Length - start || length > int.MaxValue - result.Position)
                throw Corrupt($"there are no {length} bytes at {start}");

            from.Position = start;
            for (int count; (count = (int)Math.Min(length, piece.Length)) > 0; length -= count)
            {
                from.ReadExactly(piece, 0, count);
                hash.AppendData(piece, 0, count);
                result.Write(piece, 0, count);
            }
        }
    }

    static byte[] ReadMetadata(BinaryReader delta)
    {
        if (!delta.ReadBytes(Magic.Length).AsSpan().SequenceEqual(Magic))
            throw Corrupt("it does not begin as one");

        // A text as short as the algorithm's name has one byte for its length.
        if (delta.ReadByte() != Version || !delta.ReadBytes(delta.ReadByte()).AsSpan().SequenceEqual("SHA1"u8))
            throw new InvalidDataException("The delta is of an incompatible version.");

        var hash = delta.ReadInt32() == SHA1.HashSizeInBytes ? delta.ReadBytes(SHA1.HashSizeInBytes) : null;
        return hash != null && delta.ReadBytes(EndOfMetadata.Length).AsSpan().SequenceEqual(EndOfMetadata)
            ? hash
            : throw Corrupt("its metadata does not end");
    }

    static InvalidDataException Corrupt(string why) => new($"The delta is corrupt: {why}.");
}
