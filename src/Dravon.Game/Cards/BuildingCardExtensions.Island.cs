namespace Dravon;

public static partial class BuildingCardExtensions
{
    static readonly string[] Turrets = [BuildingCardDefinition.BuildingSubTypeTurret];

    static readonly string[] DefaultInfluenceTypes =
    [
        BuildingCardDefinition.BuildingSubTypeTurret, BuildingCardDefinition.BuildingSubTypeBooster,
        BuildingCardDefinition.BuildingSubTypeTroopBooster,
    ];

    extension(MetaCard card)
    {
        /// <summary>Repairs what the building has loaded, by the attributes of the island's owner.</summary>
        public void ValidateAttributesCard(IslandCards islandCards) =>
            card.ValidateAttributesCard(islandCards.Cards(CardTypes.Attribute) ?? [], Catalog);

        /// <summary>Whether any building of the same kind on the island in view lacks ammunition.</summary>
        public bool CanReArmMultiple() =>
            card.CanReArm() && card.BuildingIsPartialReloadType()
            && MissionManager.GetIslandCards()?.BuildingCardsByCommonBase(card).Any(gun => !gun.HasFullAmmo()) == true;

        /// <summary>Whether any gun on the island in view lacks ammunition.</summary>
        public bool CanReArmAll() =>
            BuildingsOf(MissionManager.GetIslandCards()).Any(gun => gun.BuildingIsReloadType() && !gun.HasFullAmmo());

        /// <summary>The island's guards for the headquarters; for other buildings what their boost brings.</summary>
        /// <param name="island">Null for the one in view.</param>
        public IReadOnlyList<string> ExtraAttributes(IslandCards? island = null) =>
            card.FID.Contains(BuildingCardDefinition.Headquarters)
                ? [.. (island ?? MissionManager.GetIslandCards())?.MetaTroopList ?? []]
                : card.ProxyAttributes();

        public List<string> CombinedAttributes() => [.. card.AssignedFIDs ?? [], .. card.ExtraAttributes()];

        public Dictionary<string, int> ExtraAttributesMap(IslandCards? island = null) =>
            card.ExtraAttributes(island).CountBy(id => id).ToDictionary();

        /// <summary>Whether this building reaches the cell where the squad of the present route lands.</summary>
        public bool BuildingInPierRadius()
        {
            var routes = LevelBuilder.Instance.Route;
            return routes?.CurrentRoute is { } route && routes.GetPierInfoByID(route.PierID) is { } pier
                && BuildingCardDefinition.Definition(card)?.Reaches(
                    card.Location,
                    pier.Location.GetNeighbour(pier.NeighbourIndex)) == true;
        }

        /// <summary>The anchors of the turrets that cover this building.</summary>
        public List<GridLocation> GetAttackingCells(IslandCards islandCards) =>
            card.GetAttackingCells(BuildingsOf(islandCards));

        public List<GridLocation> GetAttackingCells(IEnumerable<MetaCard> buildings) =>
            CellsOfOthers(card, buildings, Turrets, card.BuildingInAttackRadius);

        /// <summary>The anchors of the turrets and boosters that reach this building, or guard the landing.</summary>
        public List<GridLocation> GetInfluenceCells(IslandCards islandCards) =>
            CellsOfOthers(
                card,
                BuildingsOf(islandCards),
                DefaultInfluenceTypes,
                other =>
                    card.BuildingInAttackRadius(other)
                        || (other.FID.HasPrefix(BuildingCardDefinition.FlakCannon) && other.BuildingInPierRadius()));
    }

    static MetaCard[] BuildingsOf(IslandCards? islandCards) => islandCards?.Cards(CardTypes.Building) ?? [];

    static List<GridLocation> CellsOfOthers(
        MetaCard card, IEnumerable<MetaCard> buildings, string[] subTypes, Func<MetaCard, bool> actsOnIt) =>
    [
        .. buildings
            .Where(other => other.IID != card.IID && IsOf(other, subTypes) && actsOnIt(other))
            .Select(other => other.Location),
    ];
}
