using System.Security.Cryptography;
using System.Text;

namespace Dravon.Server;

/// <summary>The one session of a profile: who holds it, which command must come next, and the last reply.</summary>
sealed class Session
{
    const int TokenLength = 32;

    /// <summary>Only the hash is kept: who reads the file learns nothing to log in with.</summary>
    public byte[] IDHash { get; private set; } = [];

    /// <summary>The nonce that the next command must carry.</summary>
    public int Nonce { get; set; }

    public byte[] LastRequest { get; private set; } = [];

    public byte[] LastReply { get; private set; } = [];

    public static Session Restore(byte[] idHash, int nonce, byte[] lastRequest, byte[] lastReply) =>
        new() { IDHash = idHash, Nonce = nonce, LastRequest = lastRequest, LastReply = lastReply };

    /// <summary>
    /// A session's id begins with that of its profile, so an ended session can still be told from a false one.
    /// </summary>
    public static string? ProfileOf(string sessionID) =>
        sessionID.Length > TokenLength ? sessionID[..^TokenLength] : null;

    public static string NewToken() => RandomNumberGenerator.GetHexString(TokenLength, lowercase: true);

    public static byte[] Hash(string token) => SHA256.HashData(Encoding.UTF8.GetBytes(token));

    /// <summary>Ends the running session.</summary>
    /// <returns>The id of the new one.</returns>
    public string Begin(string profileID)
    {
        var id = profileID + NewToken();
        IDHash = Hash(id);
        Nonce = RandomNumberGenerator.GetInt32(1, 1_000_000);
        return id;
    }

    public bool Is(string sessionID) => CryptographicOperations.FixedTimeEquals(IDHash, Hash(sessionID));

    public void Remember(byte[] requestKey, byte[] reply) => (LastRequest, LastReply) = (requestKey, reply);

    public byte[]? ReplyTo(byte[] requestKey) => requestKey.AsSpan().SequenceEqual(LastRequest) ? LastReply : null;
}
