using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Dravon.Server;

/// <summary>
/// One command as it came from a client. Its lists are never null, but their lengths may be anything.
/// </summary>
public sealed class Request
{
    Request()
    {
    }

    public required string Name { get; init; }

    /// <summary>The one moment at which the whole command happens, in UTC.</summary>
    public required DateTime Now { get; init; }

    public string[] Strs { get; private set; } = [];

    public int[] Ints { get; private set; } = [];

    public MetaID[] UIDs { get; private set; } = [];

    /// <summary>The session; before the login the profile's id, or "NewUser".</summary>
    internal string SessionID { get; private set; } = "";

    internal int Nonce { get; private set; }

    internal bool IsRetry { get; private set; }

    /// <summary>The same for a command and its repetitions, and for nothing else.</summary>
    internal byte[] Key { get; private set; } = [];

    /// <summary>A quick command leaves the nonce as it was.</summary>
    internal bool IsQuick => Name.EndsWith('Q');

    /// <summary>Reads a text that a player wrote.</summary>
    /// <returns>Null if there is no such argument.</returns>
    public string? PlayerText(int position) => position < Strs.Length ? ((MetaUTF8String)Strs[position]).Text : null;

    /// <summary>Reads a text that is itself JSON.</summary>
    /// <returns>Null if there is no such argument, or it is something else.</returns>
    public T? Record<T>(int position) where T : class
    {
        try
        {
            return position < Strs.Length ? Json.Read<T>(Strs[position]) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <returns>Null if the body is not that of a command.</returns>
    internal static Request? Read(string name, ReadOnlySpan<byte> json, DateTime now)
    {
        var request = new Request { Name = name, Now = now };
        try
        {
            request.ReadBody(json);
            return request;
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidOperationException)
        {
            return null; // no JSON, or a value of another kind
        }
    }

    void ReadBody(ReadOnlySpan<byte> json)
    {
        var reader = new Utf8JsonReader(json);
        if (!reader.Read() || reader.TokenType != JsonTokenType.StartObject)
            throw new JsonException("The body of a command is an object.");

        using var repeated = new MemoryStream();
        repeated.Write(Encoding.UTF8.GetBytes(Name));
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            var start = (int)reader.TokenStartIndex;
            if (ReadMember(ref reader))
                repeated.Write(json[start..(int)reader.BytesConsumed]);
        }

        Key = SHA256.HashData(repeated.GetBuffer().AsSpan(0, (int)repeated.Length));
    }

    /// <returns>Whether a repetition has the same value.</returns>
    bool ReadMember(ref Utf8JsonReader reader)
    {
        var name = reader.GetString();
        reader.Read();
        switch (name)
        {
            case "nonce":
                Nonce = reader.GetInt32();
                return true;
            case "sessionID":
                SessionID = reader.GetString() ?? "";
                return true;
            case "strs":
                Strs = JsonArrays.Texts(ref reader) ?? [];
                return true;
            case "ints":
                Ints = JsonArrays.Ints(ref reader) ?? [];
                return true;
            case "UIDs":
                UIDs = Array.ConvertAll(JsonArrays.Texts(ref reader) ?? [], id => new MetaID(id));
                return true;
            case "retry":
                IsRetry = reader.GetInt32() > 0;
                return false;
            default:
                reader.Skip();
                return name != "time";
        }
    }
}
