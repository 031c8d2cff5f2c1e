using System.Text.Json.Serialization;

namespace Dravon.Cards;

public sealed partial class BuildingCardDefinition
{
    [JsonInclude] readonly string? deckSet = null;
    [JsonInclude] readonly string? spawnSet = null;
    [JsonInclude] readonly string[]? enemyDecks = null;
    [JsonInclude] readonly string[]? enemyDeckBuffs = null;

    string[]? resolvedEnemyDecks;
    string[]? resolvedRuntimeEnemyDecks;
    Dictionary<string, string>? spawnerDeckToDataDeckMap;

    public static string DataDeckName(string spawnerDeck, IReadOnlyDictionary<string, string> map) =>
        map.GetValueOrDefault(spawnerDeck, "");

    public string DeckSet() => FriendlyIDs.Or(deckSet, BaseDefinition().deckSet) ?? "";

    public string LevelledDeckSet(string setID) => $"{setID}:LVL{Level}";

    public string LevelledDeckSet() => LevelledDeckSet(DeckSet());

    public string SpawnSet() => spawnSet ?? "";

    /// <summary>"spawner deck:data deck" for each spawner of the building.</summary>
    public string[] EnemyDecks() => resolvedEnemyDecks ??= ResolveEnemyDecks();

    public string[] ResolveEnemyDecks() =>
        enemyDecks is { Length: > 0 } ? enemyDecks : BaseDefinition().enemyDecks ?? [];

    /// <summary>The decks that are filled only when a raid begins.</summary>
    public string[] RuntimeEnemyDecks() => resolvedRuntimeEnemyDecks ??= ResolveRuntimeEnemyDecks();

    public string[] ResolveRuntimeEnemyDecks() => Array.FindAll(ResolveEnemyDecks(), pair => pair.Contains("runtime"));

    public string[] EnemyDeckBuffs() =>
        enemyDeckBuffs is { Length: > 0 } ? enemyDeckBuffs : BaseDefinition().enemyDeckBuffs ?? [];

    public string[] EnemyDeckTargets() => Array.ConvertAll(EnemyDecks(), Pairs.Value);

    public Dictionary<string, string> SpawnerDeckToDataDeckMap() =>
        spawnerDeckToDataDeckMap ??= Pairs.ToMap(EnemyDecks());

    /// <summary>An empty garage has a colour, but nobody in it.</summary>
    public bool HasGuards() => SpawnerDeckToDataDeckMap().Values.Any(deck => deck != "NONE");

    public string DataDeckName(string spawnerDeck) => DataDeckName(spawnerDeck, SpawnerDeckToDataDeckMap());
}
