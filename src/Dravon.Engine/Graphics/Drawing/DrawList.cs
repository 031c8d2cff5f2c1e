using System.Runtime.CompilerServices;

namespace Dravon.Engine;

/// <summary>
/// Records in the order of drawing. A key begins with the queue; solid things then have material, mesh and distance,
/// see-through ones distance backwards and their renderer's order. Equal keys stay as they were added.
/// </summary>
sealed class DrawList
{
    public const int LastQueue = (1 << (64 - QueueShift)) - 1;

    const int QueueShift = 51, OrderBits = 19;

    Entry[] entries = new Entry[256], spare = new Entry[256];
    int count;

    public ReadOnlySpan<Entry> Entries => entries.AsSpan(0, count);

    public static ulong SolidKey(int queue, ulong state, int mesh) =>
        (ulong)queue << QueueShift | (state >> 48) << 32 | (ulong)(ushort)mesh << 16;

    public static ulong SeeThroughKey(int queue, int order) =>
        (ulong)queue << QueueShift | (uint)Math.Clamp(order + (1L << (OrderBits - 1)), 0, (1 << OrderBits) - 1);

    /// <summary>Empties it and makes room for so many.</summary>
    public void Begin(int most)
    {
        count = 0;
        if (most > entries.Length)
            (entries, spare) = (new Entry[most * 2], new Entry[most * 2]);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Add(int slot, ulong key) => entries[count++] = new Entry(key, slot);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Add(int slot, in DrawRecord record, float remoteness)
    {
        // The bits of a float, turned so that they grow as the number does. Adding 0 makes -0 and 0 the same.
        var bits = BitConverter.SingleToUInt32Bits(remoteness + 0f);
        bits ^= (uint)((int)bits >> 31) | 0x8000_0000;
        Add(slot, record.Key | (record.Has(RecordFlags.SeeThrough)
            ? (ulong)~bits << OrderBits
            : bits >> 20 | (uint)(record.Flags & (RecordFlags.Mirrored | RecordFlags.Coarse))));
    }

    /// <summary>A radix sort that passes over the bytes in which all keys agree.</summary>
    public void Sort()
    {
        var (differing, sorted, last) = (0UL, true, entries[0].Key);
        foreach (ref readonly var entry in Entries)
        {
            differing |= entry.Key ^ last;
            sorted &= entry.Key >= last;
            last = entry.Key;
        }

        Span<int> places = stackalloc int[256];
        while (!sorted && differing != 0)
        {
            var shift = BitOperations.TrailingZeroCount(differing);
            differing &= ~(0xffUL << shift);
            SortByByte(shift, places);
        }
    }

    void SortByByte(int shift, Span<int> places)
    {
        var from = Entries;
        places.Clear();
        foreach (ref readonly var entry in from)
            places[(byte)(entry.Key >> shift)]++;
        for (int digit = 0, total = 0; digit < places.Length; digit++)
            (places[digit], total) = (total, total + places[digit]);
        foreach (ref readonly var entry in from)
            spare[places[(byte)(entry.Key >> shift)]++] = entry;

        (entries, spare) = (spare, entries);
    }

    public readonly record struct Entry(ulong Key, int Slot);
}
