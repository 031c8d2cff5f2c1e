using System.Security.Cryptography;

namespace Dravon;

/// <summary>Keeps secrets unreadable at rest, under a key of this device that only its user may read.</summary>
static class DeviceVault
{
    const int KeyLength = 32, NonceLength = 12, TagLength = 16, HeadLength = NonceLength + TagLength;

    public static string KeyFile => Path.Combine(Files.Data, "device.key");

    /// <returns>Nonce, tag, cipher text.</returns>
    public static byte[] Lock(byte[] plain)
    {
        var locked = new byte[HeadLength + plain.Length];
        var nonce = locked.AsSpan(..NonceLength);
        RandomNumberGenerator.Fill(nonce);
        using var aes = new AesGcm(ReadKey() ?? CreateKey(), TagLength);
        aes.Encrypt(nonce, plain, locked.AsSpan(HeadLength..), locked.AsSpan(NonceLength..HeadLength));
        return locked;
    }

    /// <returns>Null for anything that was not locked with this device's key.</returns>
    public static byte[]? Unlock(ReadOnlySpan<byte> locked)
    {
        try
        {
            if (locked.Length < HeadLength || ReadKey() is not { } key)
                return null;

            var plain = new byte[locked.Length - HeadLength];
            using var aes = new AesGcm(key, TagLength);
            aes.Decrypt(locked[..NonceLength], locked[HeadLength..], locked[NonceLength..HeadLength], plain);
            return plain;
        }
        catch (Exception e) when (e is CryptographicException or IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>Keeps a file under another name, out of the way of a new one, if it exists.</summary>
    public static void SetAside(string path)
    {
        if (File.Exists(path))
            Log.Warn($"{path} is replaced. The old one is kept as {Path.GetFileName(SafeFile.SetAside(path))}.");
    }

    static byte[]? ReadKey() =>
        File.Exists(KeyFile) && File.ReadAllBytes(KeyFile) is { Length: KeyLength } key ? key : null;

    static byte[] CreateKey()
    {
        SetAside(KeyFile);
        var key = RandomNumberGenerator.GetBytes(KeyLength);
        SafeFile.Write(KeyFile, key, secret: true);
        return key;
    }
}
