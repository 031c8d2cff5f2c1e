namespace Dravon.Cards;

/// <summary>An owned card of a <see cref="AccessCardDefinition"/>.</summary>
public sealed class AccessCard : MetaCard;
