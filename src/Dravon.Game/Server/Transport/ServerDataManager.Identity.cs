using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon;

public sealed partial class ServerDataManager
{
    /// <summary>The file that tells which profile this device plays. See <see cref="SafeKeeping"/> for its loss.</summary>
    string uIDPath = "";

    /// <summary>
    /// The environment's tag in the name of the identity file. Changing it later does not move the file.
    /// </summary>
    [Runtime]
    public string UIDFileExt { get; set; } = "";

    /// <summary>This device has played before, whether or not its identity can still be read.</summary>
    public bool HadIdentity => File.Exists(uIDPath) || File.Exists(DeviceVault.KeyFile);

    string BackupPath => uIDPath + ".bak";

    /// <summary>Both are empty if there is no file, or none that can be read.</summary>
    public void LoadUID(out MetaID profileID, out MetaID profileSecret)
    {
        var identity = ReadIdentity();
        profileID = new MetaID(identity?.ProfileID ?? "");
        profileSecret = new MetaID(identity?.Secret ?? "");
    }

    /// <summary>A file that is there but will not open may be sound, and must not be taken for a lost one.</summary>
    /// <exception cref="StorageException">The identity or its key is such a file.</exception>
    public void RequireReadableIdentity()
    {
        foreach (var file in ((string[])[uIDPath, DeviceVault.KeyFile]).Where(Path.Exists))
        {
            try
            {
                _ = File.ReadAllBytes(file);
            }
            catch (Exception e) when (StorageException.From(e, file) is { } trouble)
            {
                throw trouble;
            }
        }
    }

    /// <exception cref="IOException">The file could not be written; the old one is then still there.</exception>
    public void SaveUID(MetaID profileID, MetaID profileSecret)
    {
        // The old file may be the only way to its profile, also if it could not be read when the login asked for it.
        if (ReadIdentity()?.ProfileID != profileID.ID)
            SetIdentityAside();

        var identity = Json.WriteUtf8(new Identity(profileID.ID, profileSecret.ID));
        SafeFile.Write(uIDPath, DeviceVault.Lock(identity), secret: true);
    }

    public void SetIdentityAside() => DeviceVault.SetAside(uIDPath);

    public bool DeleteUIDFile() => File.Exists(uIDPath) && TryFileWork(() => File.Delete(uIDPath));

    public void BackupUIDFile() => CopyIdentity(uIDPath, BackupPath);

    public bool HasBackupUIDFile() => File.Exists(BackupPath);

    public bool RestoreUIDFile() => CopyIdentity(BackupPath, uIDPath);

    static bool CopyIdentity(string from, string to) =>
        ReadIfPossible(from) is { } content && TryFileWork(() => SafeFile.Write(to, content, secret: true));

    static bool TryFileWork(Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"The identity file: {e.Message}");
            return false;
        }
    }

    Identity? ReadIdentity()
    {
        if (ReadIfPossible(uIDPath) is not { } file)
            return null;

        try
        {
            // What is not locked may be the plain object, as somebody writes it to get a profile back.
            var identity = Json.Read<Identity>(DeviceVault.Unlock(file) ?? file);
            return identity is { Secret: not null } && new MetaID(identity.ProfileID).IsProfile ? identity : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    sealed record Identity(
        [property: JsonPropertyName("u")] string? ProfileID, [property: JsonPropertyName("s")] string? Secret);
}
