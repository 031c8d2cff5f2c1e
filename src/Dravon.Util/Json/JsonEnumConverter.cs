/*
 * Lets JSON give an enumeration as a number or a name, both as a value and as a dictionary key.
 * For each enumeration type the factory builds a nested converter closed over that type. Names go
 * through ByName, while numbers and the writing of values are left to the built-in converter.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon.Util;

/// <summary>Reads enumerations by number or by name, and writes their numbers.</summary>
sealed class JsonEnumConverter : JsonConverterFactory
{
    // An enumeration that names a converter of its own keeps it.
    public override bool CanConvert(Type typeToConvert) =>
        typeToConvert.IsEnum && !typeToConvert.IsDefined(typeof(JsonConverterAttribute), inherit: false);

    public override JsonConverter CreateConverter(Type typeToConvert, JsonSerializerOptions options) =>
        (JsonConverter)Activator.CreateInstance(typeof(Of<>).MakeGenericType(typeToConvert))!;

    sealed class Of<T> : JsonConverter<T> where T : struct, Enum
    {
        /// <summary>
        /// Taken from the default options, which lack this factory; the caller's options would hand
        /// back this same converter and recurse without end.
        /// </summary>
        static readonly JsonConverter<T> ByNumber =
            (JsonConverter<T>)JsonSerializerOptions.Default.GetConverter(typeof(T));

        public override T Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
            reader.TokenType == JsonTokenType.String
                ? ByName(reader.GetString())
                : ByNumber.Read(ref reader, typeToConvert, options);

        public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) =>
            ByNumber.Write(writer, value, options);

        public override T ReadAsPropertyName(
            ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
            ByName(reader.GetString());

        /// <summary>
        /// A value without a name is written as its digits, which ByName can parse again.
        /// </summary>
        public override void WriteAsPropertyName(Utf8JsonWriter writer, T value, JsonSerializerOptions options) =>
            writer.WritePropertyName(value.ToString());

        /// <summary>
        /// The exact case goes first, so names that differ only in case stay distinct.
        /// </summary>
        static T ByName(string? name) =>
            Enum.TryParse<T>(name, out var value) || Enum.TryParse(name, ignoreCase: true, out value)
                ? value
                : throw new JsonException($"\"{name}\" is no {typeof(T).Name}.");
    }
}
