using System.Security.Cryptography;
using System.Text.Json;

namespace Dravon.Server;

/// <summary>All profiles of one server, in one SQLite file. Those in use are also held in memory.</summary>
sealed class ProfileStore : IDisposable
{
    const int MostInMemory = 64;

    /// <summary>Then the journal, a few MB by now, is worked into the file.</summary>
    const int SavesInJournal = 128;

    // SQLite's numbers.
    const int OtherTables = 1, Busy = 5, Corrupt = 11, Full = 13, NotADatabase = 26;

    // Exclusive, because a second server would not see what this one holds in memory. "full" outlasts a power cut.
    const string Setup = """
        pragma locking_mode = exclusive;
        pragma journal_mode = wal;
        pragma wal_autocheckpoint = 0;
        pragma synchronous = full;
        pragma cache_size = -100000;
        begin immediate;
        create table if not exists profiles (
            id text primary key, public_id text not null, secret blob not null, account text,
            session blob not null, nonce integer not null, request blob not null, reply blob not null);
        create table if not exists cards (
            position integer primary key, profile text not null, id text not null, json text not null,
            unique (profile, id));
        create table if not exists states (
            profile text not null, name text not null, json text not null, primary key (profile, name));
        commit;
        """;

    // The journal keeps its length: one that grew again would take twice as long to sync.
    const string Journal = "-wal", RestartJournal = "pragma wal_checkpoint(restart)";

    const string SaveProfile = """
        insert into profiles values ($1, $2, $3, $4, $5, $6, $7, $8)
        on conflict (id) do update set secret = $3, account = $4, session = $5, nonce = $6, request = $7, reply = $8
        """;

    const string SaveCard =
        "insert into cards (profile, id, json) values ($1, $2, $3) on conflict (profile, id) do update set json = $3";

    const string SaveState =
        "insert into states values ($1, $2, $3) on conflict (profile, name) do update set json = $3";

    readonly string file;
    readonly Dictionary<string, PlayerProfile> inMemory = [];
    Database database;
    PlayerProfile? alsoChanged;
    int savesInJournal;

    /// <summary>The file as our last writing left it.</summary>
    (long Length, DateTime Time) stamp;

    /// <summary>Why the player has been told to put a copy in the place of the file.</summary>
    StorageException? awaitsCopy;

    /// <exception cref="StorageException">The file cannot be opened.</exception>
    public ProfileStore(string file, GameData data)
    {
        (this.file, Data) = (file, data);
        database = Open();
    }

    public GameData Data { get; }

    public StaffRule Staff { get; init; }

    string Folder => Path.GetDirectoryName(file)!;

    (long Length, DateTime Time) Stamp =>
        new FileInfo(file) is { Exists: true } now ? (now.Length, now.LastWriteTimeUtc) : default;

    Database Database => awaitsCopy == null ? database : throw awaitsCopy;

    /// <summary>The id of the profile that was logged in last, or else of the newest.</summary>
    public string? LastPlayed =>
        FindID("select id from profiles order by id = $1 desc, rowid desc limit 1", ReadOwn<LastLogin>().Profile);

    /// <summary>For the daily copy. Null while nobody plays, because then nobody knows whether the file is sound.</summary>
    public byte[]? Contents => inMemory.Count > 0 && database.IsOpen ? database.Contents() : null;

