using System.Security.Cryptography;
using System.Text.Json;

namespace Dravon.Server;

/// <summary>All profiles of one server, as rows of one file. Those in use are also held in memory.</summary>
sealed class ProfileStore : IDisposable
{
    const int MostInMemory = 64;

    const string Tables = """
        create table if not exists profiles (
            id text primary key, public_id text not null, secret blob not null, account text,
            session blob not null, nonce integer not null, request blob not null, reply blob not null);
        create table if not exists cards (
            position integer primary key, profile text not null, id text not null, json text not null,
            unique (profile, id));
        create table if not exists states (
            profile text not null, name text not null, json text not null, primary key (profile, name));
        """;

    const string SaveProfile = """
        insert into profiles values ($1, $2, $3, $4, $5, $6, $7, $8)
        on conflict (id) do update set secret = $3, account = $4, session = $5, nonce = $6, request = $7, reply = $8
        """;

    const string SaveCard =
        "insert into cards (profile, id, json) values ($1, $2, $3) on conflict (profile, id) do update set json = $3";

    const string SaveState =
        "insert into states values ($1, $2, $3) on conflict (profile, name) do update set json = $3";

    readonly Dictionary<string, PlayerProfile> inMemory = [];
    PlayerProfile? alsoChanged;

    /// <exception cref="StorageException">The file cannot be opened.</exception>
    public ProfileStore(string file, GameData data)
    {
        File = new ProfilesFile(file, Tables);
        Data = data;
    }

    public ProfilesFile File { get; }

    public GameData Data { get; }

    public StaffRule Staff { get; init; }

    /// <summary>The id of the profile that was logged in last, or else of the newest.</summary>
    public string? LastPlayed =>
        FindID("select id from profiles order by id = $1 desc, rowid desc limit 1", ReadOwn<LastLogin>().Profile);

    /// <summary>For the daily copy. Null while nobody plays: then nobody knows whether the file is sound.</summary>
    public byte[]? Contents => inMemory.Count > 0 ? File.Database.Contents() : null;

    public static string NewID(char kind) =>
        kind + RandomNumberGenerator.GetHexString(MetaID.ProfileDigits, lowercase: true);

    public void Dispose() => File.Dispose();

    public StorageException Damaged(Exception cause) => File.Trouble(StorageFault.Damaged, cause);

    /// <summary>For a device that has played this profile. It learnt of it only after that had been stored.</summary>
    /// <exception cref="StorageException">It is not there, so the device has played with another file.</exception>
    public PlayerProfile FindPlayed(string id) =>
        Find(id) ?? throw File.Trouble(StorageFault.Missing, new KeyNotFoundException($"No profile {id}"));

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
        File.Database.Read("select reply from profiles where request = $1", row => row.Bytes(0), requestKey)
            .FirstOrDefault();

    /// <summary>A new player. Nothing is stored before <see cref="Save"/>.</summary>
    public PlayerProfile Create(string id, DateTime now)
    {
        var profile = new PlayerProfile(id, this) { PublicID = NewID('a'), Now = now };
        Data.Starter.Equip(profile);
        return Keep(profile);
    }

    /// <summary>Stores the changes and the session together, and returns when they are safe on the disk.</summary>
    public void Save(PlayerProfile profile, ProfileChanges changes)
    {
        File.Save(database =>
        {
            Write(profile, changes, database);
            if (alsoChanged != null)
                Write(alsoChanged, alsoChanged.FindChanges(), database);
        });
        alsoChanged = null;
    }

    /// <summary>For a command that changes a second profile: both are stored, or neither.</summary>
    public void SaveWithNext(PlayerProfile other) => alsoChanged = other;

    /// <summary>Goes back to what is on the disk, after a command that must not count or a save that failed.</summary>
    public void ForgetUnsaved()
    {
        inMemory.Clear();
        alsoChanged = null;
    }

    /// <summary>What the server keeps that belongs to no player.</summary>
    public T ReadOwn<T>() where T : class, new()
    {
        const string Own = "select json from states where profile = '' and name = $1";
        try
        {
            if (File.Database.Read(Own, row => row.Text(0), typeof(T).Name) is [var json])
                return WireJson.Read<T>(json);
        }
        catch (Exception e) when (e is JsonException or DatabaseException)
        {
            Log.Warn($"Server: {typeof(T).Name} cannot be read: {e.Message}"); // the first login will tell the player
        }

        return new T();
    }

    public void NoteLogin(string id)
    {
        if (ReadOwn<LastLogin>().Profile != id)
            SaveOwn(new LastLogin { Profile = id });
    }

    public void SaveOwn<T>(T record) where T : class =>
        File.Save(database => database.Execute(SaveState, "", typeof(T).Name, WireJson.Write(record)));

    static void Write(PlayerProfile profile, ProfileChanges changes, Database database)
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
        var database = File.Database;
        var found = database.Read(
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
        File.Database.Read(sql, row => row.Text(0), values).FirstOrDefault();

    /// <summary>Stored as JSON, so its member keeps its name.</summary>
    sealed class LastLogin
    {
        public string Profile = "";
    }
}
