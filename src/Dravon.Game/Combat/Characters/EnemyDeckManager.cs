namespace Dravon;

/// <summary>Gives every building decks of its own, from the set of its kind and the attributes that it holds.</summary>
public sealed class EnemyDeckManager : MonoSingletonAuto<EnemyDeckManager>
{
    /// <summary>By set and level, then by deck. Buildings copy these cards and never change them.</summary>
    readonly Dictionary<string, Dictionary<string, List<EnemyCard>>> resolvedDeckSetMap = [];

    /// <summary>By building or attribute, then by the deck that is raised.</summary>
    readonly Dictionary<string, Dictionary<string, EnemyBuffCard>> resolvedDeckBuffMap = [];

    public void ClearCaches()
    {
        resolvedDeckSetMap.Clear();
        resolvedDeckBuffMap.Clear();
    }

    public void BuildEnemyDecks(MissionDecks targetDecks, IslandCards islandCards, bool useLoMemAssets) =>
        BuildEnemyDecks(targetDecks, islandCards.Buildings, useLoMemAssets, islandCards);

    /// <summary>Each deck is filed under its building's <see cref="MetaCard.TargetEnemyDeckName"/>.</summary>
    /// <param name="island">Whose hired troops man the headquarters; null for the island in view.</param>
    public void BuildEnemyDecks(
        MissionDecks targetDecks, IReadOnlyList<MetaCard> buildingCards, bool useLoMemAssets,
        IslandCards? island = null)
    {
        foreach (var card in buildingCards)
        {
            if (BuildingCardDefinition.Definition(card) is not { } building)
                continue;

            var buffs = BuffsOf(card, building);
            foreach (var (name, cards) in DecksOf(card, building, island))
            {
                var deck = new EnemyDeck(card.TargetEnemyDeckName(name), cards, doShuffle: true, useLoMemAssets);
                foreach (var buffByDeck in buffs)
                {
                    if (EnemyBuffCard.For(name, buffByDeck) is { } buff)
                        deck.TryApplyBuffCard(buff);
                }

                // Hired troops stay as strong as the level they were hired at.
                foreach (var enemy in deck.EnemyCards.Where(enemy => enemy.AttributeFID.Length == 0))
                    enemy.TakeLaterPattern(building.Level);
                targetDecks.AddEnemyDeck(deck.DeckName, deck);
            }
        }

        BuildEnemyAssetDecks(targetDecks, buildingCards);
    }

    /// <summary>Notes the decks that spawners really draw from: only their models are loaded.</summary>
    public void BuildEnemyAssetDecks(MissionDecks targetDecks, IEnumerable<MetaCard> buildingCards)
    {
        foreach (var card in buildingCards)
        {
            foreach (var dataDeck in BuildInstanceDeckMap(card).Values.Where(deck => deck is not ("" or "NONE")))
                targetDecks.AddEnemyAssetDeck(card.TargetEnemyDeckName(dataDeck));
        }
    }

    /// <summary>The deck of each spawner of the building; empty for one that stays off.</summary>
    /// <remarks>
    /// An attribute takes over the spawners that it names, and keeps them when it is out of ammunition; only those that
    /// it sends away, like a mech the chief in whose place it stands, are back then.
    /// </remarks>
    public Dictionary<string, string> BuildInstanceDeckMap(MetaCard card)
    {
        var attributes = AttributesOf(card);
        var takenOver = attributes
            .SelectMany(attribute => DeckMapOf(attribute).Where(deck => deck.Value != "NONE" || IsArmed(attribute)))
            .Select(deck => deck.Key)
            .ToList();
        var decks = (BuildingCardDefinition.Definition(card)?.SpawnerDeckToDataDeckMap() ?? [])
            .Where(own => !takenOver.Contains(own.Key))
            .ToDictionary();

        foreach (var attribute in attributes.Where(IsArmed))
        {
            foreach (var (spawner, dataDeck) in DeckMapOf(attribute))
            {
                if (decks.TryAdd(spawner, dataDeck) && !attribute.OverrideAllDecks)
                    break;
            }
        }

        foreach (var spawner in takenOver)
            decks.TryAdd(spawner, "");
        return decks;

        bool IsArmed(AttributeCardDefinition attribute) =>
            attribute.OverrideAmmo || !card.AmmoConsumed(attribute.FriendlyID);
    }

