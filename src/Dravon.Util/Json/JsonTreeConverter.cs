/*
 * Turns JSON into plain objects wherever the wanted type is object. Each Read makes a fresh
 * TreeReader, whose Value looks at the current token and hands objects and arrays to Members and
 * Items, which call Value again for what they hold. The string set and the member list are shared
 * by the levels of one tree. Each method leaves the reader on the last token of its value, as the
 * serializer requires.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon.Util;

/// <summary>Reads a value of unknown shape as dictionaries, lists and plain values.</summary>
sealed class JsonTreeConverter : JsonConverter<object>
{
    public override object? Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        new TreeReader().Value(ref reader);

    public override void Write(Utf8JsonWriter writer, object value, JsonSerializerOptions options)
    {
        // A bare object would lead back to this converter without end, so it is written as {}.
        if (value.GetType() != typeof(object))
        {
            JsonSerializer.Serialize(writer, value, value.GetType(), options);
            return;
        }

        writer.WriteStartObject();
        writer.WriteEndObject();
    }

    /// <summary>The reading of one tree. Its depth is bounded by the reader's own limit.</summary>
    sealed class TreeReader
    {
        const int LongestSharedText = 12;

        static readonly object True = true, False = false;
        static readonly object[] SmallNumbers = [.. Enumerable.Range(0, 256).Select(number => (object)(long)number)];

        // Data repeats a few keys and short names thousands of times: each becomes a string once.
        readonly HashSet<string> texts = [];

        // Members wait here until their object is complete, so that its dictionary is made at its final size.
        readonly List<KeyValuePair<string, object?>> members = [];

        /// <summary>
        /// The order of the number cases matters: 7 becomes a long, while 1.5 or a whole number
        /// beyond 64 bits becomes a double.
        /// </summary>
        public object? Value(ref Utf8JsonReader reader) => reader.TokenType switch
        {
            JsonTokenType.StartObject => Members(ref reader),
            JsonTokenType.StartArray => Items(ref reader),
            JsonTokenType.String => Text(ref reader),
            JsonTokenType.Number when reader.TryGetInt64(out var whole) => Boxed(whole),
            JsonTokenType.Number => reader.GetDouble(),
            JsonTokenType.True => True,
            JsonTokenType.False => False,
            _ => null,
        };

        static object Boxed(long number) => number >= 0 && number < SmallNumbers.Length ? SmallNumbers[number] : number;

        Dictionary<string, object?> Members(ref Utf8JsonReader reader)
        {
            // The list serves as a stack for nested objects. In {"a":1,"b":{"c":2}} the inner
            // object starts at 1, above a, and takes c off again before b is added.
            var first = members.Count;
            while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
            {
                var key = Text(ref reader);
                reader.Read();
                members.Add(new(key, Value(ref reader)));
            }

            var result = new Dictionary<string, object?>(members.Count - first);
            // A repeated key keeps its last value, where Add would throw.
            for (var i = first; i < members.Count; i++)
                result[members[i].Key] = members[i].Value;

            members.RemoveRange(first, members.Count - first);
            return result;
        }

        List<object?> Items(ref Utf8JsonReader reader)
        {
            var items = new List<object?>();
            while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                items.Add(Value(ref reader));
            return items;
        }

        string Text(ref Utf8JsonReader reader)
        {
            // The length counts UTF-8 bytes, and 12 of them never make more than 12 chars, so the
            // buffer below suffices.
            if (reader.HasValueSequence || reader.ValueSpan.Length > LongestSharedText)
                return reader.GetString()!;

            Span<char> letters = stackalloc char[LongestSharedText];
            letters = letters[..reader.CopyString(letters)];
            if (!texts.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(letters, out var text))
                texts.Add(text = new string(letters));
            return text;
        }
    }
}
