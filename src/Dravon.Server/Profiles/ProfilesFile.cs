using System.Security.Cryptography;

namespace Dravon.Server;

/// <summary>
/// The SQLite file with the profiles. Others may delete, move or replace it at any time, or write over it: what has
/// been stored stays, and so does what they have put there.
/// </summary>
sealed class ProfilesFile : IDisposable
{
    /// <summary>Then the journal, a few MB by now, is worked into the file.</summary>
    const int SavesInJournal = 512;

    // SQLite's numbers.
    const int OtherTables = 1, Busy = 5, Corrupt = 11, Full = 13, NotADatabase = 26;

    // Exclusive, because a second server would not see what this one holds in memory. "full" outlasts a power cut.
    const string Setup = """
        pragma locking_mode = exclusive;
        pragma journal_mode = wal;
        pragma wal_autocheckpoint = 0;
        pragma synchronous = full;
        pragma cache_size = -100000;
        """;

    // The journal keeps its length: one that grew again would take twice as long to sync.
    const string Journal = "-wal", RestartJournal = "pragma wal_checkpoint(restart)";

    readonly string file, tables;
    Database database;
    int savesInJournal;

    /// <summary>The file as our last writing left it.</summary>
    Stamp stamp;

    /// <summary>Why it is closed until the player has answered.</summary>
    StorageException? whyClosed;

    /// <param name="file">Is made if need be.</param>
    /// <param name="tables">SQL that makes those that are missing.</param>
    /// <exception cref="StorageException">It cannot be opened.</exception>
    public ProfilesFile(string file, string tables)
    {
        (this.file, this.tables) = (file, tables);
        database = Open();
    }

    /// <summary>For reading: <see cref="Save"/> writes.</summary>
    /// <exception cref="StorageException">It is closed.</exception>
    public Database Database => whyClosed == null ? database : throw whyClosed;

    string Folder => Path.GetDirectoryName(file)!;

    Stamp CurrentStamp => new FileInfo(file) is { Exists: true } now
        ? new(now.Length, now.LastWriteTimeUtc, Directory.GetLastWriteTimeUtc(Folder))
        : default;

    /// <summary>Keeps a file and its journal under a name that no server opens.</summary>
    public static void SetAside(string file)
    {
        try
        {
            var aside = SafeFile.FreeNameBeside(file);

            // The journal first: beside a new file it would be taken for that one's, and thrown away.
            foreach (var suffix in ((string[])[Journal, ""]).Where(suffix => File.Exists(file + suffix)))
                SafeFile.Insist(() => File.Move(file + suffix, aside + suffix));
            Log.Warn($"Server: {file} is kept as {Path.GetFileName(aside)}.");
        }
        catch (Exception e) when (StorageException.From(e, file) is { } trouble)
        {
            throw trouble;
        }
    }

    /// <returns>Null for a failure for which the file and its disk are not to blame.</returns>
    public StorageException? TroubleIn(Exception failure) => failure switch
    {
        DatabaseException { Code: OtherTables or Corrupt or NotADatabase } => Trouble(StorageFault.Damaged, failure),
        DatabaseException { Code: Busy } => Trouble(StorageFault.InUse, failure),
        DatabaseException { Code: Full } => new(StorageFault.Full, Folder, failure),
        DatabaseException => new(HasRoom() ? StorageFault.Denied : StorageFault.Full, Folder, failure),
        _ => StorageException.From(failure, Folder),
    };

    public StorageException Trouble(StorageFault fault, Exception cause) => new(fault, file, cause);

    /// <summary>
    /// The player will be told to put a copy of the file back, so it is closed: nothing may be written over that copy.
    /// </summary>
    public void AwaitCopy(StorageException reason)
    {
        whyClosed = reason;
        database.Dispose();
    }

    /// <summary>Opens the file again if it is closed. The player has answered, and comes back with a login.</summary>
    public void Resume()
    {
        if (whyClosed == null)
            return;

        database = Open();
        whyClosed = null;
    }

    /// <summary>Stores all that is written, or nothing. Returns when it is safe on the disk.</summary>
    public void Save(Action<Database> write)
    {
        HoldPlace();
        Database.Execute("begin immediate");
        try
        {
            write(database);
            database.Execute("commit");
        }
        catch when (database.InTransaction)
        {
            database.Execute("rollback");
            throw;
        }

        if (++savesInJournal >= SavesInJournal)
            WorkJournalIn(database);
    }

    public void Dispose()
    {
        try
        {
            HoldPlace();
        }
        catch (Exception e) when (TroubleIn(e) is { } trouble)
        {
            Log.Error(trouble.Message);
        }

        database.Dispose();
    }

