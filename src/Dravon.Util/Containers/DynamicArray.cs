namespace Dravon.Util;

/// <summary>An array with a count of its own, which grows in fixed steps.</summary>
public sealed class DynamicArray<T>(int capacity = 1024, int grow = 1024)
{
    T[] buffer = new T[capacity];
    int bufferIndex;

    public DynamicArray(DynamicArray<T> array) : this(array.Capacity, array.GrowBy)
    {
        array.Items.CopyTo(buffer);
        bufferIndex = array.Length;
    }

    public int Length => bufferIndex;

    /// <summary>Setting it drops the items that no longer fit.</summary>
    public int Capacity
    {
        get => buffer.Length;
        set
        {
            Array.Resize(ref buffer, value);
            bufferIndex = Math.Min(bufferIndex, value);
        }
    }

    public int GrowBy { get; set; } = grow;

    Span<T> Items => buffer.AsSpan(0, bufferIndex);

    /// <summary>Reaches every slot of the storage, also those beyond <see cref="Length"/>.</summary>
    public T this[int i]
    {
        get => buffer[i];
        set => buffer[i] = value;
    }

    /// <summary>The slots keep what they hold.</summary>
    public void Clear() => bufferIndex = 0;

    public void Add(T item)
    {
        if (Length >= Capacity)
            Capacity += Math.Max(GrowBy, 1);
        buffer[bufferIndex++] = item;
    }

    public void AddRange(DynamicArray<T> items) => AddRange(items.Items);

    public void AddRange(ReadOnlySpan<T> items)
    {
        if (Length + items.Length >= Capacity)
            Capacity += Math.Max(items.Length, GrowBy);
        items.CopyTo(buffer.AsSpan(bufferIndex));
        bufferIndex += items.Length;
    }

    /// <summary>The storage itself, which is as long as <see cref="Capacity"/>.</summary>
    public T[] AsArray() => buffer;
}
