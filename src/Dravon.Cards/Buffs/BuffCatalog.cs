namespace Dravon.Cards;

/// <summary>The definitions of all buffs; of two with the same id the first holds.</summary>
public sealed class BuffCatalog
{
    public const string FileName = "GeneralBuffCards.JSON";

    readonly Dictionary<string, BuffDefinition> byID = [];

    public BuffCatalog(params BuffDefinition[] definitions)
    {
        All = definitions;
        foreach (var definition in definitions)
        {
            definition.AfterRead();
            byID.TryAdd(definition.FriendlyID, definition);
        }
    }

    public IReadOnlyList<BuffDefinition> All { get; }

    /// <param name="json">The bare list, as the server keeps it.</param>
    /// <exception cref="System.Text.Json.JsonException">The text is no such list.</exception>
    public static BuffCatalog Parse(string json, Action<string>? unknownKey = null) =>
        new(FieldReader.Read<BuffDefinition[]>(json, unknownKey));

    public BuffDefinition? Find(string? friendlyID) => friendlyID == null ? null : byID.GetValueOrDefault(friendlyID);

    /// <summary>The buffs that the attributes among these cards give their owner.</summary>
    public List<EquippedBuff> OfAttributes(IEnumerable<MetaCard> cards, CardCatalog catalog)
    {
        List<EquippedBuff> buffs = [];
        foreach (var card in cards)
        {
            if (catalog.CardDefinition<AttributeCardDefinition>(card.FID) is { Buff: { Length: > 0 } id } attribute)
                buffs.Add(
                    new EquippedBuff(id, Find(id), attribute.BuffValues, "", EquippedBuff.SourceType.HeroAttribute));
        }

        return buffs;
    }

    /// <summary>The buffs that the squad members among these cards have got for their stars.</summary>
    public IEnumerable<EquippedBuff> OfStars(IEnumerable<MetaCard> cards, CardCatalog catalog) =>
        from card in cards
        from star in Enumerable.Range(0, card.BuffCount)
        let id = card.Buff(star, catalog)
        where !string.IsNullOrEmpty(id)
        select new EquippedBuff(id, Find(id), null, "", EquippedBuff.SourceType.GeneralSkill);
}
