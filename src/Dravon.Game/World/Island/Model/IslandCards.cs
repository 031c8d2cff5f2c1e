namespace Dravon;

/// <summary>The cards that make up one island, and what follows from them.</summary>
/// <remarks>All cards are copies: editing them never touches the profile.</remarks>
public sealed partial class IslandCards
{
    /// <summary>The cards of one type. It is never edited: a change makes a new one.</summary>
    public sealed class CardCollection
    {
        public CardCollection(MetaCard[] cards)
        {
            Cards = cards;
            foreach (var card in cards)
            {
                FriendlyIDToCardMap[card.FID] = card;
                MetaIDToCardMap[card.IID] = card;
            }
        }

        public MetaCard[] Cards { get; }

        public Dictionary<string, MetaCard> FriendlyIDToCardMap { get; } = [];

        public Dictionary<MetaID, MetaCard> MetaIDToCardMap { get; } = [];
    }

    public const int PierCount = 6;
    public const string RewardTempleFID = "buildingRewardTemple_1";
    public const string PvpCarrierFID = "buildingPvPCarrier_1";

    const int RewardTempleX = -4, RewardTempleY = 9;
    const int PvpCarrierX = 1, PvpCarrierY = 18;
    const int MostHQTurretSlots = 4;
    const uint LayoutHashSeed = 1444728091;

    static readonly string[] SupportedCardTypes =
        [CardTypes.Building, CardTypes.Placement, CardTypes.Island, CardTypes.Attribute, CardTypes.Misc];

    static readonly string[] IslandUnlockSegmentIDs = [.. Enumerable.Range(0, PierCount).Select(HomeLand.DeedOf)];

    static readonly GridLocation[] ExtraCells =
    [
        new(RewardTempleY, RewardTempleX), new(RewardTempleY, RewardTempleX + 1),
        new(RewardTempleY + 1, RewardTempleX + 1),
        new(PvpCarrierY, PvpCarrierX), new(PvpCarrierY, PvpCarrierX + 1), new(PvpCarrierY + 1, PvpCarrierX + 1),
    ];

    readonly Dictionary<string, CardCollection> cardMap = [];
    readonly Dictionary<string, int> metaTroopMap = [], metaTroopLookup = [];
    readonly List<string> metaTroopList = [];
    readonly bool[] unlockedSegmentFlags = new bool[PierCount];
    int[] unlockedSegments = [];
    int[,]? shuffleZones;
    int assetLOD = 1;
    int minimumBuildingLevel;

    public bool IsPvE { get; }

    public bool IsVIP { get; private set; }

    public int PointsVIP { get; private set; }

    public bool EditingLayout { get; }

    /// <summary>How the model was made, for log lines.</summary>
    public string CreateContext { get; } = "";

    public IReadOnlyDictionary<string, int> MetaTroopMap => metaTroopMap;

    /// <summary>Each troop's id, as often as there are of it.</summary>
    public IReadOnlyList<string> MetaTroopList => metaTroopList;

    public IReadOnlyDictionary<string, int> MetaTroopLookup => metaTroopLookup;

    public MetaCard[] Buildings => cardMap[CardTypes.Building].Cards;

    public MetaCard[] Placements => cardMap[CardTypes.Placement].Cards;

    public MetaCard[] Attributes => cardMap[CardTypes.Attribute].Cards;

    public IslandCardDefinition? IslandDefinition =>
        Catalog.CardDefinition<IslandCardDefinition>(FirstCard(CardTypes.Island)?.FID);

    static CardCatalog Catalog => CardDefinitionManager.Instance.Catalog;

    public static string[] IslandUnlockSegments() => IslandUnlockSegmentIDs;

    public CardCollection? GetCardCollection(string type) => cardMap.GetValueOrDefault(type);

    public MetaCard[]? Cards(string type) => GetCardCollection(type)?.Cards;

    public MetaCard? FirstCard(string type) => Cards(type) is [var first, ..] ? first : null;

    public MetaCard? Card(MetaID? internalID)
    {
        foreach (var type in SupportedCardTypes)
        {
            if (CardFromMetaID(type, internalID) is { } card)
                return card;
        }

        return null;
    }

    public MetaCard? Card(string type, string friendlyID) =>
        GetCardCollection(type)?.FriendlyIDToCardMap.GetValueOrDefault(friendlyID);

    public MetaCard? CardFromMetaID(string type, MetaID? internalID) =>
        internalID is null ? null : GetCardCollection(type)?.MetaIDToCardMap.GetValueOrDefault(internalID);

