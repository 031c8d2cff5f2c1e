/*
 * Keeps the height level of a cell and shows it, one HeightStep for each level. A real height is
 * stored in the height field and moves the whole cell, while a preview moves only the ground piece
 * and the markers within it. The player's changes run from RaiseGroundHeight or LowerGroundHeight
 * through ChangeGroundHeightLayout to ChangeGroundHeight, which queues a request and then has
 * SetGroundHeightRaw move the cell and end the preview.
 */
namespace Dravon;

public sealed partial class GridCell
{
    const float BounceSeconds = 0.5f;
    const float PreviewSeconds = 0.15f;
    const float ArrowsHeight = 0.05f;

    int height;
    /// <summary>
    /// The last glide of the ground piece, -1 before the first. The id outlives its tween, so a
    /// reader has to check that the tween still runs and still moves the current piece.
    /// </summary>
    int groundTweenID = -1;

    /// <summary>Sets the height while the level is built.</summary>
    public void SetGroundHeight(int level)
    {
        if (grid == null)
            return;

        if (level != height)
            Builder.OnGroundHeightChanged(Location);

        height = level;
        Transform.LocalPosition = Transform.LocalPosition with { Y = level * grid.Info.HeightStep };
    }

    /// <summary>Sets the height without asking anyone, and ends a preview.</summary>
    public void SetGroundHeightRaw(int level, bool animate)
    {
        if (grid == null)
            return;

        height = level;
        var place = Transform.LocalPosition with { Y = level * grid.Info.HeightStep };
        // A bounce still under way would go on moving the cell away from the place set below.
        Tween.CancelAll(Host);
        if (animate)
            Tween.Move(Host, place, BounceSeconds, local: true).Ease(Ease.OutBounce);
        else
            Transform.LocalPosition = place;

        // The cell itself has moved now, so the preview offset has to go. Otherwise a preview of
        // one level, once made real, would show the ground two levels up.
        PutBack(GroundObj);
        PutBack(MarkerObj);
        PutBack(PathMarkerObj);
        if (Host.Below("Arrows").Alive?.Transform.Alive is { } arrows)
            arrows.LocalPosition = arrows.LocalPosition with { Y = ArrowsHeight };
    }

    /// <summary>The player's change to one cell, which the server hears of.</summary>
    public void ChangeGroundHeight(int level, bool playSounds, bool animate)
    {
        // A locked cell or an unchanged level sends no request and plays no sound.
        if (!CanChangeHeight() || level == height)
            return;

        Builder.OnGroundHeightChanged(Location);
        // Filled in before SetGroundHeightRaw overwrites the height, or OldHeight would equal
        // NewHeight.
        var request = new LandscapingRequest
        {
            Row = Row,
            Column = Column,
            NewHeight = level,
            OldHeight = height,
            EditRBase = RBaseManager.Instance.EnteredRBase,
        };

        if (playSounds)
            Audio.Post(level > height ? "Hud/Structure/Tile_Raise" : "Hud/Structure/Tile_Lower", Host);
        LandscapingManager.Instance.AddRequest(request);
        SetGroundHeightRaw(level, animate);
    }

    /// <summary>The same for all cells of the building that covers this one: they rise and fall together.</summary>
    public void ChangeGroundHeightLayout(int level, bool animate)
    {
        if (ActiveCards?.GetBuildingCardAtLocation(Location) is not { } card)
        {
            ChangeGroundHeight(level, playSounds: true, animate);
            return;
        }

        var footprint = BuildingCardDefinition.Definition(card)?.Footprint(card.Location, card.GridA) ?? [];
        // Only the first cell makes a sound, so a large building is heard once. Locations without
        // a cell are skipped, and each cell still checks its own lock.
        for (var i = 0; i < footprint.Count; i++)
            Builder.GetGridCell(footprint[i]).Alive?.ChangeGroundHeight(level, playSounds: i == 0, animate);
    }

    /// <summary>Shows the ground at another height, while the cell stays at its own.</summary>
    public void SetGroundHeightTemporary(int level)
    {
        if (grid == null || GroundObj == null)
            return;

        if (level != height)
            Builder.OnGroundHeightChanged(Location);

        // Measured from the cell's own height: at height 2, level 3 lifts the parts by one step,
        // and level 2 brings them back to rest.
        var offset = Vector3.Up * ((level - height) * grid.Info.HeightStep);
        groundTweenID = Glide(GroundObj, offset).Id;
        if (MarkerObj != null)
            Glide(MarkerObj, offset);
        if (PathMarkerObj != null)
            Glide(PathMarkerObj, offset);
    }

    /// <param name="includeOffset">Whether a previewed height counts.</param>
    public int GetGroundHeight(bool includeOffset = false) => includeOffset && GroundObj != null && grid != null
        ? height + (int)MathF.Round(GroundObj.Transform.LocalPosition.Y / grid.Info.HeightStep)
        : height;

    /// <summary>Where the ground piece is, or where it is going.</summary>
    public Vector3 GetGroundLocalPosition()
    {
        if (GroundObj == null)
            return Vector3.Zero;

        // A running glide in an editor level counts as already arrived. The target is compared
        // because the id may belong to a piece that has since been replaced.
        return Builder.IsEditorLevel() && Tween.ById(groundTweenID) is { Running: true, IsLocalMove: true } move
            && move.Target == GroundObj
            ? move.To
            : GroundObj.Transform.LocalPosition;
    }

    public bool CanChangeHeight() => !Has(FlagsType.HeightLocked);

    /// <summary>
    /// HeightMax itself can be reached: the last raise starts one level below it.
    /// </summary>
    public bool CanRaiseGround() => CanChangeHeight() && grid != null && height < grid.Info.HeightMax;

    public bool CanLowerGround() => CanChangeHeight() && grid != null && height > grid.Info.HeightMin;

    public void RaiseGroundHeight()
    {
        if (CanRaiseGround())
            ChangeGroundHeightLayout(height + 1, animate: true);
    }

    public void LowerGroundHeight()
    {
        if (CanLowerGround())
            ChangeGroundHeightLayout(height - 1, animate: true);
    }

    /// <summary>
    /// Earlier tweens are cancelled so that two of them never pull the same part. The move is local
    /// because the offset is relative to the cell.
    /// </summary>
    static Tween Glide(SceneObject part, Vector3 to)
    {
        Tween.CancelAll(part);
        return Tween.Move(part, to, PreviewSeconds, local: true).Ease(Ease.OutQuint);
    }

    static void PutBack(SceneObject? part)
    {
        if (part == null)
            return;

        Tween.CancelAll(part);
        part.Transform.LocalPosition = Vector3.Zero;
    }
}
