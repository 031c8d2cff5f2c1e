using System.Security.Cryptography;
using Microsoft.Data.Sqlite;

namespace Dravon.Server;

/// <summary>All profiles of one server, in one SQLite file. Those in use are also held in memory.</summary>
sealed class ProfileStore : IDisposable
{
    const int MostInMemory = 64;
    const int Busy = 5; // SQLite's number for a locked file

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

    readonly SqliteConnection connection;
    readonly Dictionary<string, SqliteCommand> prepared = [];
    readonly Dictionary<string, PlayerProfile> inMemory = [];

    public ProfileStore(string file, GameData data)
    {
        Data = data;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        var source = new SqliteConnectionStringBuilder { DataSource = file, Pooling = false, DefaultTimeout = 1 };
        connection = new SqliteConnection(source.ConnectionString);
        try
        {
            connection.Open();

            // One by one: in a batch, the library drops the errors of all that follows a statement with a result.
            foreach (var statement in Setup.Split(';', StringSplitOptions.RemoveEmptyEntries))
            {
                using var setup = new SqliteCommand(statement, connection);
                setup.ExecuteNonQuery();
            }
        }
        catch (SqliteException e)
        {
            connection.Dispose();
            throw e.SqliteErrorCode == Busy
                ? new ProfilesInUseException(file, e)
                : new IOException($"{file}: {e.Message}", e);
        }
    }

    public GameData Data { get; }

    public PlayerProfile? Find(string id) => inMemory.GetValueOrDefault(id) ?? Load(id);

    public PlayerProfile? FindByAccount(string account) =>
        Prepare("select id from profiles where account = $1", account).ExecuteScalar() is string id ? Find(id) : null;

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

    public static string NewID(char kind) => kind + RandomNumberGenerator.GetHexString(15, lowercase: true);

    /// <summary>Stores the changes and the session together, and returns when they are safe on the disk.</summary>
    public void Save(PlayerProfile profile, ProfileChanges changes)
    {
        var (id, session) = (profile.ID, profile.Session);
        Execute("begin immediate");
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
        Execute("commit");
    }

    /// <summary>Goes back to what is on the disk, after a command that must not count or a save that failed.</summary>
    public void ForgetUnsaved()
    {
        inMemory.Clear();
        if (connection.Handle is { } database && SQLitePCL.raw.sqlite3_get_autocommit(database) == 0)
            Execute("rollback");
    }

    public void Dispose()
    {
        foreach (var command in prepared.Values)
            command.Dispose();
        connection.Dispose();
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
