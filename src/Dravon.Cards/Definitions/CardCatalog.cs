using System.Text.Json;

namespace Dravon.Cards;

/// <summary>The definitions of all cards, found by their exact friendly id.</summary>
public sealed class CardCatalog
{
    public const string FileName = "AllTheCards2.JSON";

    /// <summary>No walk along a chain of levels takes more steps, even if the data runs in a circle.</summary>
    const int LongestChain = 10_001;

    readonly Dictionary<string, CardDefinitionContainer> cardTypeToCardDefinitionMaps = [];
    readonly Dictionary<Type, CardDefinitionContainer> cardDefinitionTypeToCardDefinitionMaps = [];
    readonly List<CardDefinitionContainer> cardDefinitionContainers = [];

    /// <summary>Knows no card, and must stay so.</summary>
    internal static CardCatalog Empty { get; } = new();

    public IEnumerable<CardDefinition> All =>
        cardDefinitionContainers.SelectMany(container => container.RawDefinitions);

    /// <param name="unknownKey">Hears of each key that names no field.</param>
    /// <exception cref="JsonException">The text is no card file, or one of its lists is empty.</exception>
    public static CardCatalog Parse(string json, Action<string>? unknownKey = null)
    {
        var file = FieldReader.Read<AllTheCards>(json, unknownKey);
        var catalog = new CardCatalog();
        catalog.RegisterCardDefinitions(file.HeroCardDefinitions);
        catalog.RegisterCardDefinitions(file.SquadCardDefinitions);
        catalog.RegisterCardDefinitions(file.CommodityCardDefinitions);
        catalog.RegisterCardDefinitions(file.BuildingCardDefinitions);
        catalog.RegisterCardDefinitions(file.PlacementCardDefinitions);
        catalog.RegisterCardDefinitions(file.IslandCardDefinitions);
        catalog.RegisterCardDefinitions(file.CollectionCardDefinitions);
        catalog.RegisterCardDefinitions(file.MiscCardDefinitions);
        catalog.RegisterCardDefinitions(file.AttributeCardDefinitions);
        catalog.RegisterCardDefinitions(file.BarrackCardDefinitions);
        catalog.RegisterCardDefinitions(file.RbaseCardDefinitions);
        catalog.DataLoaded();
        return catalog;
    }

    /// <summary>Adds a list; its first definition gives the class its card type.</summary>
    public void RegisterCardDefinitions<T>(IReadOnlyList<T> definitions) where T : CardDefinition
    {
        if (definitions.Count == 0)
            throw new JsonException($"The card file holds no {typeof(T).Name}.");

        foreach (var definition in definitions)
        {
            if (definition.FriendlyID.Length == 0)
                throw new JsonException($"A {typeof(T).Name} has no friendlyID.");

            definition.Catalog = this;
        }

        if (CardDefinitionsContainer<T>() is not { } container)
        {
            container = new CardDefinitionContainer(definitions[0].CardType);
            cardDefinitionTypeToCardDefinitionMaps[typeof(T)] = container;
            cardDefinitionContainers.Add(container);
        }

        cardTypeToCardDefinitionMaps[container.CardType] = container;
        container.Add(definitions);
        foreach (var definition in definitions)
            definition.AfterRead();
    }

    /// <summary>An id that two classes know belongs to the one registered first.</summary>
    public CardDefinition? CardDefinition(string? friendlyID)
    {
        foreach (var container in cardDefinitionContainers)
        {
            if (container.CardDefinition<CardDefinition>(friendlyID) is { } found)
                return found;
        }

        return null;
    }

    public T? CardDefinition<T>(string? friendlyID) where T : CardDefinition =>
        CardDefinitionsContainer<T>()?.CardDefinition<T>(friendlyID);

    public IReadOnlyList<T> CardDefinitions<T>() where T : CardDefinition =>
        CardDefinitionsContainer<T>()?.RawDefinitions as T[] ?? [];

    public IReadOnlyList<CardDefinition> CardDefinitions(Type definitionClass) =>
        cardDefinitionTypeToCardDefinitionMaps.GetValueOrDefault(definitionClass)?.RawDefinitions ?? [];

    public CardDefinitionContainer? CardDefinitionsContainer<T>() where T : CardDefinition =>
        cardDefinitionTypeToCardDefinitionMaps.TryGetValue(typeof(T), out var container) ? container : null;

    public string CardTypeFromFriendlyID(string? friendlyID) => CardDefinition(friendlyID)?.CardType ?? "";

    /// <summary>The definition and those that its level-ups lead to.</summary>
    public IEnumerable<T> Chain<T>(T? first) where T : CardDefinition
    {
        var step = first;
        for (var links = 0; step != null && links <= LongestChain; links++)
        {
            yield return step;
            step = ContainerOf(step)?.CardDefinition<T>(step.LevelUpID);
        }
    }

    /// <summary>A card to show, which nobody owns. Only squads and commodities get their id and amount.</summary>
    /// <param name="id">A friendly id, perhaps with a colon and an amount.</param>
    public MetaCard? InstanceCardFromFriendlyID(string id) =>
        InstanceCardFromDefinition(CardDefinition(Pairs.Name(id)), id);

    public MetaCard? InstanceCardFromDefinition(CardDefinition? definition, string initialiser)
    {
        if (definition == null)
            return null;

        var card = CardDefinitionContainer.DummyCard();
        return ContainerOf(definition)?.CardInstanceDelegate(definition, card, initialiser) ?? card;
    }

    public CardRarity GetRarity(string friendlyID, CardRarity fallback)
    {
        if (CardDefinition<SquadCardDefinition>(friendlyID) is { } squad)
            return FriendlyIDData.RarityNamed(squad.Rarity) ?? fallback;
        if (friendlyID.HasPrefix("commodityTicket"))
            return CardRarity.Epic;

        return friendlyID.HasPrefix(Commodities.Gem) ? CardRarity.Legendary : fallback;
    }

    CardDefinitionContainer? ContainerOf(CardDefinition definition) =>
        cardDefinitionTypeToCardDefinitionMaps.GetValueOrDefault(definition.GetType());

    void DataLoaded()
    {
        if (!cardTypeToCardDefinitionMaps.TryGetValue(CardTypes.Squad, out var squads)
            || !cardTypeToCardDefinitionMaps.TryGetValue(CardTypes.Commodity, out var commodities))
            throw new JsonException("The card file lacks the card type \"squad\" or \"commodity\".");

        squads.RegisterCardInstanceDelegate(SquadCardDefinition.CardInstanceDelegate);
        commodities.RegisterCardInstanceDelegate(CommodityCardDefinition.CardInstanceDelegate);
    }
}
