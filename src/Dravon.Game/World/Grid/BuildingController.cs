/*
 * Ties a building on the island to its card, whose definition is looked up by friendly ID on each
 * call.
 */
namespace Dravon;

/// <summary>A building that stands on the island.</summary>
public sealed partial class BuildingController : Script
{
    public MetaID BuildingCardMetaID { get; private set; } = MetaID.None;

    public string BuildingCardFriendlyID { get; private set; } = "";

    public BuildingCardDefinition? GetBuildingCardDefinition() =>
        CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(BuildingCardFriendlyID);
}
