using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>Reads an identifier from a JSON text or a 64-bit number, and writes its text.</summary>
public sealed class MetaIDConverter : JsonConverter<MetaID>
{
    public override MetaID Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        ReadID(ref reader);

    public override void Write(Utf8JsonWriter writer, MetaID value, JsonSerializerOptions options) =>
        writer.WriteStringValue(value.ID);

    internal static MetaID ReadID(ref Utf8JsonReader reader) =>
        reader.TokenType == JsonTokenType.Number ? new MetaID(reader.GetInt64()) : new MetaID(reader.GetString());
}
