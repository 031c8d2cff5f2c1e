using System.Security.Cryptography;
using Microsoft.Data.Sqlite;

namespace Dravon.Server;

/// <summary>All profiles of one server, in one SQLite file. Those in use are also held in memory.</summary>
sealed class ProfileStore : IDisposable
{
    const int MostInMemory = 64;
    const int IDDigits = 15;

    // SQLite's numbers.
    const int Busy = 5, Corrupt = 11, Full = 13, NotADatabase = 26;

    // Exclusive, because a second server would not see what this one holds in memory. "full" outlasts a power cut.
    const string Setup = """
        pragma locking_mode = exclusive;
        pragma journal_mode = wal;
        pragma synchronous = full;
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

    const string SaveProfile = """
        insert into profiles values ($1, $2, $3, $4, $5, $6, $7, $8)
        on conflict (id) do update set secret = $3, account = $4, session = $5, nonce = $6, request = $7, reply = $8
        """;

    const string SaveCard =
        "insert into cards (profile, id, json) values ($1, $2, $3) on conflict (profile, id) do update set json = $3";

    const string SaveState =
        "insert into states values ($1, $2, $3) on conflict (profile, name) do update set json = $3";

    readonly string file;
    readonly SqliteConnection connection;
    readonly Dictionary<string, SqliteCommand> prepared = [];
    readonly Dictionary<string, PlayerProfile> inMemory = [];
    PlayerProfile? alsoChanged;

    /// <exception cref="ProfilesInUseException">Another server has the file open.</exception>
    /// <exception cref="StorageException">It cannot be opened.</exception>
    public ProfileStore(string file, GameData data)
    {
        (this.file, Data) = (file, data);
        var source = new SqliteConnectionStringBuilder { DataSource = file, Pooling = false, DefaultTimeout = 1 };
        connection = new SqliteConnection(source.ConnectionString);
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            connection.Open();

            // Before anything is in it. The journal beside it takes over its rights.
            if (!OperatingSystem.IsWindows())
                File.SetUnixFileMode(
                    file, File.GetUnixFileMode(file) & (UnixFileMode.UserRead | UnixFileMode.UserWrite));

            // One by one: in a batch, the library drops the errors of all that follows a statement with a result.
            foreach (var statement in Setup.Split(';', StringSplitOptions.RemoveEmptyEntries))
            {
                using var setup = new SqliteCommand(statement, connection);
                setup.ExecuteNonQuery();
            }
        }
        catch (Exception e) when (TroubleIn(e) is { } trouble)
        {
            connection.Dispose();
            throw e is SqliteException { SqliteErrorCode: Busy } ? new ProfilesInUseException(file, e) : trouble;
        }
    }

    public GameData Data { get; }

    public StaffRule Staff { get; init; }

    string Folder => Path.GetDirectoryName(file)!;

    /// <summary>The id of the profile that was made last.</summary>
    public string? Newest => Prepare("select id from profiles order by rowid desc limit 1").ExecuteScalar() as string;

    public static bool IsProfileID(string id) =>
        id is ['p', .. { Length: IDDigits } digits] && digits.All(char.IsAsciiHexDigitLower);

    /// <summary>Keeps the file and its journal under a name that no server opens.</summary>
    public static void SetAside(string file)
    {
        var aside = SafeFile.FreeNameBeside(file);

        // The journal first: beside a new file it would be taken for that one's, and thrown away.
        foreach (var suffix in ((string[])["-wal", ""]).Where(suffix => File.Exists(file + suffix)))
            File.Move(file + suffix, aside + suffix);
        Log.Warn($"Server: {file} is kept as {Path.GetFileName(aside)}.");
    }

    /// <returns>Null for a failure for which the file and its disk are not to blame.</returns>
    public StorageException? TroubleIn(Exception failure) => failure switch
    {
        SqliteException { SqliteErrorCode: Corrupt or NotADatabase } => Damaged(failure),
        SqliteException { SqliteErrorCode: Full } => new(StorageFault.Full, Folder, failure),
        SqliteException => new(HasRoom() ? StorageFault.Denied : StorageFault.Full, Folder, failure),
        _ => StorageException.From(failure, Folder),
    };

    public StorageException Damaged(Exception cause) => new(StorageFault.Damaged, file, cause);

    /// <summary>
    /// The player will be told to put a copy of the file back. A journal left beside it would be laid over that copy.
    /// </summary>
    public void EmptyJournal()
    {
        try
        {
            Prepare("pragma wal_checkpoint(truncate)").ExecuteScalar();
        }
        catch (SqliteException e)
        {
            Log.Warn($"Server: the journal of {file} stays: {e.Message}");
        }
    }

    public PlayerProfile? Find(string id)
    {
        try
        {
            return inMemory.GetValueOrDefault(id) ?? Load(id);
        }
        catch (Exception e) when (e is not SqliteException)
        {
            throw Damaged(e); // a row that is not what we wrote can fail in any way
        }
    }

    public PlayerProfile? FindByAccount(string account) =>
        Prepare("select id from profiles where account = $1", account).ExecuteScalar() is string id ? Find(id) : null;

    /// <summary>The profile whose stored state of that kind holds the text.</summary>
    public PlayerProfile? FindByState<T>(string text) =>
        Prepare("select profile from states where name = $1 and instr(json, $2) > 0", typeof(T).Name, text)
            .ExecuteScalar() is string id ? Find(id) : null;

    /// <summary>The reply to a command that was the last of its profile, whichever that is.</summary>
    public byte[]? FindReply(byte[] requestKey) =>
        Prepare("select reply from profiles where request = $1", requestKey).ExecuteScalar() as byte[];

    /// <summary>A new player. Nothing is stored before <see cref="Save"/>.</summary>
    public PlayerProfile Create(string id, DateTime now)
    {
        var profile = new PlayerProfile(id, this) { PublicID = NewID('a'), Now = now };
        Data.Starter.Equip(profile);
        return Keep(profile);
    }

    public static string NewID(char kind) => kind + RandomNumberGenerator.GetHexString(IDDigits, lowercase: true);

    /// <summary>Stores the changes and the session together, and returns when they are safe on the disk.</summary>
    public void Save(PlayerProfile profile, ProfileChanges changes)
    {
        Execute("begin immediate");
        Write(profile, changes);
        if (alsoChanged != null)
            Write(alsoChanged, alsoChanged.FindChanges());
        Execute("commit");
        alsoChanged = null;
    }

    /// <summary>For a command that changes a second profile: both are stored, or neither.</summary>
    public void SaveWithNext(PlayerProfile other) => alsoChanged = other;

    /// <summary>Goes back to what is on the disk, after a command that must not count or a save that failed.</summary>
    public void ForgetUnsaved()
    {
        inMemory.Clear();
        alsoChanged = null;
        if (connection.Handle is { } database && SQLitePCL.raw.sqlite3_get_autocommit(database) == 0)
            Execute("rollback");
    }

    public void Dispose()
    {
        foreach (var command in prepared.Values)
            command.Dispose();
        connection.Dispose();
    }

    /// <summary>SQLite calls a full disk by its name only when a write fails, not when a file cannot be made.</summary>
    bool HasRoom() => !Directory.Exists(Folder) || new DriveInfo(Folder).AvailableFreeSpace > 0;

    void Write(PlayerProfile profile, ProfileChanges changes)
    {
        var (id, session) = (profile.ID, profile.Session);
        Execute(
            SaveProfile,
            id, profile.PublicID.ID, profile.SecretHash, profile.Account,
            session.IDHash, session.Nonce, session.LastRequest, session.LastReply);
        foreach (var card in changes.RemovedCards)
            Execute("delete from cards where profile = $1 and id = $2", id, card.ID);
        foreach (var (card, json) in changes.Cards)
            Execute(SaveCard, id, card.IID.ID, json);
        foreach (var (name, _, json) in changes.States)
            Execute(SaveState, id, name, json);
    }

    PlayerProfile? Load(string id)
    {
        PlayerProfile profile;
        const string Columns = "public_id, secret, account, session, nonce, request, reply";
        using (var row = Prepare($"select {Columns} from profiles where id = $1", id).ExecuteReader())
        {
            if (!row.Read())
                return null;

            profile = new PlayerProfile(id, this)
            {
                PublicID = row.GetString(0),
                SecretHash = (byte[])row[1],
                Account = row[2] as string,
                Session = Session.Restore((byte[])row[3], row.GetInt32(4), (byte[])row[5], (byte[])row[6]),
            };
        }

        using (var cards = Prepare("select json from cards where profile = $1 order by position", id).ExecuteReader())
        {
            while (cards.Read())
                profile.RestoreCard(WireJson.Read<MetaCard>(cards.GetString(0)));
        }

        using (var states = Prepare("select name, json from states where profile = $1", id).ExecuteReader())
        {
            while (states.Read())
                profile.RestoreState(states.GetString(0), states.GetString(1));
        }

        return Keep(profile);
    }

    PlayerProfile Keep(PlayerProfile profile)
    {
        if (inMemory.Count >= MostInMemory)
            inMemory.Clear();
        return inMemory[profile.ID] = profile;
    }

    void Execute(string sql, params ReadOnlySpan<object?> values) => Prepare(sql, values).ExecuteNonQuery();

    SqliteCommand Prepare(string sql, params ReadOnlySpan<object?> values)
    {
        if (!prepared.TryGetValue(sql, out var command))
        {
            prepared[sql] = command = new SqliteCommand(sql, connection);
            for (var i = 1; i <= values.Length; i++)
                command.Parameters.Add(new SqliteParameter { ParameterName = $"${i}" });
        }

        for (var i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }
}
