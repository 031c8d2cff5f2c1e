namespace Dravon;

// What the selection draws on the island: its cells, its reach, the arrows that say it can be moved.
public sealed partial class UIGame
{
    public const string ArrowsName = "Arrows";

    const float ArrowsFadeSeconds = 0.2f;

    static readonly Colour SegmentColour = new(1, 1, 0);

    static Colour RangeColour => MetaConstsManager.MetaConsts.TurretRangeColour is [var r, var g, var b, var a]
        ? new Colour(r, g, b, a)
        : Colour.Red;

    /// <summary>The whole footprint, and the reach with it. It is drawn as valid whatever the caller says.</summary>
    public static void DisplayBuildingMarkers(
        bool show, bool fade, bool valid, MetaCard? card, BuildingCardDefinition? definition, GridCell? cell)
    {
        if (card == null || definition == null || cell.Alive?.Parent.Alive is not { } grid)
            return;

        foreach (var location in definition.Footprint(card.Location, card.GridA))
            DisplayBuildingHexMarkers(show, fade, valid: true, card, definition, grid.Cell(location));
    }

    /// <summary>One cell of a footprint, and the reach from there.</summary>
    public static void DisplayBuildingHexMarkers(
        bool show, bool fade, bool valid, MetaCard? card, BuildingCardDefinition? definition, GridCell? cell)
    {
        if (card == null || definition == null || cell == null)
            return;

        var hex = cell.Location.ToHex();
        var reaches = definition.Range >= 1;
        if (reaches && (valid || !show))
        {
            foreach (var reached in Hex.InnerOuterRing(hex, definition.InnerRange, definition.Range))
            {
                if (cell.Parent.Alive?.Cell(reached.ToGridLocation()).Alive is { } other && other.GroundObj != null)
                    Mark(other, show, RangeColour, fade && !show);
            }
        }

        Mark(cell, show, valid ? Colour.White : Colour.Red, fade);
        if (reaches && definition.FriendlyID.StartsWith(BuildingCardDefinition.FlakCannon, StringComparison.Ordinal))
            DisplayPierHexMarkers(hex, definition.InnerRange, definition.Range, valid && show);
    }

    /// <summary>Marks the piers whose landing lies within a ring.</summary>
    public static void DisplayPierHexMarkers(Hex cellHex, int innerRadius, int outerRadius, bool show)
    {
        foreach (var pier in Builder.Route?.Piers ?? [])
        {
            var distance = Hex.Distance(cellHex, pier.Location.GetNeighbour(pier.NeighbourIndex).ToHex());
            if (distance >= innerRadius && distance <= outerRadius)
                Builder.GetPierObjectByID(pier.ID).Alive?.Below("PIR_PierMarker").Alive?.Active = show;
        }
    }

    public static void HideBuildingArrows(GridCell? cell)
    {
        if (cell.Alive?.Host.Below(ArrowsName).Alive is not { } arrows)
            return;

        arrows.Name = $"{ArrowsName} (Old)";
        Fade(arrows, 1, 0).OnComplete(() => Destroy(arrows));
    }

    /// <param name="range">"Select", "HitGround" or "Appear".</param>
    public static void PlayBuildingEffect(SceneObject? building, string range)
    {
        if (building == null)
            return;

        var timeline = building.Below<BuildingTimelineHelper>().Alive ?? AttachTimeline(building);
        timeline.Alive?.PlayTimelineRange(range, force: true);
    }

    /// <summary>What stands on the cell hits the ground: it bounces, and dust rises all round it.</summary>
    /// <param name="card">Tells how much ground it covers.</param>
    public static void PlayLanding(GridCell cell, MetaCard? card)
    {
        var dust = GameResourceHolder.Instance.Alive?.GetReferencedPrefab("GEN_BuildingPlacement");
        var covered = BuildingCardDefinition.Definition(card)?.Footprint(cell.Location, card!.GridA) ?? [];
        foreach (var part in cell.Parent.Alive?.ExistingCells(covered) ?? [])
            Pooled.Show(dust, part.Transform.Position + part.GetGroundLocalPosition());
        PlayBuildingEffect(cell.BuildingObj, "HitGround");
    }

    /// <summary>The builders drop their timber.</summary>
    public static void BeginConstruction(GridCell cell, MetaCard card)
    {
        Audio.Post("Hud/Structure/Begin_Construction", cell.Host);
        PlayLanding(cell, card);
    }