    /// <summary>Keeps the file and its journal under a name that no server opens.</summary>
    public static void SetAside(string file)
    {
        try
        {
            var aside = SafeFile.FreeNameBeside(file);

            // The journal first: beside a new file it would be taken for that one's, and thrown away.
            foreach (var suffix in ((string[])[Journal, ""]).Where(suffix => File.Exists(file + suffix)))
                File.Move(file + suffix, aside + suffix);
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
        DatabaseException { Code: OtherTables or Corrupt or NotADatabase } => Damaged(failure),
        DatabaseException { Code: Busy } => new(StorageFault.InUse, file, failure),
        DatabaseException { Code: Full } => new(StorageFault.Full, Folder, failure),
        DatabaseException => new(HasRoom() ? StorageFault.Denied : StorageFault.Full, Folder, failure),
        _ => StorageException.From(failure, Folder),
    };

    public StorageException Damaged(Exception cause) => new(StorageFault.Damaged, file, cause);

    /// <summary>
    /// The player will be told to put a copy of the file back, so it is closed: nothing may be written over that copy.
    /// </summary>
    public void AwaitCopy(StorageException reason)
    {
        awaitsCopy = reason;
        database.Dispose();
    }

    /// <summary>Opens the file again if a copy was awaited. The player has answered, and comes back with a login.</summary>
    public void Resume()
    {
        if (awaitsCopy == null)
            return;

        database = Open();
        awaitsCopy = null;
    }

    /// <summary>For a device that has played this profile. It learnt of it only after that had been stored.</summary>
    /// <exception cref="StorageException">It is not there, so this is not the file that the device has played with.</exception>
    public PlayerProfile FindPlayed(string id) =>
        Find(id) ?? throw new StorageException(StorageFault.Missing, file, new KeyNotFoundException($"No profile {id}"));

    public PlayerProfile? Find(string id)
    {
        try
        {
            return inMemory.GetValueOrDefault(id) ?? Load(id);
        }
        catch (Exception e) when (e is not (DatabaseException or StorageException))
        {
            throw Damaged(e); // a row that is not what we wrote can fail in any way
        }
    }

    public PlayerProfile? FindByAccount(string account) => OwnerOf(account) is { } id ? Find(id) : null;

    /// <summary>The id of the account's profile, which need not be sound.</summary>
    public string? OwnerOf(string account) => FindID("select id from profiles where account = $1", account);

    /// <summary>The profile whose stored state of that kind holds the text.</summary>
    public PlayerProfile? FindByState<T>(string text) =>
        FindID("select profile from states where name = $1 and instr(json, $2) > 0", typeof(T).Name, text) is { } id
            ? Find(id)
            : null;

    /// <summary>The reply to a command that was the last of its profile, whichever that is.</summary>
    public byte[]? FindReply(byte[] requestKey) =>
        database.Read("select reply from profiles where request = $1", row => row.Bytes(0), requestKey).FirstOrDefault();

    /// <summary>A new player. Nothing is stored before <see cref="Save"/>.</summary>
    public PlayerProfile Create(string id, DateTime now)
    {
        var profile = new PlayerProfile(id, this) { PublicID = NewID('a'), Now = now };
        Data.Starter.Equip(profile);
        return Keep(profile);
    }

    public static string NewID(char kind) => kind + RandomNumberGenerator.GetHexString(MetaID.ProfileDigits, lowercase: true);

    /// <summary>Stores the changes and the session together, and returns when they are safe on the disk.</summary>
    public void Save(PlayerProfile profile, ProfileChanges changes)
    {
        HoldPlace();
        database.Execute("begin immediate");
        Write(profile, changes);
        if (alsoChanged != null)
            Write(alsoChanged, alsoChanged.FindChanges());
        database.Execute("commit");
        alsoChanged = null;
        if (++savesInJournal >= SavesInJournal)
            WorkJournalIn(database);
    }

    /// <summary>For a command that changes a second profile: both are stored, or neither.</summary>
    public void SaveWithNext(PlayerProfile other) => alsoChanged = other;

    /// <summary>Goes back to what is on the disk, after a command that must not count or a save that failed.</summary>
    public void ForgetUnsaved()
    {
        inMemory.Clear();
        alsoChanged = null;
        if (database.InTransaction)
            database.Execute("rollback");
    }

    /// <summary>What the server keeps that belongs to no player.</summary>
    public T ReadOwn<T>() where T : class, new()
    {
        const string Own = "select json from states where profile = '' and name = $1";
        try
        {
            if (Database.Read(Own, row => row.Text(0), typeof(T).Name) is [var json])
                return WireJson.Read<T>(json);
        }
        catch (Exception e) when (e is JsonException or DatabaseException)
        {
            Log.Warn($"Server: {file}: {e.Message}"); // the first login will tell the player
        }

        return new T();
    }

    public void NoteLogin(string id)
    {
        if (ReadOwn<LastLogin>().Profile != id)
            SaveOwn(new LastLogin { Profile = id });
    }

    public void SaveOwn<T>(T record) where T : class =>
        database.Execute(SaveState, "", typeof(T).Name, WireJson.Write(record));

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
                File.Move(file + Journal, aside);
                Log.Warn($"Server: {file} is not the one that was played last. That one's journal is kept as {aside}.");
            }