    public int CountCardsByID(string friendlyID) => AllCards().Count(card => card.FID == friendlyID);

    /// <param name="buildingType">A sub-type, such as "HomeBase".</param>
    public MetaCard[] BuildingCards(string buildingType) =>
        Array.FindAll(Buildings, card => Definition(card)?.BuildingSubType == buildingType);

    public MetaCard[] BuildingCardsByCommonBase(MetaCard card) => Definition(card) is { } definition
        ? Array.FindAll(Buildings, other => Definition(other)?.BaseID == definition.BaseID)
        : [];

    public MetaCard[] CardsByPartialID(string type, string partialID) =>
        Array.FindAll(Cards(type) ?? [], card => card.FID.Contains(partialID, StringComparison.Ordinal));

    public List<MetaCard> AllCards() => [.. cardMap.Values.SelectMany(collection => collection.Cards)];

    public MetaCard? GetPierPathCard() => Card(CardTypes.Misc, PierPaths.CardID);

    public void InsertCard(MetaCard? card)
    {
        if (card != null && Catalog.CardDefinition(card.FID) is { CardType: var type })
            cardMap[type] = new CardCollection([.. Cards(type) ?? [], card]);
    }

    public void RemoveCard(MetaCard? card)
    {
        if (card == null || Cards(card.Type) is not { } cards)
            return;

        var index = Array.FindIndex(cards, other => other.IID == card.IID);
        if (index >= 0)
            cardMap[card.Type] = new CardCollection([.. cards[..index], .. cards[(index + 1)..]]);
    }

    public int GetAssetLOD() => assetLOD;

    public void SetAssetLOD(int lod)
    {
        if (lod is 0 or 1)
            assetLOD = lod;
    }

    public int GetMinimumBuildingLevel() => minimumBuildingLevel;

    public void SetMinimumBuildingLevel(int level) => minimumBuildingLevel = level;

    public bool[] GetSegmentsUnlockedFlags() => unlockedSegmentFlags;

    public int[] GetSegmentsUnlocked() => unlockedSegments;

    public bool AllSegmentsUnlocked() => unlockedSegments.Length == PierCount;

    public int CountPiers() => Math.Min(PierCount, unlockedSegments.Length);

    public int CountIslandEntryPoints() => IslandDefinition?.PierLocation?.Length ?? 0;

    public int[,]? GetShuffleZones() => shuffleZones;

    /// <param name="coming">Counted as if the island had them already.</param>
    public int CountAvailableHQTurretSlots(string[]? coming = null)
    {
        var held = CardsByPartialID(CardTypes.Attribute, AttributeCardDefinition.Turrets).Select(card => card.FID)
            .Concat(coming?.Where(id => id.HasPrefix(AttributeCardDefinition.Turrets)) ?? []);
        var level = held.Max(id => Catalog.CardDefinition<AttributeCardDefinition>(id)?.Level) ?? 0;
        return Math.Min(MostHQTurretSlots, level + 1);
    }

    public bool LayoutValid() => !Array.Exists(Buildings, card => card.GetRemoved());

    /// <summary>A text that changes whenever the layout would look different.</summary>
    public string LayoutHash(string layoutKey)
    {
        var island = FirstCard(CardTypes.Island);
        var land = Hash((island?.X ?? []).Zip(island?.Y ?? [], island?.A ?? []));
        var buildings = Hash(from card in Buildings where !card.GetRemoved() select (card.GridX, card.GridY, card.GridA));
        var manager = IslandManager.Instance;
        return $"{land}{buildings}{manager.LayoutTheme(this, layoutKey)}{manager.LayoutWeather(this, layoutKey)}";

        static uint Hash(IEnumerable<(int X, int Y, int A)> triples)
        {
            uint[] words = [.. triples.SelectMany(triple => (uint[])[(uint)triple.X, (uint)triple.Y, (uint)triple.A])];
            return Helper.GenerateHash32(words, words.Length, LayoutHashSeed);
        }
    }

    /// <summary>The decks that the defenders of these buildings are drawn from.</summary>
    public MissionDecks BuildDecks()
    {
        var decks = new MissionDecks();
        EnemyDeckManager.Instance.BuildEnemyDecks(decks, this, useLoMemAssets: false);
        return decks;
    }

    public (int, int) CalculateIslandStats() => (1, 1);

    static BuildingCardDefinition? Definition(MetaCard? card) => BuildingCardDefinition.Definition(card);
}
