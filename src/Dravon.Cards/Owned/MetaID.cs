using System.Buffers.Binary;
using System.Diagnostics.CodeAnalysis;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>The identifier of something the server keeps: a card, a profile, a session, a message.</summary>
[JsonConverter(typeof(MetaIDConverter))]
public sealed class MetaID(string? text) : IEquatable<MetaID>
{
    /// <summary>The identifier without a text.</summary>
    public static readonly MetaID None = new();

    /// <summary>A profile's identifier is "p" and so many hexadecimal digits.</summary>
    public const int ProfileDigits = 15;

    static int debugID = -1;

    public MetaID() : this(null)
    {
    }

    /// <summary>The number's eight bytes, lowest first, as ten characters.</summary>
    public MetaID(long number) : this(TextOf(number))
    {
    }

    public string? ID { get; } = text;

    [MemberNotNullWhen(true, nameof(ID))]
    public bool Valid => ID is not (null or "" or "0");

    public bool IsProfile =>
        ID is ['p', .. { Length: ProfileDigits } digits] && digits.All(char.IsAsciiHexDigitLower);

    public static implicit operator MetaID(string? text) => new(text);

    public static implicit operator MetaID(long number) => new(number);

    public static implicit operator string(MetaID id) => id.ToString();

    public static bool operator ==(MetaID? a, MetaID? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(MetaID? a, MetaID? b) => !(a == b);

    /// <summary>An identifier for a card that exists only on this device: a negative number not used before.</summary>
    public static MetaID DebugFreeID() => new(Interlocked.Decrement(ref debugID).ToString());

    public static void ResetDebugFreeID() => debugID = -1;

    /// <summary>Keeps later free identifiers below this one, if it is one of them.</summary>
    public static void SetMinimum(MetaID id)
    {
        if (int.TryParse(id.ID, out var number) && number < debugID)
            debugID = number;
    }

    public bool Equals([NotNullWhen(true)] MetaID? other) => other is not null && ID == other.ID;

    public override bool Equals([NotNullWhen(true)] object? obj) => Equals(obj as MetaID);

    public override int GetHashCode() => StringComparer.Ordinal.GetHashCode(ToString());

    public override string ToString() => ID ?? "";

    static string TextOf(long number)
    {
        var bytes = new byte[sizeof(long)];
        BinaryPrimitives.WriteInt64LittleEndian(bytes, number);
        return QOR.Base85V2.Encode(bytes);
    }
}
