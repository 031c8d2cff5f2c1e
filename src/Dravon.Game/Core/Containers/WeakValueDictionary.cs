using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace QOR.Utilities;

/// <summary>A dictionary that keeps none of its values alive: an entry whose value has gone reads as absent.</summary>
/// <remarks>Dead entries are purged now and then; until then <see cref="Count"/> and the keys include them.</remarks>
public sealed class WeakValueDictionary<TKey, TValue> : IDictionary<TKey, TValue>
    where TKey : notnull
    where TValue : class
{
    const int MinRehashInterval = 100;

    static bool firstCleanup = true;

    readonly Dictionary<TKey, WeakReference<TValue>> dict = [];
    int version;
    int cleanVersion;
    int cleanGeneration;

    static WeakValueDictionary() => GameLoop.OnReset(() => firstCleanup = true);

    public int Count => dict.Count;

    public bool IsReadOnly => false;

    public ICollection<TKey> Keys => dict.Keys;

    /// <summary>A copy of those that are alive.</summary>
    public ICollection<TValue> Values => [.. dict.Values.Select(entry => entry.Target).OfType<TValue>()];

    /// <summary>Null for an entry whose value has gone.</summary>
    public TValue this[TKey key]
    {
        get => dict[key].Target!;
        set => dict[key] = new WeakReference<TValue>(value);
    }

    public bool ContainsKey(TKey key) => TryGetValue(key, out _);

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        AutoCleanup(1);
        value = dict.GetValueOrDefault(key)?.Target;
        return value != null;
    }

    public void Add(TKey key, TValue value)
    {
        AutoCleanup(2);
        if (!dict.TryGetValue(key, out var entry))
            dict.Add(key, new WeakReference<TValue>(value));
        else if (!entry.IsAlive)
            entry.Target = value;
        else
            throw new ArgumentException("An element with the same key already exists in this WeakValueDictionary");
    }

    public void Add(KeyValuePair<TKey, TValue> item) => Add(item.Key, item.Value);

    /// <returns>Whether a living value was removed.</returns>
    public bool Remove(TKey key)
    {
        AutoCleanup(1);
        return dict.Remove(key, out var entry) && entry.IsAlive;
    }

    public void Clear()
    {
        dict.Clear();
        (version, cleanVersion, cleanGeneration) = (0, 0, 0);
    }

    /// <summary>Purges the dead entries now.</summary>
    public void Cleanup()
    {
        foreach (var (key, entry) in dict)
        {
            if (!entry.IsAlive)
                dict.Remove(key);
        }
    }

    /// <summary>The living entries. A walk to the end purges if it met more than a quarter dead.</summary>
    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator()
    {
        var dead = 0;
        foreach (var (key, entry) in dict)
        {
            if (entry.Target is { } value)
                yield return new(key, value);
            else
                dead++;
        }

        if (dead > Count / 4)
            Cleanup();
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    bool ICollection<KeyValuePair<TKey, TValue>>.Contains(KeyValuePair<TKey, TValue> item) => throw Unsupported();

    bool ICollection<KeyValuePair<TKey, TValue>>.Remove(KeyValuePair<TKey, TValue> item) => throw Unsupported();

    void ICollection<KeyValuePair<TKey, TValue>>.CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex) =>
        throw Unsupported();

    static NotSupportedException Unsupported() => new("The method or operation is not implemented.");

    void AutoCleanup(int incVersion)
    {
        version += incVersion;
        if (version - cleanVersion <= Count + MinRehashInterval)
        {
            InitEventCleanup();
            return;
        }

        // Without a collection since the last purge, nothing can have gone.
        var generation = GC.CollectionCount(0);
        if (generation == cleanGeneration)
        {
            cleanVersion += MinRehashInterval;
            return;
        }

        cleanGeneration = generation;
        Cleanup();
        cleanVersion = version;
    }

    // The listener holds its dictionary for good, so only the first of each kind gets one.
    void InitEventCleanup()
    {
        if (firstCleanup)
            EventManager.AddListener("OnSceneReady", (_, _) => Cleanup());
        firstCleanup = false;
    }
}
