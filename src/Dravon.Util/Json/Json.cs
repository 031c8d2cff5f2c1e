using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon.Util;

/// <summary>Reads and writes records as JSON, by one set of rules for client, server and tools.</summary>
/// <remarks>
/// Public fields and properties count. Reading finds a member whatever its case, keeps the defaults of missing
/// members and passes over unknown ones; a text that does not fit is a <see cref="JsonException"/>. Writing keeps
/// names as they stand. A member of type <c>object</c> is read as a tree.
/// </remarks>
public static class Json
{
    public static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        PropertyNameCaseInsensitive = true,
        AllowTrailingCommas = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        NumberHandling = JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.AllowNamedFloatingPointLiterals,
        // Nothing of ours is embedded in a web page, and Base85 is full of signs that would be escaped for one.
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        Converters = { new JsonEnumConverter(), new JsonTreeConverter() },
    };

    static readonly JsonSerializerOptions Indented = new(Options) { WriteIndented = true };

    /// <exception cref="JsonException">The text is malformed, does not fit, or is just <c>null</c>.</exception>
    public static T Read<T>(string json) => Read<T>(Encoding.UTF8.GetBytes(json));

    /// <inheritdoc cref="Read{T}(string)"/>
    public static T Read<T>(ReadOnlySpan<byte> utf8) =>
        ReadOrNull<T>(utf8) ?? throw new JsonException($"null stands where a {typeof(T).Name} is needed.");

    /// <summary>Reads a list-shaped data file: an object whose member "data" holds the list.</summary>
    /// <exception cref="JsonException">The text is malformed, does not fit, or has no such member.</exception>
    public static T ReadData<T>(string json) =>
        Read<DataFile<T>>(json).Data ?? throw new JsonException("The member \"data\" is missing.");

    /// <returns>
    /// A <c>Dictionary&lt;string, object?&gt;</c>, <c>List&lt;object?&gt;</c>, string, long, double, bool or null.
    /// </returns>
    public static object? ReadTree(string json) => ReadTree(Encoding.UTF8.GetBytes(json));

    /// <inheritdoc cref="ReadTree(string)"/>
    public static object? ReadTree(ReadOnlySpan<byte> utf8) => ReadOrNull<object>(utf8);

    /// <summary>Writes the members of the value's own class, not only those of the type it is known by.</summary>
    public static string Write(object? value, bool indented = false) =>
        JsonSerializer.Serialize(value, value?.GetType() ?? typeof(object), indented ? Indented : Options);

    /// <inheritdoc cref="Write"/>
    public static byte[] WriteUtf8(object? value) =>
        JsonSerializer.SerializeToUtf8Bytes(value, value?.GetType() ?? typeof(object), Options);

    internal static T? ReadOrNull<T>(ReadOnlySpan<byte> utf8)
    {
        var byteOrderMark = Encoding.UTF8.Preamble;
        return JsonSerializer.Deserialize<T>(
            utf8.StartsWith(byteOrderMark) ? utf8[byteOrderMark.Length..] : utf8, Options);
    }

    sealed class DataFile<T>
    {
        public T? Data { get; set; }
    }
}
