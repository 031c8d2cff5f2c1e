namespace Dravon;

// Where a picked building is put before the player moves it.
public abstract partial class UIBuildDialogBase
{
    /// <summary>For each cell that is taken or cannot be built on. No distance from the view weighs as much.</summary>
    const int BlockedScore = 1000, FarthestScore = 900;

    /// <summary>For guards and guns that no raider would meet. No distance in view weighs as much.</summary>
    const int IdleScore = 100;

    /// <summary>For places behind higher land. Few in plain view are as far from its middle.</summary>
    const int HiddenScore = 50;

    /// <summary>
    /// Near the empty cell that is selected, or else level and near the middle of the view, and where a guard or gun
    /// meets raiders.
    /// </summary>
    /// <returns>Null if no footprint lies wholly on open land beside the other buildings.</returns>
    public static GridCell? FindBuildingPlot(IslandCards islandCards, BuildingCardDefinition definition)
    {
        var builder = LevelBuilder.Instance;
        var isDefence = definition.BuildingType == BuildingCardDefinition.BuildingTypeDefence;
        var furthest = definition.FurthestFromRoute();
        var paths = builder.GetGrid!.AllCells.Where(cell => cell.GetRouteGroundCode() != null).ToList();
        List<GridLocation> candidates =
        [
            .. builder.GetUnlockedSegments(MapEditorManager.Instance.EditorIslandCards(refresh: true))
                .SelectMany(segment => builder.GridCenter.GetAllGridLocationsForSegment(segment, builder.IslandRadius))
                .Except(
                    islandCards.Buildings.Where(card => !card.GetRemoved()).SelectMany(card => card.GridLocations())),
        ];
        var open = candidates.ToHashSet();

        return candidates
            .Select(location => definition.Footprint(location, 0))
            .Where(open.IsSupersetOf)
            .Select(footprint => footprint.ConvertAll(builder.GetGridCell))
            .Where(cells => cells.Count > 0 && cells.TrueForAll(cell => cell != null))
            .MinBy(cells => ScorePlot(cells!, isIdle: isDefence && !MeetsRaiders(cells!)))?[0];

        bool MeetsRaiders(List<GridCell> cells) =>
            cells.Exists(cell => paths.Exists(step => step.Location.DistanceTo(cell.Location) <= furthest));
    }

    /// <summary>For the panel's building. Without one the player is told.</summary>
    protected static GridCell? PlotFor(UIBuildPanelBase panel, IslandCards islandCards)
    {
        var plot = FindBuildingPlot(islandCards, panel.Def!);
        if (plot == null)
            TellNoRoom(panel.GetUIButton()!);
        return plot;
    }

    internal static void TellNoRoom(UIElement button) =>
        ModalToolTipDialog.ShowTip(button, TextManager.Msg("TOOLTIP_NoPlot"));

    /// <param name="cells">The footprint, its anchor first.</param>
    /// <returns>Lower is better.</returns>
    static int ScorePlot(List<GridCell> cells, bool isIdle)
    {
        var (anchor, view) = (cells[0], UIGame.Instance);
        var score = BlockedScore * cells.Count(
            cell => cell.BuildingObj != null || cell.PlacementObj != null || !cell.CanBuildOn());
        if (view.SelectedGridCell != null && UIGame.SelectedCard == null)
            return score + view.SelectedGridCell.Location.DistanceTo(anchor.Location);

        if (isIdle)
            score += IdleScore;

        score += cells.Sum(cell => Math.Abs(cell.GetGroundHeight() - anchor.GetGroundHeight()));
        return view.Camera3D == null ? score : score + OffTheLineOfSight(view.Camera3D.Transform, anchor);
    }

    /// <returns>About three for each cell's radius.</returns>
    static int OffTheLineOfSight(Transform eye, GridCell cell)
    {
        var way = cell.Transform.Position - eye.Position;
        var ahead = Vector3.Dot(eye.Forward, way.Normalized);
        if (ahead <= 0)
            return FarthestScore;

        var hidden = cell.Parent!.GroundAlong(new Ray(eye.Position, way)) != cell ? HiddenScore : 0;
        var aside = MathF.Tan(MathF.Acos(MathF.Min(ahead, 1))) * way.Length() / cell.Parent.Info.Radius * 3;
        return (int)MathF.Min(MathF.Round(aside) + hidden, FarthestScore);
    }
}
