using System.Security.Cryptography;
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

    public required string[] Strs { get; init; }

    public required int[] Ints { get; init; }

    public required MetaID[] UIDs { get; init; }

    /// <summary>The session; before the login the profile's id, or "NewUser".</summary>
    internal string SessionID { get; private init; } = "";

    internal int Nonce { get; private init; }

    internal bool IsRetry { get; private init; }

    /// <summary>The same for a command and its repetitions, and for nothing else.</summary>
    internal byte[] Key { get; private init; } = [];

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
    internal static Request? Read(string name, byte[] json, DateTime now)
    {
        Body body;
        try
        {
            body = Json.Read<Body>(json);
        }
        catch (JsonException)
        {
            return null;
        }

        body.Name = name;
        return new Request
        {
            Name = name,
            Now = now,
            Strs = Array.ConvertAll(body.Strs ?? [], text => text ?? ""),
            Ints = body.Ints ?? [],
            UIDs = Array.ConvertAll(body.UIDs ?? [], id => new MetaID(id ?? "")),
            SessionID = body.SessionID ?? "",
            Nonce = body.Nonce,
            IsRetry = body.Retry > 0,
            Key = SHA256.HashData(Json.WriteUtf8(body)),
        };
    }

    sealed class Body
    {
        public string? Name { get; set; }
        public int Nonce { get; set; }

        /// <summary>Read, but not written again: the key of a repetition is that of the first try.</summary>
        public int Retry { internal get; set; }

        public string? SessionID { get; set; }
        public string? SessionRandom { get; set; }
        public string?[]? Strs { get; set; }
        public int[]? Ints { get; set; }
        public string?[]? UIDs { get; set; }
    }
}
