namespace Dravon.Cards;

/// <summary>An owned card of a <see cref="PropertyCardDefinition"/>.</summary>
public sealed class PropertyCard : MetaCard;
