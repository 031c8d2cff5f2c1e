/*
 * Holds the data of one placement and leads to the definition it builds on: BaseDefinition looks
 * BaseID up in the catalog on first use and keeps what it finds.
 */
namespace Dravon.Cards;

/// <summary>An obstacle on an island, which a builder can clear away.</summary>
public sealed class PlacementCardDefinition : CardDefinition
{
    /// <summary>What a placement becomes when it has been cleared.</summary>
    public const string Cleared = "placementNone";

    public string[]? RemoveCost;
    public string[]? RemoveReward;
    public int LevelUpTime;
    public string? Name;

    [RefersTo(NameKind.TextKey)]
    public string? GenericName;

    [RefersTo(NameKind.TextKey)]
    public string? Description;

    public string? BaseID;
    public string[]? TokenizedAssetPathALL;
    public string[]? TokenizedAssetPathALL_loMem;

    /// <summary>
    /// Stays null after a lookup that finds nothing, so the next call searches again.
    /// </summary>
    PlacementCardDefinition? baseDefinition;

    /// <summary>
    /// With a null or empty BaseID the definition is its own base; null comes back only when the
    /// catalog yields no placement for BaseID.
    /// </summary>
    public PlacementCardDefinition? BaseDefinition() =>
        baseDefinition ??= string.IsNullOrEmpty(BaseID)
            ? this
            : Catalog.CardDefinition<PlacementCardDefinition>(BaseID);

    public override void AfterRead()
    {
        PoolBaseStrings();
        Pool(ref Name);
        Pool(ref GenericName);
        Pool(ref Description);
        Pool(ref BaseID);
        Pool(TokenizedAssetPathALL);
        Pool(TokenizedAssetPathALL_loMem);
    }
}
