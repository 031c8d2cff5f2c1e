using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>Reads a time from a text of nanoseconds or a number of seconds, and writes the text.</summary>
public sealed class ServerTimeConverter : JsonConverter<ServerTime>
{
    public static ServerTime ReadTime(ref Utf8JsonReader reader)
    {
        try
        {
            return reader.TokenType == JsonTokenType.Number
                ? new ServerTime(reader.GetInt64())
                : new ServerTime(reader.GetString());
        }
        catch (Exception e) when (e is FormatException or ArgumentOutOfRangeException)
        {
            throw new JsonException(e.Message, e);
        }
    }

    public override ServerTime Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        ReadTime(ref reader);

    public override void Write(Utf8JsonWriter writer, ServerTime value, JsonSerializerOptions options) =>
        writer.WriteStringValue(value.WireText);
}
