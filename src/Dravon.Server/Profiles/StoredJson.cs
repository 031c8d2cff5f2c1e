using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Dravon.Server;

/// <summary>
/// Reads what any version of the game has stored. A value that this one does not know is left out with a line in the
/// log: whatever has been taken out of the game, its players go on.
/// </summary>
static class StoredJson
{
    static readonly JsonSerializerOptions Options = new(WireJson.Options) { Converters = { new KnownNames() } };

    /// <exception cref="JsonException">The text is damaged.</exception>
    public static T Read<T>(string json)
    {
        try
        {
            return JsonSerializer.Deserialize<T>(json, Options) ?? throw new JsonException("null");
        }
        catch (UnknownNameException e)
        {
            Log.Warn($"Server: {e.Message} is not known, and left out of the stored {typeof(T).Name}.");
            return Read<T>(Without(e.Path!, json));
        }
    }

    /// <summary>The entry of a list goes whole: an appointment without its errand is none.</summary>
    static string Without(string path, string json)
    {
        var root = JsonNode.Parse(json)!;
        var value = All(root).First(node => node.GetPath() == path);
        var entry = value;
        while (entry.Parent is JsonObject above)
            entry = above;

        if (entry.Parent is JsonArray list)
            list.Remove(entry);
        else
            value.Parent!.AsObject().Remove(value.GetPropertyName());
        return root.ToJsonString();
    }

    static IEnumerable<JsonNode> All(JsonNode? node) => node switch
    {
        null => [],
        JsonArray list => list.SelectMany(All),
        JsonObject record => record.SelectMany(member => All(member.Value)),
        _ => [node],
    };

    sealed class UnknownNameException(string message) : JsonException(message);

    /// <summary>Enumerations are stored as numbers.</summary>
    sealed class KnownNames : JsonConverterFactory
    {
        public override bool CanConvert(Type typeToConvert) => typeToConvert.IsEnum;

        public override JsonConverter CreateConverter(Type typeToConvert, JsonSerializerOptions options) =>
            (JsonConverter)Activator.CreateInstance(typeof(Of<>).MakeGenericType(typeToConvert))!;

        sealed class Of<T> : JsonConverter<T> where T : struct, Enum
        {
            public override T Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
                Enum.ToObject(typeToConvert, reader.GetInt32()) is T value && Enum.IsDefined(value)
                    ? value
                    : throw new UnknownNameException($"{typeToConvert.Name} {reader.GetInt32()}");

            public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) =>
                throw new NotSupportedException();
        }
    }
}
