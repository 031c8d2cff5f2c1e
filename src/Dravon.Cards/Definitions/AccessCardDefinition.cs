namespace Dravon.Cards;

/// <summary>A card that lets the player in somewhere.</summary>
public sealed class AccessCardDefinition : CardDefinition;
