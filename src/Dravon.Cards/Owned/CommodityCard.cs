namespace Dravon.Cards;

/// <summary>An owned card of a <see cref="CommodityCardDefinition"/>.</summary>
public sealed class CommodityCard : MetaCard;
