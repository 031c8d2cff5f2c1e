namespace Dravon;

public sealed partial class EnemyManager
{
    EnemyDefinition[] enemyDefinitions = [];
    Dictionary<string, EnemyDefinition> enemyNameToDefinitionMap = [];
    Dictionary<string, EnemyDeckSet> enemyDeckSetMap = [];

    /// <summary>What the two maps below were made from; every boot brings new tunables.</summary>
    MetaConsts? tunables;

    readonly Dictionary<string, float> enemyTypeToMedalHPMap = [];
    readonly Dictionary<DamageElement, string> resolvedDamageFactorsMap = [];

    public IReadOnlyList<EnemyDefinition> EnemyDefinitions => enemyDefinitions;

    public IReadOnlyList<EnemyDeckSet> EnemyDeckSets { get; private set; } = [];

    /// <summary>Sorts the lines of a deck set into its decks, and writes deck and level into each card.</summary>
    /// <param name="pattern">The key that makes a line a card.</param>
    public static Dictionary<string, List<string>> TokenizeEnemyDeck(
        IEnumerable<string> decks, string pattern, int level)
    {
        Dictionary<string, List<string>> cardsByDeck = [];
        string? deck = null;
        foreach (var line in decks)
        {
            if (line.Contains("deck:") && line.Split(':') is [_, var name])
                cardsByDeck[deck = name] = [];
            if (deck != null && line.Contains($"{pattern}:"))
                cardsByDeck[deck].Add($"{line}|DFDK:{deck}|LVL:{level}");
        }

        return cardsByDeck;
    }

    /// <summary>The percentage that a target of this colour takes of each colour.</summary>
    public static int[] DamageFactors(DamageElement target) => target switch
    {
        DamageElement.RED => MetaConstsManager.MetaConsts.DamageRedFactors,
        DamageElement.GREEN => MetaConstsManager.MetaConsts.DamageGreenFactors,
        DamageElement.BLUE => MetaConstsManager.MetaConsts.DamageBlueFactors,
        DamageElement.PURPLE => MetaConstsManager.MetaConsts.DamagePurpleFactors,
        DamageElement.YELLOW => MetaConstsManager.MetaConsts.DamageYellowFactors,
        DamageElement.Undefined => [],
    };

    public int EnumerateData() => 2;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestRecords<ListEnemyDefinition>("EnemyDefsNew.JSON", file =>
            (enemyDefinitions, enemyNameToDefinitionMap) = (file.Data, file.LastBy(enemy => enemy.FriendlyID)));
        ServerDataManager.Instance.RequestRecords<ListEnemyDeckSet>("EnemyDecks.JSON", file =>
        {
            (EnemyDeckSets, enemyDeckSetMap) = (file.Data, file.LastBy(set => set.DeckSetID));
            EnemyDeckManager.Instance.ClearCaches();
        });
    }

    /// <returns>For an unknown kind the first of the file, so that there is something to show.</returns>
    public EnemyDefinition? EnemyDefinition(string friendlyID) =>
        enemyNameToDefinitionMap.GetValueOrDefault(friendlyID) ?? enemyDefinitions.FirstOrDefault();

    public EnemyDefinition? EnemyDefFromSkinID(string skinID) => Array.Find(
        enemyDefinitions,
        enemy => enemy.AssetInfoForLevel(0, 0, canUseLoMem: false)?.Contains($"SK:{skinID}") == true);

    public string ArchetypeIDFromSkinID(string skinID) => EnemyDefFromSkinID(skinID)?.FriendlyID ?? "";

    public string[]? GetImportEnemyDeck(string deckID) => enemyDeckSetMap.GetValueOrDefault(deckID)?.Decks;

    /// <returns>Null if there is no such set.</returns>
    public Dictionary<string, List<string>>? GetTokenizedImportEnemyDeck(string deckID, string pattern, int level) =>
        GetImportEnemyDeck(deckID) is { } lines ? TokenizeEnemyDeck(lines, pattern, level) : null;

    /// <returns>0 if the tunables name neither the card's kind nor "all".</returns>
    public float HitPointsPerMedal(EnemyCard? card)
    {
        ReadTunables();
        return card != null && enemyTypeToMedalHPMap.TryGetValue(card.Name, out var hitPoints)
            ? hitPoints
            : enemyTypeToMedalHPMap.GetValueOrDefault("all");
    }

    /// <summary>How a target of this colour takes each colour: "RED%%100 GREEN%%150 ". Empty for no colour.</summary>
    public string ResolvedDamagedFactors(DamageElement element)
    {
        ReadTunables();
        return resolvedDamageFactorsMap.GetValueOrDefault(element, "");
    }

    void ReadTunables()
    {
        if (tunables == MetaConstsManager.MetaConsts)
            return;

        tunables = MetaConstsManager.MetaConsts;
        enemyTypeToMedalHPMap.Clear();
        foreach (var (kind, number) in Pairs.ToMap(tunables.HitPointsToMedals))
        {
            if (float.TryParse(number, out var hitPoints))
                enemyTypeToMedalHPMap[kind] = hitPoints;
            else
                Log.Error($"hitPointsToMedals: {kind} has \"{number}\" in place of a number");
        }

        foreach (var element in Enum.GetValues<DamageElement>())
        {
            resolvedDamageFactorsMap[element] = string.Concat(
                tunables.DamageElementNames.Zip(DamageFactors(element), (name, percent) => $"{name}%%{percent} "));
        }
    }

    sealed class ListEnemyDefinition : DataList<EnemyDefinition>;

    sealed class ListEnemyDeckSet : DataList<EnemyDeckSet>;
}
