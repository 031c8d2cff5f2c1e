using System.Text.Json;

namespace Dravon.Cards;

/// <summary>Reads the JSON array that a reader stands at; JSON null gives none.</summary>
public static class JsonArrays
{
    public delegate T ItemReader<T>(ref Utf8JsonReader reader);

    public static int[]? Ints(ref Utf8JsonReader reader) => Read(ref reader, static (ref item) => item.GetInt32());

    public static string[]? Texts(ref Utf8JsonReader reader) =>
        Read(ref reader, static (ref item) => item.GetString() ?? "");

    public static T[]? Read<T>(ref Utf8JsonReader reader, ItemReader<T> readItem)
    {
        if (reader.TokenType == JsonTokenType.Null)
            return null;
        if (reader.TokenType != JsonTokenType.StartArray)
            throw new JsonException($"Expected a list, found {reader.TokenType}.");

        List<T> items = [];
        while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
            items.Add(readItem(ref reader));
        return [.. items];
    }
}
