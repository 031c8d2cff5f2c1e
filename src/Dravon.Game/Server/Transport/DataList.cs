using System.Text.Json;

namespace Dravon;

/// <summary>A data file that is a list of records, as it reaches its loader.</summary>
public class DataList<T>
{
    public T[] Data = [];

    /// <summary>Of two records with one key the first holds.</summary>
    public Dictionary<string, T> FirstBy(Func<T, string> key)
    {
        Dictionary<string, T> records = [];
        foreach (var record in Data)
            records.TryAdd(key(record), record);
        return records;
    }

    /// <summary>Of two records with one key the last holds.</summary>
    public Dictionary<string, T> LastBy(Func<T, string> key)
    {
        Dictionary<string, T> records = [];
        foreach (var record in Data)
            records[key(record)] = record;
        return records;
    }

    /// <exception cref="JsonException">Two records have one key, which makes the file malformed.</exception>
    public Dictionary<string, T> UniqueBy(Func<T, string> key)
    {
        Dictionary<string, T> records = [];
        foreach (var record in Data)
        {
            if (!records.TryAdd(key(record), record))
                throw new JsonException($"There are two of \"{key(record)}\".");
        }

        return records;
    }
}
