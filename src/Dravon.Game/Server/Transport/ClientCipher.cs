using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Dravon;

/// <summary>
/// The client's keys and what it does with them: seal commands, open replies, lock the cached data files.
/// </summary>
sealed class ClientCipher
{
    public const int HashLength = 16;

    /// <summary>A shorter cipher text travels in the address, a longer one in a form.</summary>
    const int ShortestPost = 256;

    readonly byte[] d0, d1, d2, d3, d4;

    public ClientCipher(ServerAccess access)
    {
        d0 = CreateD0(access);
        (d1, d2) = CreateD1D2(access);
        (d3, d4) = CreateD3D4(access);
    }

    /// <summary>Base64 with the two signs that would break an address replaced.</summary>
    public static string Base64Convert(byte[] data) => Convert.ToBase64String(data).Replace('+', '-').Replace('/', '_');

    /// <returns>The address below the server's, and the data to post there; none if a GET will do.</returns>
    public (string Path, byte[]? Data) Seal(string command, string body)
    {
        var cipher = EncryptAes(Encoding.UTF8.GetBytes(body), d3, d4);
        var tag = CalculateD0(cipher);
        return cipher.Length < ShortestPost
            ? ($"{command}/?Q={Escape(cipher)}&H={Escape(tag)}", null)
            : ($"{command}/", [.. tag, .. cipher]);
    }

    /// <returns>The array of the reply's lines; null, with the reason, if the reply is not sound.</returns>
    public JsonElement? Open(ReadOnlySpan<byte> reply, out string problem)
    {
        problem = reply.IsEmpty ? "No data in response" : "Bad response";
        if (reply.Length <= HashLength || !TestD0(reply[..^HashLength], reply[^HashLength..]))
            return null;
        if (DecryptAes(reply[..^HashLength], d3, d4) is not { } packed || LZ4Ash.Unpack(packed) is not { } text)
            return null;

        if (!Ascii.IsValid(text))
            text = Encoding.ASCII.GetBytes(Encoding.ASCII.GetString(text));

        try
        {
            return JsonElement.Parse(text) is { ValueKind: JsonValueKind.Array } lines ? lines : null;
        }
        catch (JsonException e)
        {
            problem = e.Message;
            return null;
        }
    }

    public byte[] LockCache(byte[] packed) => EncryptAes(packed, d1, d2);

    public byte[]? UnlockCache(byte[] file) => DecryptAes(file, d1, d2);

    static byte[] CreateD0(ServerAccess access) => access.DoItToIt(access.D0);

    static (byte[], byte[]) CreateD1D2(ServerAccess access) => (access.DoItToIt(access.D1), access.DoItToIt(access.D2));

    static (byte[], byte[]) CreateD3D4(ServerAccess access) => (access.DoItToIt(access.D3), access.DoItToIt(access.D4));

    static string Escape(byte[] data) => Base64Convert(data).Replace("=", "%3d");

    static byte[] EncryptAes(ReadOnlySpan<byte> plain, byte[] key, byte[] vector)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return aes.EncryptCbc(plain, vector, PaddingMode.ANSIX923);
    }

    static byte[]? DecryptAes(ReadOnlySpan<byte> cipher, byte[] key, byte[] vector)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        try
        {
            return cipher.IsEmpty ? null : aes.DecryptCbc(cipher, vector, PaddingMode.ANSIX923);
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    byte[] CalculateD0(ReadOnlySpan<byte> cipher) => HMACMD5.HashData(d0, cipher);

    bool TestD0(ReadOnlySpan<byte> cipher, ReadOnlySpan<byte> tag) =>
        CryptographicOperations.FixedTimeEquals(CalculateD0(cipher), tag);
}
