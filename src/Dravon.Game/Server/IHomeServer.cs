namespace Dravon;

/// <summary>What the game may ask of the server in its own process, beside the protocol. The program provides it.</summary>
public interface IHomeServer
{
    /// <summary>Why it could not start, or could not carry out the last command; null if the disk is not to blame.</summary>
    StorageException? Trouble { get; }

    /// <summary>False while a server in another process has the data folder, or none runs at all.</summary>
    bool IsRunning { get; }

    /// <summary>Starts it if it does not run, and again if it is in trouble. Returns when that is done or has failed.</summary>
    void Revive();

    /// <summary>Keeps the profiles under another name, and starts without them.</summary>
    void StartAnew();

    /// <summary>The day of the newest whole copy in which this profile, or for an empty id any, is sound.</summary>
    DateTime? FindCopy(string profileID);

    /// <summary>Keeps the profiles under another name, and starts with the copy of that day in their place.</summary>
    void GoBackTo(DateTime day);

    /// <summary>The profile that a device with this identity, or with an empty one, is locked out of.</summary>
    /// <returns>Null if the identity will do, or there is no profile to be had.</returns>
    /// <exception cref="StorageException">The profiles cannot be read, or the identity's is not among them.</exception>
    string? FindLockedProfile(string profileID, string secret);

    /// <returns>The profile's new secret.</returns>
    /// <exception cref="StorageException">Nothing has changed.</exception>
    string Reclaim(string profileID);
}
