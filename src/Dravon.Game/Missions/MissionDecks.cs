namespace Dravon;

/// <summary>The decks that one island draws its enemies and its breakable scenery from, by name.</summary>
public sealed class MissionDecks
{
    const string FallbackEnemyDeck = "grunt";
    const string FallbackDestructionDeck = "soft";
    const string VehiclePrefix = "veh_";

    readonly Dictionary<string, EnemyDeck> enemyDeckMap = [];
    readonly Dictionary<string, DestructionDeck> destructionDeckMap = [];

    /// <summary>The name under which a deck that is asked for is filed.</summary>
    readonly Dictionary<string, string> enemyDeckRemap = [];

    /// <summary>Once for each spawner that draws from the deck.</summary>
    readonly List<string> enemyAssetDecks = [];

    public void AddEnemyDeck(string deckName, EnemyDeck deck) =>
        (enemyDeckMap[deckName], enemyDeckRemap[deckName]) = (deck, deckName);

    /// <summary>The models of this deck's enemies are needed.</summary>
    public void AddEnemyAssetDeck(string deckName) => enemyAssetDecks.Add(deckName);

    public void AddDestructionDeck(string deckName, DestructionDeck deck) => destructionDeckMap[deckName] = deck;

    public EnemyDeck? GetEnemyDeck(string deckName) =>
        enemyDeckMap.GetValueOrDefault(enemyDeckRemap.GetValueOrDefault(deckName, deckName));

    public bool HasEnemyDeck(string deckName) => GetEnemyDeck(deckName) != null;

    public int GetEnemyDeckSize(string deckName) => GetEnemyDeck(deckName)?.CardCount() ?? 0;

    public void ConsumeCard(string deckName, EnemyCard card) => GetEnemyDeck(deckName)?.ConsumeCard(card);

    public bool DeckConsumed(string deckName) => GetEnemyDeck(deckName)?.Consumed() ?? false;

    /// <summary>For a deck that does not exist, "grunt" stands in.</summary>
    public EnemyCard? PullEnemyCard(string deckName) => DeckOrFallback(deckName)?.PullCard() as EnemyCard;

    /// <inheritdoc cref="PullEnemyCard"/>
    public float AverageDPS(string deckName) => DeckOrFallback(deckName)?.AverageDPS() ?? 0;

    /// <summary>For a missing deck there stand in: its name without "veh_", "soft", then any.</summary>
    public DestructionCard? PullDestructionCard(string deckName)
    {
        var plainName = deckName.HasPrefix(VehiclePrefix) ? deckName[VehiclePrefix.Length..] : deckName;
        var deck = destructionDeckMap.GetValueOrDefault(deckName)
            ?? destructionDeckMap.GetValueOrDefault(plainName)
            ?? destructionDeckMap.GetValueOrDefault(FallbackDestructionDeck)
            ?? destructionDeckMap.Values.FirstOrDefault();
        return deck?.PullNextCard() as DestructionCard;
    }

    public void ApplyEnemyDeckBuff(EnemyBuffCard buff)
    {
        foreach (var deck in enemyDeckMap.Values)
            deck.TryApplyBuffCard(buff);
    }

    public List<EnemyCard> AllEnemyCards() => [.. enemyDeckMap.Values.SelectMany(deck => deck.EnemyCards)];

    public List<EnemyDefinition> AllEnemyDefs() => [.. AllEnemyCards().Select(DefinitionOf).OfType<EnemyDefinition>()];

    /// <summary>The models that the enemies need, each with the number of cards that show it.</summary>
    public Dictionary<string, int> AllEnemyAssetSets(int detailLevel) => enemyAssetDecks
        .SelectMany(name => enemyDeckMap.GetValueOrDefault(name)?.EnemyCards ?? [])
        .Select(card => DefinitionOf(card)?.AssetInfoForLevel(card.Level, detailLevel, card.CanUseAltAssets))
        .OfType<string>()
        .CountBy(asset => asset)
        .ToDictionary();

    public List<string> EnemyDeckNames() => [.. enemyDeckMap.Keys];

    public List<string> EnemyDeckRemapNames() => [.. enemyDeckRemap.Select(remap => $"{remap.Key}:{remap.Value}")];

    /// <summary>A listing of every deck with its cards.</summary>
    public List<string> AllEnemyDeckNames() =>
    [
        .. enemyDeckMap.SelectMany(deck =>
            deck.Value.EnemyCards.Select(card => $"{card.Name} : LVL : {card.Level}").Prepend($"*** {deck.Key} ***")),
    ];

    static EnemyDefinition? DefinitionOf(EnemyCard card) => EnemyManager.Instance.EnemyDefinition(card.Name);

    EnemyDeck? DeckOrFallback(string deckName) => GetEnemyDeck(deckName) ?? GetEnemyDeck(FallbackEnemyDeck);
}
