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

    ulong[] keys = new ulong[256], spareKeys = new ulong[256];
    int[] slots = new int[256], spareSlots = new int[256];
    int count;

    public ReadOnlySpan<int> Slots => slots.AsSpan(0, count);

    public static ulong SolidKey(int queue, ulong state, int mesh) =>
        (ulong)queue << QueueShift | (state >> 48) << 32 | (ulong)(ushort)mesh << 16;

    public static ulong SeeThroughKey(int queue, int order) =>
        (ulong)queue << QueueShift | (uint)Math.Clamp(order + (1L << (OrderBits - 1)), 0, (1 << OrderBits) - 1);

    /// <summary>Empties it and makes room for so many.</summary>
    public void Begin(int most)
    {
        count = 0;
        if (most <= keys.Length)
            return;

        (keys, spareKeys) = (new ulong[most * 2], new ulong[most * 2]);
        (slots, spareSlots) = (new int[most * 2], new int[most * 2]);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Add(int slot, ulong key) => (keys[count], slots[count++]) = (key, slot);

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
        var (differing, sorted) = (0UL, true);
        for (var i = 1; i < count; i++)
        {
            differing |= keys[i] ^ keys[0];
            sorted &= keys[i] >= keys[i - 1];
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
        var from = keys.AsSpan(0, count);
        places.Clear();
        foreach (var key in from)
            places[(byte)(key >> shift)]++;
        for (int digit = 0, total = 0; digit < places.Length; digit++)
            (places[digit], total) = (total, total + places[digit]);
        for (var i = 0; i < from.Length; i++)
        {
            var to = places[(byte)(from[i] >> shift)]++;
            (spareKeys[to], spareSlots[to]) = (from[i], slots[i]);
        }

        (keys, spareKeys, slots, spareSlots) = (spareKeys, keys, spareSlots, slots);
    }
}
