using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>
/// The JSON of replies and of stored profiles. Unlike data files, which people write, it is strict: names are exact,
/// a value of the wrong kind fails the whole record, and what is not set is left out.
/// </summary>
public static class WireJson
{
    public static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    /// <exception cref="JsonException">The text is malformed, does not fit, or is just <c>null</c>.</exception>
    public static T Read<T>(string json) => JsonSerializer.Deserialize<T>(json, Options) ?? throw Missing<T>();

    /// <inheritdoc cref="Read{T}(string)"/>
    public static T Read<T>(JsonElement json) => json.Deserialize<T>(Options) ?? throw Missing<T>();

    public static string Write(object record) => JsonSerializer.Serialize(record, record.GetType(), Options);

    static JsonException Missing<T>() => new($"null stands where a {typeof(T).Name} is needed.");
}