    Database Open()
    {
        Database? opened = null;
        try
        {
            Directory.CreateDirectory(Folder);
            if (!JournalMark.Follows(file + Journal, file))
            {
                var aside = SafeFile.FreeNameBeside(file, "journal");
                SafeFile.Insist(() => File.Move(file + Journal, aside));
                Log.Warn($"Server: {file} is not the one that was played last. That one's journal is kept as {aside}.");
            }

            // While a virus scanner reads the file, SQLite would open it for reading alone, and then fail.
            if (OperatingSystem.IsWindows() && File.Exists(file))
            {
                SafeFile.Insist(
                    () => File.OpenHandle(file, access: FileAccess.Write, share: FileShare.ReadWrite).Dispose());
            }

            opened = new Database(file, patience: TimeSpan.FromSeconds(1));

            // Before anything is in it. The journal beside it takes over its rights.
            if (!OperatingSystem.IsWindows())
                File.SetUnixFileMode(
                    file, File.GetUnixFileMode(file) & (UnixFileMode.UserRead | UnixFileMode.UserWrite));

            opened.RunScript($"{Setup} begin immediate; {tables} commit");
            WorkJournalIn(opened);
            _ = opened.Contents(); // from now on SQLite has all pages in memory, whoever writes over the file
            return opened;
        }
        catch (Exception e) when (TroubleIn(e) is { } trouble)
        {
            opened?.Dispose();
            throw whyClosed = trouble;
        }
    }

    /// <summary>
    /// Play would go on in a file that has lost its name, and be lost when that is closed. In one that was written
    /// over, closing would mix the two.
    /// </summary>
    void HoldPlace()
    {
        var now = CurrentStamp;
        if (!database.IsOpen || now == stamp || !(database.HasLostItsPlace || IsOverwritten(now)))
            return;

        if (File.Exists(file))
        {
            var aside = SafeFile.FreeNameBeside(file, "found");
            File.Copy(file, aside); // SQLite may still have it open, and would write to it wherever it is moved
            Log.Warn($"Server: {file} has been replaced while it was in use. What was put there is kept as {aside}.");
        }

        Log.Warn($"Server: {file} is written again.");
        SafeFile.Write(file, database.Contents(), secret: true);
        database.Dispose();
        database = Open();
    }

    /// <remarks>On Windows nobody can do it, and the times of an open file are late.</remarks>
    bool IsOverwritten(Stamp now)
    {
        if (OperatingSystem.IsWindows()
            || (now with { FolderTime = stamp.FolderTime } == stamp && SafeFile.IsThere(file + Journal)))
        {
            stamp = now;
            return false;
        }

        if (!JournalMark.Follows(file + Journal, file))
            return true;

        // It was only touched, but our look at it has ended SQLite's lock, as any closing of a locked file does. Or
        // only the journal was deleted, and SQLite still holds what was in it.
        database.Dispose();
        database = Open();
        return false;
    }

    /// <summary>Works the journal into the file, and begins it anew as <see cref="JournalMark"/> wants it.</summary>
    void WorkJournalIn(Database database)
    {
        savesInJournal = 0;
        try
        {
            // A full disk can have stopped the last attempt midway. Then this one leads to the same state.
            var next = JournalMark.StateAfter(file + Journal) ?? RandomNumberGenerator.GetInt32(1, int.MaxValue);
            database.RunScript($"pragma user_version = {next}");
            database.Execute(RestartJournal);
            database.RunScript($"pragma user_version = {next}");
        }
        catch (Exception e) when (e is DatabaseException or IOException or UnauthorizedAccessException)
        {
            Log.Warn($"Server: the journal of {file} grows on: {e.Message}"); // all is stored, there or here
        }

        // In this order, or a file that takes the place just now would pass for ours.
        stamp = CurrentStamp;
        if (database.HasLostItsPlace)
            stamp = Stamp.OfNone;
    }

    /// <summary>SQLite calls a full disk by its name only when a write fails, not when a file cannot be made.</summary>
    bool HasRoom() => SafeFile.RoomIn(Folder) > 0;

    /// <summary>Tells, for the price of two looks, that nobody has touched the file or its journal.</summary>
    /// <param name="FolderTime">When a file last came to the folder, went or changed its name.</param>
    readonly record struct Stamp(long Length, DateTime Time, DateTime FolderTime)
    {
        /// <summary>No file has it, nor has a missing one.</summary>
        public static readonly Stamp OfNone = new(-1, default, default);
    }
}
