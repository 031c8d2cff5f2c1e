using System.Security.Cryptography;

namespace Dravon.Cards;

/// <summary>
/// What a client must know to talk to one server: where it listens, and the key material that both share. It is made
/// once for each installation, and must never be logged.
/// </summary>
public sealed class ServerAccess
{
    const int MarkerLength = 10, BankLength = 407;
    const string Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

    /// <summary>Ends in "/".</summary>
    public string Url = "";

    /// <summary>Opens the answer to a probe, so that the client knows who answered.</summary>
    public string Marker = "";

    public string BankMessage = "";

    /// <summary>The starting arrays: tag key, key and vector of the cache, key and vector of the envelope.</summary>
    public byte[] D0 = [], D1 = [], D2 = [], D3 = [], D4 = [];

    public static ServerAccess CreateRandom() => new()
    {
        Marker = RandomNumberGenerator.GetString(Letters, MarkerLength),
        BankMessage = RandomNumberGenerator.GetString(Letters, BankLength),
        D0 = RandomNumberGenerator.GetBytes(16),
        D1 = RandomNumberGenerator.GetBytes(32),
        D2 = RandomNumberGenerator.GetBytes(16),
        D3 = RandomNumberGenerator.GetBytes(32),
        D4 = RandomNumberGenerator.GetBytes(16),
    };

    public bool IsComplete() => this is
    {
        Url: not null, Marker.Length: MarkerLength, BankMessage.Length: BankLength,
        D0.Length: 16, D1.Length: 32, D2.Length: 16, D3.Length: 32, D4.Length: 16,
    };

    /// <summary>Makes the key that is used out of one of the starting arrays.</summary>
    public byte[] DoItToIt(byte[] start)
    {
        var key = new byte[start.Length];
        for (var i = 0; i < key.Length; i++)
            key[i] = (byte)(start[i] ^ BankMessage[(start[0] + i * 11) % BankMessage.Length]);
        return key;
    }
}
