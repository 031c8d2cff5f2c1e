namespace Dravon;

/// <summary>The definitions of all cards, by friendly id.</summary>
public sealed class CardDefinitionManager : MonoSingletonAuto<CardDefinitionManager>;
