namespace Dravon.Cards;

/// <summary>A resource base on the sea map; the stages of a mission are its islands.</summary>
public sealed class RBaseCardDefinition : CardDefinition
{
    public int Level;
    public int ArchipelagoIsland;
    public string? BaseHash;
    public string[]? DisplayResources;
}
