namespace Dravon.Cards;

/// <summary>An owned card of a <see cref="GachaCardDefinition"/>.</summary>
public sealed class GachaCard : MetaCard;
