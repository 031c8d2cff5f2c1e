namespace Dravon.Util;

/// <summary>What the game asks of every list: wrapping access, random picks, adding once.</summary>
public static class CollectionExtensionMethods
{
    /// <summary>The index wraps: −1 is the last element, the count the first again.</summary>
    public static T Get<T>(this IList<T> list, int index) => list[QOR.Math.Wrap(index, 0, list.Count)];

    /// <summary>Takes an element out; the index wraps.</summary>
    public static T Pop<T>(this IList<T> list, int index)
    {
        index = QOR.Math.Wrap(index, 0, list.Count);
        var item = list[index];
        list.RemoveAt(index);
        return item;
    }

    public static TValue Pop<TKey, TValue>(this IDictionary<TKey, TValue> dict, TKey key)
    {
        var value = dict[key];
        dict.Remove(key);
        return value;
    }

    /// <summary>Draws from <see cref="Rng"/>.</summary>
    public static T GetRandom<T>(this IList<T> list) => list[Rng.Range(0, list.Count)];

    /// <summary>Draws from <see cref="Rng"/>.</summary>
    public static T PopRandom<T>(this IList<T> list) => list.Pop(Rng.Range(0, list.Count));

    public static T PopRandom<T>(this IList<T> list, Rand.RandomFastClass rf) => list.Pop(rf.RandomInt(list.Count));

    /// <returns>False if the list held the value already.</returns>
    public static bool AddUnique<T>(this IList<T> list, T val)
    {
        if (list.Contains(val))
            return false;

        list.Add(val);
        return true;
    }

    public static void AddUnique<T>(this IList<T> self, IEnumerable<T> items)
    {
        foreach (var item in items)
            self.AddUnique(item);
    }

    /// <returns>−1 if nothing matches.</returns>
    public static int FindIndex<T>(this IList<T> source, int startIndex, Predicate<T> match)
    {
        for (var i = startIndex; i < source.Count; i++)
        {
            if (match(source[i]))
                return i;
        }

        return -1;
    }

    public static void Swap<T>(this IList<T> list, int idx0, int idx1)
    {
        if ((uint)idx0 >= (uint)list.Count || (uint)idx1 >= (uint)list.Count)
            throw new InvalidOperationException();

        (list[idx0], list[idx1]) = (list[idx1], list[idx0]);
    }

    public static bool TrueForAny<T>(this IList<T> list, Predicate<T> match) => list.FindIndex(0, match) >= 0;

    /// <summary>Calls the function for each element; it may change the list meanwhile.</summary>
    public static void Map<T>(this IList<T> list, Action<T> fn)
    {
        for (var i = 0; i < list.Count; i++)
            fn(list[i]);
    }

    /// <summary>Replaces each element by what the function makes of it.</summary>
    public static void Apply<T>(this IList<T> list, Func<T, T> fn)
    {
        for (var i = 0; i < list.Count; i++)
            list[i] = fn(list[i]);
    }
}
