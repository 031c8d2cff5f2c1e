/*
 * Converts between JSON strings and MetaUTF8String, leaving the Base85 work to that class: Read
 * uses its explicit operator and Write its SendString.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>Reads and writes a player's text in its wire form.</summary>
public sealed class MetaUTF8StringConverter : JsonConverter<MetaUTF8String>
{
    public override MetaUTF8String Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        try
        {
            return (MetaUTF8String)reader.GetString()!;
        }
        catch (FormatException e)
        {
            // Text that is no Base85 thus surfaces as JsonException, like other malformed JSON,
            // with the cause kept inside.
            throw new JsonException(e.Message, e);
        }
    }

    public override void Write(Utf8JsonWriter writer, MetaUTF8String value, JsonSerializerOptions options) =>
        writer.WriteStringValue(value.SendString());
}
