/*
 * Hands items out in the order they came, from one array whose read and write positions wrap to
 * the start. The count decides between full and empty, because the two positions are equal in both
 * states.
 */
namespace Dravon.Util;

/// <summary>A queue of a fixed size. A call that does not fit throws and changes nothing.</summary>
public sealed class RingBuffer<T>(int size)
{
    readonly T[] objects = new T[size];
    int read;
    int write;
    int count;

    public bool Empty => count == 0;

    public bool Full => count == size;

    public void Write(T item)
    {
        if (Full)
            throw new IndexOutOfRangeException("Queue Full!");

        objects[write] = item;
        write = (write + 1) % size;
        count++;
    }

    public void Write(T[] src)
    {
        // Checked for the whole array up front, so the loop below cannot fail halfway. A full
        // buffer refuses even an empty array.
        if (Full || size - count < src.Length)
            throw new IndexOutOfRangeException(Full ? "Queue Full!" : "Queue Almost Full!");

        foreach (var item in src)
            Write(item);
    }

    public T Read()
    {
        if (Empty)
            throw new IndexOutOfRangeException("Queue Empty!");

        var item = objects[read];
        read = (read + 1) % size;
        count--;
        return item;
    }

    /// <summary>Fills the whole array.</summary>
    public void Read(T[] dest)
    {
        if (Empty || count < dest.Length)
            throw new IndexOutOfRangeException(Empty ? "Queue Empty!" : "Queue Almost Empty!");

        for (var i = 0; i < dest.Length; i++)
            dest[i] = Read();
    }
}
