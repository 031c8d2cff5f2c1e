namespace QOR;

/// <summary>Grows and shrinks arrays by replacing them.</summary>
public static class ArrayHelper
{
    public static void Add<T>(ref T[] array, T item, int count = 1)
    {
        var longer = new T[array.Length + count];
        array.CopyTo(longer, 0);
        Array.Fill(longer, item, array.Length, count);
        array = longer;
    }

    /// <summary>Keeps the order. An index outside the array changes nothing.</summary>
    public static void RemoveAt<T>(ref T[] array, int index)
    {
        if (index >= 0 && index < array.Length)
            array = [.. array.AsSpan(0, index), .. array.AsSpan(index + 1)];
    }
}
