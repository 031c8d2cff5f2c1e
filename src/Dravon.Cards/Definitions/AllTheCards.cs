namespace Dravon.Cards;

/// <summary>The card file: one list for each class of definition.</summary>
public sealed class AllTheCards
{
    public HeroCardDefinition[] HeroCardDefinitions = [];
    public SquadCardDefinition[] SquadCardDefinitions = [];
    public CommodityCardDefinition[] CommodityCardDefinitions = [];
    public BuildingCardDefinition[] BuildingCardDefinitions = [];
    public PlacementCardDefinition[] PlacementCardDefinitions = [];
    public IslandCardDefinition[] IslandCardDefinitions = [];
    public CollectionCardDefinition[] CollectionCardDefinitions = [];
    public MiscCardDefinition[] MiscCardDefinitions = [];
    public AttributeCardDefinition[] AttributeCardDefinitions = [];
    public BarrackCardDefinition[] BarrackCardDefinitions = [];
    public RBaseCardDefinition[] RbaseCardDefinitions = [];
}
