namespace Dravon.Util;

public enum StorageFault
{
    /// <summary>A file cannot be read or written, for want of the right or for a reason that the system keeps.</summary>
    Denied,
    Full,

    /// <summary>Another program holds the file.</summary>
    InUse,

    /// <summary>A file can be read, but what it holds makes no sense.</summary>
    Damaged,

    /// <summary>The island that this device has played is not in the file that should hold it.</summary>
    Missing,
}

/// <summary>Trouble with the player's files, in the terms in which the player can do something about it.</summary>
public sealed class StorageException(StorageFault fault, string place, Exception cause)
    : IOException($"{place}: {cause.Message}", cause)
{
    // The numbers of Linux and macOS, then those of Windows.
    static readonly int[] NoSpaceCodes = [28, 122, 69, unchecked((int)0x80070070), unchecked((int)0x80070027)];

    /// <summary>Windows: another program has opened the file for itself alone, or a part of it.</summary>
    static readonly int[] InUseCodes = [unchecked((int)0x80070020), unchecked((int)0x80070021)];

    public StorageFault Fault => fault;

    /// <summary>The file or folder.</summary>
    public string Place => place;

    public static bool IsDiskFull(Exception? failure) => failure is IOException && NoSpaceCodes.Contains(failure.HResult);

    /// <returns>Null for a failure that has nothing to do with files.</returns>
    public static StorageException? From(Exception failure, string place) => failure switch
    {
        StorageException known => known,
        IOException or UnauthorizedAccessException =>
            new(FaultIn(failure), place, failure),
        _ => null,
    };

    static StorageFault FaultIn(Exception failure) =>
        IsDiskFull(failure) ? StorageFault.Full
        : InUseCodes.Contains(failure.HResult) ? StorageFault.InUse
        : StorageFault.Denied;
}
