using System.Security.Cryptography;
using System.Text.Json;

namespace Dravon.Server;

/// <summary>One player as the server keeps them: the cards, and named records for everything else.</summary>
/// <remarks>
/// A command changes cards and records in place. The profile remembers their stored forms and finds the differences
/// itself, so no command can forget to store or to send something.
/// </remarks>
public sealed partial class PlayerProfile
{
    const string MissionPrefix = "mission:";

    readonly List<MetaCard> cards = [];

    /// <summary>For each card, at its index, a copy of it as it is stored; null for a new one.</summary>
    readonly List<MetaCard?> storedCards = [];

    readonly Dictionary<MetaID, MetaCard> cardsByID = [];
    readonly List<MetaID> removedCards = [];
    readonly Dictionary<string, string> storedStates = [];

    /// <summary>The records that the running command has asked for. Only these can have changed.</summary>
    readonly Dictionary<string, object> openStates = [];

    DateTime arrival;

    internal PlayerProfile(string id, ProfileStore store)
    {
        ID = id;
        Store = store;
    }

    /// <summary>Known to this player's device only.</summary>
    public string ID { get; }

    /// <summary>The id under which others see this player: in chats, cartels and leaderboards.</summary>
    public MetaID PublicID { get; internal init; } = MetaID.None;

    public GameData Data => Store.Data;

    /// <summary>The moment of the running command, in UTC; before it, the one that time is being caught up to.</summary>
    public DateTime Now { get; internal set; }

    /// <summary>When the running command came, whatever moment time is being caught up to.</summary>
    internal DateTime Present => arrival > Now ? arrival : Now;

    /// <summary>In the order in which the player got them.</summary>
    public IReadOnlyList<MetaCard> Cards => cards;

    /// <summary>
    /// Name, cartel and reward tracks. Like troops, battle log and mission records it is sent when it changes.
    /// </summary>
    public Profile Record => State<Profile>("record");

    public MetaTroops Troops => State<MetaTroops>("troops");

    public List<MetaBattleLog> BattleLog => State<List<MetaBattleLog>>("battleLog");

    public IReadOnlyList<MetaMissionStat> MissionStats =>
    [
        .. storedStates.Keys.Union(openStates.Keys).ToList()
            .Where(name => name.StartsWith(MissionPrefix, StringComparison.Ordinal))
            .Select(State<MetaMissionStat>),
    ];

    internal ProfileStore Store { get; }

    internal Session Session { get; init; } = new();

    internal byte[] SecretHash { get; set; } = [];

    /// <summary>The platform account that this profile is secured with.</summary>
    internal string? Account { get; set; }

    public MetaCard? Find(MetaID id) => cardsByID.GetValueOrDefault(id);

    /// <summary>The first card of exactly this definition.</summary>
    public MetaCard? FindByFID(string friendlyID) => cards.Find(card => card.FID == friendlyID);

    /// <summary>The one card of this definition, for goods and counters; the first call makes it.</summary>
    public MetaCard Card(string friendlyID) => FindByFID(friendlyID) ?? Add(friendlyID);

    /// <summary>Gives the player a new card of this definition, with nothing set.</summary>
    public MetaCard Add(string friendlyID) => Add(new MetaCard { FID = friendlyID });

    /// <summary>Gives the player this card; one without an id gets a new one.</summary>
    public MetaCard Add(MetaCard card)
    {
        if (!card.IID.Valid)
            card.IID = NewID();
        Hold(card, stored: null);
        return card;
    }

    public void Remove(MetaCard card)
    {
        var index = cards.IndexOf(card);
        if (storedCards[index] != null)
            removedCards.Add(card.IID);

        cards.RemoveAt(index);
        storedCards.RemoveAt(index);
        cardsByID.Remove(card.IID);
    }

    /// <summary>An id that this profile has never used, for a card, a message or a chat line.</summary>
    public MetaID NewID() => new($"n{++State<Counters>().LastID}");

    /// <summary>Chance for one command. Each call goes on in a sequence that is stored with the profile.</summary>
    public Rand.RandClass NewChance() => new(State<Counters>().Seed += 0x9E3779B97F4A7C15);

    /// <summary>Makes the chances of this profile and its world repeatable.</summary>
    public void Seed(ulong seed) => (State<Counters>().Seed, State<Counters>().WorldSeed, world) = (seed, seed, null);

    /// <returns>Null for a mission that the player has never played.</returns>
    public MetaMissionStat? FindMissionStat(string hash) =>
        storedStates.ContainsKey(MissionPrefix + hash) || openStates.ContainsKey(MissionPrefix + hash)
            ? MissionStat(hash)
            : null;

    /// <summary>The player's record of a mission; the first call makes it.</summary>
    public MetaMissionStat MissionStat(string hash)
    {
        var stat = State<MetaMissionStat>(MissionPrefix + hash);
        stat.Hash = hash;
        return stat;
    }

    /// <summary>
    /// What a feature keeps for this player on the server alone. It is stored as JSON under the name of its class, so
    /// neither that nor its members may be renamed. Ask anew in each command.
    /// </summary>
    public T State<T>() where T : class, new() => State<T>(typeof(T).Name);

    internal bool HasSecret(string secret) => CryptographicOperations.FixedTimeEquals(SecretHash, Session.Hash(secret));

    /// <summary>Brings the profile to the moment of a command.</summary>
    internal void Begin(DateTime now)
    {
        Now = arrival = now;
        PassingTime.CatchUp(this);
    }

    /// <summary>A card that this version has no definition for stays in the file alone, for one that has.</summary>
    internal void RestoreCard(MetaCard card)
    {
        if (Data.Definitions.CardDefinition(card.FID) != null)
            Hold(card, new MetaCard(card));
        else
            Log.Warn($"Server: the stored card {card.FID} is not known, and left out.");
    }

    internal void RestoreState(string name, string json) => storedStates[name] = json;

    /// <summary>
    /// From now on the profile takes these changes as stored: the caller must store them or drop the profile.
    /// </summary>
    internal ProfileChanges FindChanges()
    {
        var changes = new ProfileChanges();
        for (var i = 0; i < cards.Count; i++)
        {
            if (storedCards[i] is { } stored && CardState.Same(cards[i], stored))
                continue;

            storedCards[i] = new MetaCard(cards[i]);
            changes.Cards.Add((cards[i], WireJson.Write(cards[i])));
        }

        foreach (var (name, state) in openStates)
        {
            var json = WireJson.Write(state);
            if (json == storedStates.GetValueOrDefault(name))
                continue;

            storedStates[name] = json;
            changes.States.Add((name, state, json));
        }

        changes.RemovedCards.AddRange(removedCards);
        removedCards.Clear();
        openStates.Clear();
        return changes;
    }

    T State<T>(string name) where T : class, new()
    {
        if (!openStates.TryGetValue(name, out var state))
            openStates[name] = state = storedStates.TryGetValue(name, out var json) ? ReadStored<T>(json) : new T();
        return (T)state;
    }

    T ReadStored<T>(string json)
    {
        try
        {
            return StoredJson.Read<T>(json);
        }
        catch (JsonException e)
        {
            throw Store.Damaged(e);
        }
    }

    void Hold(MetaCard card, MetaCard? stored)
    {
        cardsByID.Add(card.IID, card);
        cards.Add(card);
        storedCards.Add(stored);
    }

    sealed class Counters
    {
        public long LastID;
        public ulong Seed = (ulong)RandomNumberGenerator.GetInt32(int.MaxValue);
        public ulong WorldSeed = (ulong)RandomNumberGenerator.GetInt32(int.MaxValue);
    }
}