    static AttributeCardDefinition? Attribute(string id) =>
        CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(id);

    static List<AttributeCardDefinition> AttributesOf(MetaCard card) =>
        [.. card.AssignedAndProxyAttributes().Select(Attribute).OfType<AttributeCardDefinition>()];

    static Dictionary<string, string> DeckMapOf(AttributeCardDefinition attribute) =>
        attribute.AttributeEnemyDeckMap() ?? [];

    /// <summary>The decks of the building's set, then those that its hired troops fill.</summary>
    Dictionary<string, List<EnemyCard>> DecksOf(MetaCard card, BuildingCardDefinition building, IslandCards? island)
    {
        var set = DeckSetOf(building);
        var decks = new Dictionary<string, List<EnemyCard>>(set);
        foreach (var (spawner, runtimeDeck) in Pairs.ToMap(building.RuntimeEnemyDecks()))
        {
            if (HiredTroops(card.ExtraAttributesMap(island), spawner, set).ToList() is { Count: > 0 } troops)
                decks[runtimeDeck] = troops;
        }

        return decks;
    }

    Dictionary<string, List<EnemyCard>> DeckSetOf(BuildingCardDefinition building)
    {
        var key = building.LevelledDeckSet();
        if (resolvedDeckSetMap.TryGetValue(key, out var known))
            return known;

        var texts = EnemyManager.Instance.GetTokenizedImportEnemyDeck(building.DeckSet(), "enemy", building.Level);
        return resolvedDeckSetMap[key] =
            texts?.ToDictionary(deck => deck.Key, deck => deck.Value.ConvertAll(text => new EnemyCard(text))) ?? [];
    }

    /// <summary>One card for each troop, good for one spawn and as strong as the level it was hired at.</summary>
    IEnumerable<EnemyCard> HiredTroops(
        Dictionary<string, int> troops, string spawner, Dictionary<string, List<EnemyCard>> set)
    {
        foreach (var (id, count) in troops)
        {
            if (Attribute(id) is not { } troop
                || !DeckMapOf(troop).TryGetValue(spawner, out var dataDeck)
                || set.GetValueOrDefault(dataDeck) is not { Count: > 0 } kinds)
                continue;

            for (var i = 0; i < count; i++)
            {
                var hired = new EnemyCard(kinds[i % kinds.Count]) { AttributeFID = id, ConsumeCount = 1 };
                if (EnemyBuffCard.For(dataDeck, BuffsOf(troop)) is { } buff)
                    hired.TryApplyBuffCard(buff);
                yield return hired;
            }
        }
    }

    /// <summary>In the order in which they act: the building's own, then those of each attribute.</summary>
    List<Dictionary<string, EnemyBuffCard>> BuffsOf(MetaCard card, BuildingCardDefinition building) =>
        [BuffsOf(building, building.EnemyDeckBuffs(), EnemyBuffCard.KeepLevel), .. AttributesOf(card).Select(BuffsOf)];

    Dictionary<string, EnemyBuffCard> BuffsOf(AttributeCardDefinition attribute) =>
        BuffsOf(attribute, attribute.AttributeEnemyDeckBuffs ?? [], attribute.Level);

    Dictionary<string, EnemyBuffCard> BuffsOf(CardDefinition definition, string[] texts, int level)
    {
        if (resolvedDeckBuffMap.TryGetValue(definition.FriendlyID, out var buffs))
            return buffs;

        resolvedDeckBuffMap[definition.FriendlyID] = buffs = [];
        foreach (var buff in texts.Select(text => new EnemyBuffCard(text, level)))
        {
            if (buffs.ContainsKey(buff.Name))
                Log.Error($"enemyDeckBuffMap already contains {buff.Name}");
            buffs[buff.Name] = buff;
        }

        return buffs;
    }
}