            opened = new Database(file, patience: TimeSpan.FromSeconds(1));

            // Before anything is in it. The journal beside it takes over its rights.
            if (!OperatingSystem.IsWindows())
                File.SetUnixFileMode(
                    file, File.GetUnixFileMode(file) & (UnixFileMode.UserRead | UnixFileMode.UserWrite));

            opened.RunScript(Setup);
            WorkJournalIn(opened);
            _ = opened.Contents(); // from now on SQLite has all pages in memory, whoever writes over the file
            return opened;
        }
        catch (Exception e) when (TroubleIn(e) is { } trouble)
        {
            opened?.Dispose();
            throw trouble;
        }
    }

    /// <summary>
    /// Others can delete the file of a running game, or put an older copy in its place. Play would go on in a file
    /// without a name, and be lost when that is closed. Or they write over it, and closing would mix the two.
    /// </summary>
    void HoldPlace()
    {
        if (!database.IsOpen || !(database.HasLostItsPlace || IsOverwritten()))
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
    bool IsOverwritten()
    {
        if (OperatingSystem.IsWindows() || (Stamp == stamp && SafeFile.IsThere(file + Journal)))
            return false;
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

        stamp = Stamp;
    }

    /// <summary>SQLite calls a full disk by its name only when a write fails, not when a file cannot be made.</summary>
    bool HasRoom() => SafeFile.RoomIn(Folder) > 0;

    void Write(PlayerProfile profile, ProfileChanges changes)
    {
        var (id, session) = (profile.ID, profile.Session);
        database.Execute(
            SaveProfile,
            id, profile.PublicID.ID, profile.SecretHash, profile.Account,
            session.IDHash, session.Nonce, session.LastRequest, session.LastReply);
        foreach (var card in changes.RemovedCards)
            database.Execute("delete from cards where profile = $1 and id = $2", id, card.ID);
        foreach (var (card, json) in changes.Cards)
            database.Execute(SaveCard, id, card.IID.ID, json);
        foreach (var (name, _, json) in changes.States)
            database.Execute(SaveState, id, name, json);
    }

    PlayerProfile? Load(string id)
    {
        const string Columns = "public_id, secret, account, session, nonce, request, reply";
        var found = Database.Read(
            $"select {Columns} from profiles where id = $1",
            row => new PlayerProfile(id, this)
            {
                PublicID = row.Text(0),
                SecretHash = row.Bytes(1),
                Account = row.TextOrNull(2),
                Session = Session.Restore(row.Bytes(3), row.Number(4), row.Bytes(5), row.Bytes(6)),
            },
            id);
        if (found is not [var profile])
            return null;

        const string Cards = "select json from cards where profile = $1 order by position";
        foreach (var card in database.Read(Cards, row => row.Text(0), id))
            profile.RestoreCard(WireJson.Read<MetaCard>(card));

        const string States = "select name, json from states where profile = $1";
        foreach (var (name, json) in database.Read(States, row => (row.Text(0), row.Text(1)), id))
            profile.RestoreState(name, json);

        return Keep(profile);
    }

    PlayerProfile Keep(PlayerProfile profile)
    {
        if (inMemory.Count >= MostInMemory)
            inMemory.Clear();
        return inMemory[profile.ID] = profile;
    }

    string? FindID(string sql, params ReadOnlySpan<object?> values) =>
        Database.Read(sql, row => row.Text(0), values).FirstOrDefault();

    /// <summary>Stored as JSON, so its member keeps its name.</summary>
    sealed class LastLogin
    {
        public string Profile = "";
    }
}
