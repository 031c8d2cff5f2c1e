using System.Diagnostics.CodeAnalysis;

namespace Dravon;

/// <summary>One hexagon of an island, with its ground and whatever stands on it.</summary>
/// <remarks>Cells are equal when their locations are.</remarks>
public sealed partial class GridCell : Script
{
    [Flags]
    public enum FlagsType
    {
        None = 0,
        PathBuilding = 1,
        PathWall = 2,
        PathHQ = 4,
        HeightLocked = 8,

        /// <summary>Closed to the path search while a route is being made.</summary>
        TempBlocked = 16,

        /// <summary>Does not count when the island is measured.</summary>
        BoundsIgnore = 32,
    }

    const string LavaGroundCode = "B01";
    const float ForbiddingCost = 1000;

    Grid? grid;
    string groundCode = "";
    string? routeGroundCode;

    public GridLocation Location { get; private set; }

    public int Row => Location.Row;

    public int Column => Location.Column;

    public Grid? Parent => grid;

    [Runtime] public FlagsType Flags { get; set; }

    public SceneObject CellObj => Host;

    [Runtime] public SceneObject? GroundObj { get; set; }

    [Runtime] public float PathCostExtra { get; set; }

    /// <summary>Whether touches can find the cell.</summary>
    public bool EditorCollision { get; private set; }

    public bool HasGround => GetGroundCode().Length > 0 && GroundObj != null;

    static LevelBuilder Builder => LevelBuilder.Instance;

    static IslandCards? ActiveCards => MissionManager.GetIslandCards();

    public static bool operator ==(GridCell? a, GridCell? b) => (a.Alive, b.Alive) switch
    {
        ({ } first, { } second) => first.Location == second.Location,
        (null, null) => true,
        _ => false,
    };

    public static bool operator !=(GridCell? a, GridCell? b) => !(a == b);

    /// <summary>The cell that an object belongs to.</summary>
    public static GridCell? GetGridCell(SceneObject? obj) => obj.Alive?.Above<GridCell>();

    public override bool Equals([NotNullWhen(true)] object? obj) => obj is GridCell other && Location == other.Location;

    public override int GetHashCode() => Row ^ Column;

    public bool Has(FlagsType flag) => (Flags & flag) != 0;

    /// <summary>The code that a route has put on the cell, even an empty one, or else its own.</summary>
    public string GetGroundCode() => routeGroundCode ?? groundCode;

    public void SetGroundCode(string code) => groundCode = code;

    public string? GetRouteGroundCode() => routeGroundCode;

    public void SetRouteGroundCode(string? code) => routeGroundCode = code;

    /// <summary>What the path search pays for entering the cell.</summary>
    public float PathTraversalCost()
    {
        if (Builder.RouteSettings is not { } settings)
            return 0;
        if (Has(FlagsType.TempBlocked))
            return ForbiddingCost;
        if (!Has(FlagsType.PathBuilding))
            return settings.PathCostGround + PathCostExtra;
        if (Has(FlagsType.PathHQ) && grid != null && grid.Info.PathFindingAvoidHQ)
            return ForbiddingCost;

        return (Has(FlagsType.PathWall) ? settings.PathCostWall : settings.PathCostBuilding) + PathCostExtra;
    }

    public bool PathBlocked() =>
        !Host.Active
        || Has(FlagsType.TempBlocked)
        || !HasGround
        || (GetGroundCode() == LavaGroundCode && (grid == null || grid.Info.PathFindingLavaBlocking));

    public bool CanBuildOn() => Builder.FindKitPieceGround(GetGroundCode()) is { CanBuildOn: true };

    public void Show(bool show) => Helper.SetChildrenActive(Transform, show);

    public void ReleaseGround()
    {
        Pooled.Release(GroundObj);
        GroundObj = null;
    }

    internal void Join(Grid owner, GridLocation location, bool editorCollision) =>
        (grid, Location, EditorCollision) = (owner, location, editorCollision);

    /// <summary>The cells that exist of a building with its anchor here.</summary>
    List<GridCell> CellsUnder(BuildingCardDefinition definition, int rotation) =>
        grid.Alive?.ExistingCells(definition.Footprint(Location, rotation)) ?? [];
}
