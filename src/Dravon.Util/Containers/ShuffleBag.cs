using System.Collections;

namespace Dravon.Util;

/// <summary>Hands out its items in random order, each once before any comes again.</summary>
public sealed class ShuffleBag<T> : IEnumerable<T>
{
    readonly List<T> items = [];
    readonly Rand.RandClass rand = Utils.NewUnrepeatableGenerator();

    /// <summary>The last position of those that this round has not drawn yet.</summary>
    int index;

    public int Count => items.Count;

    /// <summary>Begins a new round.</summary>
    public void Add(T item, uint count = 1)
    {
        items.AddRange(Enumerable.Repeat(item, (int)count));
        Reset();
    }

    public T NextItem()
    {
        if (index < 1)
        {
            Reset();
            return items[0];
        }

        items.Swap(rand.RandomInt(index + 1), index);
        return items[index--];
    }

    /// <summary>Begins a new round.</summary>
    public void Reset() => index = Count - 1;

    public void Clear()
    {
        items.Clear();
        index = 0;
    }

    /// <summary>Draws as many times as the bag holds items.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        for (var left = Count; left > 0; left--)
            yield return NextItem();
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
