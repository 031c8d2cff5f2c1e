using System.Security.Cryptography;

namespace Dravon.Server;

/// <summary>
/// The server's side of the cipher and the tag around every command and reply. For one thread at a time.
/// </summary>
sealed class Envelope : IDisposable
{
    public const int TagLength = 16;

    const int BlockLength = 16;

    readonly Aes aes = Aes.Create();
    readonly byte[] vector;

    /// <summary>
    /// They are kept because setting up a key takes a third of the time of a small message. Null on Windows, where not
    /// every system can use them again.
    /// </summary>
    readonly ICryptoTransform? encryptor, decryptor;

    readonly IncrementalHash tags;

    public Envelope(ServerAccess access)
    {
        aes.Key = access.DoItToIt(access.D3);
        vector = access.DoItToIt(access.D4);
        if (!OperatingSystem.IsWindows())
        {
            aes.IV = vector;
            aes.Padding = PaddingMode.ANSIX923;
            encryptor = aes.CreateEncryptor();
            aes.Padding = PaddingMode.None;
            decryptor = aes.CreateDecryptor();
        }

        tags = IncrementalHash.CreateHMAC(HashAlgorithmName.MD5, access.DoItToIt(access.D0));
    }

    /// <returns>The plain bytes; null if the message was not made with our keys.</returns>
    public byte[]? Open(ReadOnlySpan<byte> tag, ReadOnlySpan<byte> cipher)
    {
        Span<byte> expected = stackalloc byte[TagLength];
        tags.AppendData(cipher);
        tags.GetHashAndReset(expected);
        if (!CryptographicOperations.FixedTimeEquals(tag, expected) || cipher.IsEmpty
            || cipher.Length % BlockLength != 0)
            return null;

        var plain = decryptor?.TransformFinalBlock(cipher.ToArray(), 0, cipher.Length)
            ?? aes.DecryptCbc(cipher, vector, PaddingMode.None);
        return plain[^1] is >= 1 and <= BlockLength ? plain[..^plain[^1]] : null;
    }

    /// <summary>Packs and encrypts the lines of a reply.</summary>
    public byte[] Seal(byte[] lines) => Encrypt(LZ4Ash.Pack(lines));

    /// <returns>The cipher text, then its tag.</returns>
    public byte[] Encrypt(byte[] plain)
    {
        var whole = plain.Length - plain.Length % BlockLength;
        var message = new byte[whole + BlockLength + TagLength];
        if (encryptor == null)
        {
            aes.EncryptCbc(plain, vector, message, PaddingMode.ANSIX923);
        }
        else
        {
            if (whole > 0)
                encryptor.TransformBlock(plain, 0, whole, message, 0);
            encryptor.TransformFinalBlock(plain, whole, plain.Length - whole).CopyTo(message, whole);
        }

        tags.AppendData(message.AsSpan(..^TagLength));
        tags.GetHashAndReset(message.AsSpan(^TagLength));
        return message;
    }

    public void Dispose()
    {
        encryptor?.Dispose();
        decryptor?.Dispose();
        tags.Dispose();
        aes.Dispose();
    }
}
