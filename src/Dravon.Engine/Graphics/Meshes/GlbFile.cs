/*
 * Opens a GLB model that is already in memory and hands out its numbers as typed arrays. The
 * constructor checks the head and then takes the description and the numbers off the front, in
 * that order. Read and ReadWhole both go through Locate, which turns an accessor's index into a
 * slice of the numbers, and then widen what they find to floats or ints. The fields are set only
 * in the constructor, so ModelReader can read clips from several threads at once.
 */
using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Dravon.Engine;

/// <summary>A model file as it is stored: a description, and the numbers that it refers to.</summary>
sealed class GlbFile
{
    const uint Mark = 0x46546C67, DescriptionChunk = 0x4E4F534A, NumbersChunk = 0x004E4942;
    /// <summary>
    /// Of the 12 head bytes only the first four are looked at. A chunk's head is its length and
    /// then its kind, four bytes each.
    /// </summary>
    const int HeadBytes = 12, ChunkHeadBytes = 8;

    readonly JsonElement[] accessors, views;
    readonly ReadOnlyMemory<byte> numbers;

    /// <exception cref="Exception">It is damaged, or something else.</exception>
    public GlbFile(ReadOnlyMemory<byte> bytes)
    {
        // The length is tested first, since reading the mark and cutting off the head both need
        // those bytes.
        if (bytes.Length < HeadBytes || BinaryPrimitives.ReadUInt32LittleEndian(bytes.Span) != Mark)
            throw new InvalidDataException("it does not begin like one");

        bytes = bytes[HeadBytes..];
        using var json = JsonDocument.Parse(Chunk(DescriptionChunk, ref bytes));
        // The clone outlives the document, which is disposed when the constructor ends.
        Description = json.RootElement.Clone();
        // A file may end after its description; the numbers are then empty, and Locate fails for
        // an accessor that counts any values.
        numbers = bytes.IsEmpty ? bytes : Chunk(NumbersChunk, ref bytes);
        (accessors, views) = (Description.List("accessors"), Description.List("bufferViews"));
    }

    /// <summary>
    /// The codes that glTF gives to unsigned bytes, shorts and ints, and to floats. Locate counts
    /// four bytes for any other code, and the readers refuse it.
    /// </summary>
    enum Component { Byte = 5121, Short = 5123, Int = 5125, Float = 5126 }

    public JsonElement Description { get; }

    /// <summary>Whole numbers become shares of their largest where the file says so.</summary>
    /// <typeparam name="T">A row of floats.</typeparam>
    public T[] Read<T>(int index) where T : unmanaged
    {
        var width = Unsafe.SizeOf<T>() / sizeof(float);
        var bytes = Locate(index, width, out var kind, out var count);
        var values = new T[count];
        // A view of the same memory, so filling the floats fills the rows.
        var floats = MemoryMarshal.Cast<T, float>(values.AsSpan());
        // A normalized byte of 51 becomes 51 / 255 = 0.2; without the flag it stays 51. Floats are
        // copied either way.
        var isShare = accessors[index].TryGetProperty("normalized", out var said) && said.GetBoolean();
        switch (kind)
        {
            case Component.Float:
                MemoryMarshal.Cast<byte, float>(bytes).CopyTo(floats);
                break;
            case Component.Short:
                var shorts = MemoryMarshal.Cast<byte, ushort>(bytes);
                for (var i = 0; i < floats.Length; i++)
                    floats[i] = isShare ? shorts[i] / (float)ushort.MaxValue : shorts[i];
                break;
            case Component.Byte:
                for (var i = 0; i < floats.Length; i++)
                    floats[i] = isShare ? bytes[i] / (float)byte.MaxValue : bytes[i];
                break;
            default:
                throw new InvalidDataException($"accessor {index} holds no measures");
        }

        return values;
    }

    public int CountOf(int index) => accessors[index].Number("count") ?? 0;

    /// <summary>
    /// The width of 1 lets only SCALAR accessors through.
    /// </summary>
    public int[] ReadWhole(int index)
    {
        var bytes = Locate(index, width: 1, out var kind, out var count);
        var values = new int[count];
        for (var i = 0; i < count; i++)
        {
            values[i] = kind switch
            {
                Component.Byte => bytes[i],
                Component.Short => MemoryMarshal.Cast<byte, ushort>(bytes)[i],
                Component.Int => MemoryMarshal.Cast<byte, int>(bytes)[i],
                _ => throw new InvalidDataException($"accessor {index} holds no whole numbers"),
            };
        }

        return values;
    }

    /// <summary>
    /// Cuts one chunk off the front and moves the caller's bytes past it: with a length of 100, the
    /// chunk is bytes 8 to 107 and the rest begins at 108. A length beyond the end makes the
    /// slicing throw.
    /// </summary>
    static ReadOnlyMemory<byte> Chunk(uint kind, ref ReadOnlyMemory<byte> bytes)
    {
        var length = BinaryPrimitives.ReadInt32LittleEndian(bytes.Span);
        if (BinaryPrimitives.ReadUInt32LittleEndian(bytes.Span[sizeof(int)..]) != kind)
            throw new InvalidDataException("its parts are mixed up");

        var chunk = bytes.Slice(ChunkHeadBytes, length);
        bytes = bytes[(ChunkHeadBytes + length)..];
        return chunk;
    }

    /// <returns>Just the bytes of its values, so that nobody makes room for more than there is.</returns>
    ReadOnlySpan<byte> Locate(int index, int width, out Component kind, out int count)
    {
        var accessor = accessors[index];
        var view = views[accessor.Number("bufferView") ?? throw new InvalidDataException($"accessor {index} is empty")];
        (kind, count) = ((Component)(accessor.Number("componentType") ?? 0), CountOf(index));
        var written = accessor.GetProperty("type").GetString() switch
        {
            "SCALAR" => 1,
            "VEC2" => 2,
            "VEC3" => 3,
            "VEC4" => 4,
            "MAT4" => 16,
            _ => 0,
        };
        // Values must lie close together, because the readers cast the bytes as they are. Three
        // floats take 12 bytes, so a stride of 12 or none passes and 16 is refused.
        var size = width * kind switch { Component.Byte => 1, Component.Short => 2, _ => 4 };
        if (written != width || (view.Number("byteStride") ?? size) != size)
            throw new InvalidDataException($"accessor {index} is laid out in another way");

        var start = (view.Number("byteOffset") ?? 0) + (accessor.Number("byteOffset") ?? 0);
        // Slicing fails on a count that is larger than the file, before the readers allocate an
        // array for it.
        return numbers.Span.Slice(start, checked(count * size));
    }
}
