namespace Dravon.Cards;

/// <summary>A card that stands for something the player possesses.</summary>
public sealed class PropertyCardDefinition : CardDefinition;