    public void ShowLayout(bool show, bool fade)
    {
        if (SelectedGridCell.Alive is not { } cell)
            return;

        if (SelectedCard is not { } card)
        {
            Mark(cell, show, cell.CanBuildOn() ? Colour.White : Colour.Red, fade);
            return;
        }

        if (BuildingCardDefinition.Definition(card) is not { Layout: not null } definition)
            return;

        var anchor = cell.Parent.Alive?.Cell(card.Location);
        if (!show || !definition.Repositionable)
            HideBuildingArrows(anchor);
        else if (anchor != null && anchor.BuildingObj != null)
            ShowBuildingArrows(anchor.BuildingObj, card.Location, anchor, definition, card.GridA);
        DisplayBuildingMarkers(show, fade, valid: false, card, definition, anchor);
    }

    /// <summary>Clears the selected cell only, not the rest of a footprint.</summary>
    public void ClearLayout(bool fade)
    {
        HideBuildingArrows(SelectedGridCell);
        SelectedGridCell.Alive?.DisableMarker(fade);
    }

    public void ShowBuildingArrows(
        SceneObject building, GridLocation location, GridCell cell,
        BuildingCardDefinition selectedDefinition, int rotation)
    {
        var footprint = cell.Parent.Alive?.ExistingCells(selectedDefinition.Footprint(location, rotation)) ?? [];
        if (PlaceArrows(cell, building.Transform.LocalPosition, footprint, SelectedCard?.IID).Alive is { } arrows)
            Fade(arrows, 0, 1);
    }

    /// <param name="middle">Of the footprint, seen from its anchor.</param>
    /// <param name="building">It may go back to where it stands.</param>
    public SceneObject? PlaceArrows(GridCell anchor, Vector3 middle, List<GridCell> footprint, MetaID? building)
    {
        if (TemplateMovementArrows == null || anchor.Parent.Alive is not { } grid)
            return null;

        var arrows = TemplateMovementArrows.Copy(anchor.Host);
        arrows.Name = ArrowsName;
        arrows.Transform.LocalPosition = middle + Vector3.Up * 0.05f;

        var reach = footprint
            .Select(covered => Vector2.Distance(covered.Transform.Position.XZ, arrows.Transform.Position.XZ))
            .DefaultIfEmpty()
            .Max();
        var island = MissionManager.GetIslandCards();
        foreach (var arrow in arrows.Transform.Children())
        {
            arrow.LocalScale = new Vector3(2);
            arrow.LocalPosition = arrow.Up * (grid.Info.Radius + 1 + reach);

            // On the sea, on wild land, on a palm or under another building it would promise a place.
            arrow.Host.Active = grid.CellAt(arrow.Position).Alive?.IsFree(island, building) == true;
        }

        return arrows;
    }

    /// <summary>Whether the selected building would stand on free, level land with its anchor on that cell.</summary>
    public bool IsLayoutValid(GridCell gridCell)
    {
        if (SelectedCard is not { } card
            || BuildingCardDefinition.Definition(card) is not { Layout: not null } definition)
            return false;

        var level = gridCell.GetGroundHeight(false);
        return level >= 0 && definition.Footprint(gridCell.Location, card.GridA).All(location =>
            ProfileManager.Instance.GetBuildingCardFromLocation(location, ignoreCard: card) == null
            && gridCell.Parent.Alive?.Cell(location).Alive?.GetGroundHeight(false) == level);
    }

    public void ColourSegment(int segment, bool enable)
    {
        var centre = Builder.GridCenter;
        foreach (var location in centre.GetAllGridLocationsForSegment(segment, Builder.IslandRadius))
        {
            var colour = centre.IsLocationInSegment(location, segment, 0) ? SegmentColour : Colour.Red;
            if (Builder.GetGridCell(location).Alive is { } cell)
                Mark(cell, enable, colour, fade: false);
        }

        inactiveTime = 0;
    }

    static void Mark(GridCell cell, bool show, Colour colour, bool fade)
    {
        if (show)
            cell.EnableMarker(colour, fade);
        else
            cell.DisableMarker(fade);
    }

    static UIFader Fade(SceneObject arrows, float from, float to)
    {
        var fader = arrows.GetOrAdd<UIFader>();
        fader.SetMode(UIFader.Mode.MeshRenderer);
        fader.BeginFade(EasingFunctions.EaseType.CubicEaseOut, from, to, ArrowsFadeSeconds, delay: 0, refresh: true);
        return fader;
    }

    static BuildingTimelineHelper? AttachTimeline(SceneObject building)
    {
        if (GameResourceHolder.Instance.Alive?.GetReferencedPrefab("PF_BuildingTimeline").Alive is not { } template)
            return null;

        var timeline = template.Get<PoolObject>() != null
            ? SceneManager.ObjectPools?.Instantiate(template)
            : template.Copy();
        timeline.Alive?.Transform.SetParent(building.Transform, keepWorld: false);
        return timeline.Alive?.Get<BuildingTimelineHelper>();
    }
}
