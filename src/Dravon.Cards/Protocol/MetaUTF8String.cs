using System.Text;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>
/// A text that a player wrote. It travels as the Base85 of its UTF-8 bytes, because replies are pure ASCII.
/// </summary>
[JsonConverter(typeof(MetaUTF8StringConverter))]
public sealed class MetaUTF8String(string text)
{
    public string Text => text;

    public static implicit operator string(MetaUTF8String text) => text.Text;

    /// <summary>Reads the wire form. Explicit, so that a plain text is never taken for one by accident.</summary>
    public static explicit operator MetaUTF8String(string wire) =>
        new(Encoding.UTF8.GetString(Base85V2.Decode(wire) ?? throw new FormatException("A text is no Base85.")));

    /// <returns>The wire form of a plain text.</returns>
    public static string Encode(string text) => Base85V2.Encode(Encoding.UTF8.GetBytes(text));

    public string SendString() => Encode(text);

    public override string ToString() => text;
}
