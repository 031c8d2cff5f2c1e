namespace Dravon.Cards;

/// <summary>All definitions of one class.</summary>
public sealed class CardDefinitionContainer(string cardType)
{
    /// <summary>Fills a blank card for a definition; the initialiser is the id as it was asked for.</summary>
    public delegate MetaCard Instancer(CardDefinition definition, MetaCard card, string initialiser);

    readonly Dictionary<string, CardDefinition> friendlyIDToCardDefinitionMap = [];
    CardDefinition[] rawDefs = [];
    Instancer? delegateInstance;

    public string CardType => cardType;

    /// <summary>In the order of the file, also those whose id a later one has taken.</summary>
    public IReadOnlyList<CardDefinition> RawDefinitions => rawDefs;

    public static MetaCard DummyCard() => new() { IID = MetaID.DebugFreeID() };

    public T? CardDefinition<T>(string? friendlyID) where T : CardDefinition =>
        friendlyID != null && friendlyIDToCardDefinitionMap.TryGetValue(friendlyID, out var found) ? found as T : null;

    public void RegisterCardInstanceDelegate(Instancer instancer) => delegateInstance = instancer;

    public MetaCard CardInstanceDelegate(CardDefinition definition, MetaCard card, string initialiser) =>
        delegateInstance?.Invoke(definition, card, initialiser) ?? card;

    internal void Add<T>(IEnumerable<T> definitions) where T : CardDefinition
    {
        // Stays an array of T, so that the typed list needs no copy.
        rawDefs = rawDefs.Cast<T>().Union(definitions).ToArray();
        friendlyIDToCardDefinitionMap.EnsureCapacity(rawDefs.Length);
        foreach (var definition in rawDefs)
            friendlyIDToCardDefinitionMap[definition.FriendlyID] = definition;
    }
}
