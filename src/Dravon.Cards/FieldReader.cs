/*
 * Turns JSON text into records by walking a forward-only reader and setting fields through
 * reflection. Read puts the reader on the first token, and ReadValue chooses a method by the
 * declared type of the field or array item. ReadRecord and ReadArray call ReadValue again for what
 * they contain, so nesting in the data becomes recursion. Each step expects the reader on the
 * first token of its value and leaves it on the last, which is why the reader is passed by
 * reference throughout.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>Fills the fields of records from the server's data files.</summary>
/// <remarks>
/// These files are read at every start and have some thousand members between them: the general serializer
/// takes longer to prepare for those than this takes to read them. A key is the exact name of a public field, or of a
/// private one marked <see cref="JsonIncludeAttribute"/>, with a small first letter; where a file spells it
/// otherwise, <see cref="JsonPropertyNameAttribute"/> says how.
/// </remarks>
public static class FieldReader
{
    /// <summary>
    /// Filled when a type is first read and shared by all threads. A race may run FindFields twice
    /// for one type, but both maps are equal and are only read afterwards.
    /// </summary>
    static readonly ConcurrentDictionary<Type, Dictionary<string, FieldInfo>> Fields = [];

    public static T Read<T>(string json, Action<string>? unknownKey) where T : class
    {
        var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(json));
        reader.Read();
        var record = (T)ReadValue(ref reader, typeof(T), unknownKey)!;
        reader.Read(); // throws if anything follows
        return record;
    }

    static object ReadRecord(ref Utf8JsonReader reader, Type type, Action<string>? unknownKey)
    {
        // A null inside an array of records ends here as an error, because only fields have their
        // nulls skipped.
        if (reader.TokenType != JsonTokenType.StartObject)
            throw new JsonException($"Expected a {type.Name}, found {reader.TokenType}.");

        // Running the constructor gives each field its initial value, which stays when the file
        // lacks the key.
        var record = Activator.CreateInstance(type)!;
        var fields = Fields.GetOrAdd(type, FindFields);
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            var key = reader.GetString()!;
            reader.Read();
            if (!fields.TryGetValue(key, out var field))
            {
                unknownKey?.Invoke($"{type.Name}.{key}");
                // Moves to the end of a nested object or array and stays put on a plain value, so
                // the loop's next read finds the following key.
                reader.Skip();
                continue;
            }

            // What a field starts with is its "empty".
            if (reader.TokenType == JsonTokenType.Null && !field.FieldType.IsValueType)
                continue;

            try
            {
                field.SetValue(record, ReadValue(ref reader, field.FieldType, unknownKey));
            }
            catch (Exception e) when (e is InvalidOperationException or FormatException or OverflowException)
            {
                // A JsonException from a nested record passes the filter unwrapped, so the message
                // names the innermost record and key.
                throw new JsonException($"{type.Name}.{key} at byte {reader.TokenStartIndex}: {e.Message}", e);
            }
        }

        return record;
    }

    static object? ReadValue(ref Utf8JsonReader reader, Type type, Action<string>? unknownKey)
    {
        if (type == typeof(string))
            return reader.GetString();
        if (type == typeof(int))
            return ReadInt(ref reader);
        if (type == typeof(string[]))
            return JsonArrays.Texts(ref reader);
        if (type == typeof(float))
            return reader.GetSingle();
        if (type == typeof(bool))
            return reader.GetBoolean();
        if (type == typeof(int[]))
            return JsonArrays.Read(ref reader, ReadInt);
        if (type == typeof(long))
            return reader.GetInt64();
        if (type == typeof(uint))
            return reader.GetUInt32();
        if (type == typeof(List<string>))
            return new List<string>(JsonArrays.Texts(ref reader) ?? []);
        if (type == typeof(CommodityAmount))
            return CommodityAmount.Parse(reader.GetString() ?? "");
        if (type.IsArray)
            return ReadArray(ref reader, type.GetElementType()!, unknownKey);

        // Any type without a branch above is taken for a record: a double field would fail with
        // "Expected a Double, found Number".
        return type.IsSubclassOf(typeof(MetaABTest))
            ? ReadAlternatives(ref reader, type)
            : ReadRecord(ref reader, type, unknownKey);
    }

    /// <summary>
    /// Accepts whole numbers written as 3.0 or 1e3. Fractions round to the nearest, halves to the
    /// even one: 2.5 gives 2, 3.5 gives 4. Fields of type long and uint have no such fallback.
    /// </summary>
    static int ReadInt(ref Utf8JsonReader reader) =>
        reader.TryGetInt32(out var whole) ? whole : Convert.ToInt32(reader.GetDouble());

    static Array ReadArray(ref Utf8JsonReader reader, Type itemType, Action<string>? unknownKey)
    {
        var items = JsonArrays.Read(ref reader, (ref item) => ReadValue(ref item, itemType, unknownKey)) ?? [];
        // A field of type CommodityAmount[] refuses an object[], so the items are copied into an
        // array of the exact type.
        var array = Array.CreateInstance(itemType, items.Length);
        items.CopyTo(array, 0);
        return array;
    }

    static MetaABTest ReadAlternatives(ref Utf8JsonReader reader, Type type)
    {
        var isText = reader.TokenType == JsonTokenType.String;
        if (type == typeof(MetaABTestBool))
            return isText ? (MetaABTestBool)reader.GetString()! : (MetaABTestBool)reader.GetBoolean();
        if (type == typeof(MetaABTestInt))
            return isText ? (MetaABTestInt)reader.GetString()! : (MetaABTestInt)reader.GetInt32();
        if (type == typeof(MetaABTestFloat))
            return isText ? (MetaABTestFloat)reader.GetString()! : (MetaABTestFloat)reader.GetSingle();

        // Every other subclass gets a MetaABTestString, so a new one needs its own branch above.
        return (MetaABTestString)(reader.GetString() ?? "");
    }

    static Dictionary<string, FieldInfo> FindFields(Type type)
    {
        Dictionary<string, FieldInfo> fields = [];
        foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
        {
            // Also drops the hidden backing fields of properties, which are private.
            if (!field.IsPublic && !field.IsDefined(typeof(JsonIncludeAttribute)))
                continue;

            fields[KeyOf(field)] = field;
        }

        return fields;
    }

    static string KeyOf(FieldInfo field)
    {
        if (field.IsDefined(typeof(JsonPropertyNameAttribute)))
            return field.GetCustomAttribute<JsonPropertyNameAttribute>()!.Name;

        // A name that opens with an abbreviation keeps its capitals: GPGCacheEnable.
        var name = field.Name;
        // FriendlyID becomes friendlyID, while UID and XPMult stay. PvPCost would become pvPCost,
        // hence its attribute.
        return name.Length > 1 && char.IsUpper(name[1]) ? name : char.ToLowerInvariant(name[0]) + name[1..];
    }
}
