namespace Dravon;

// The camera over the sea, the signs in its picture, and what a touch is on.
public sealed partial class MenuMode_Archipelago
{
    const float Nearest = 10, Farthest = 35, OpeningDistance = 12.5f, Pitch = 50, FieldOfView = 64;
    const float MostStray = 2, RayLength = 10000;

    /// <summary>Below it nobody could read the names on a small screen.</summary>
    const float LeastSignScale = 0.55f;

    const float SecondsBetweenLooks = 0.5f;

    /// <summary>The map opens from so much further away, and the eye sinks to where the player had left it.</summary>
    const float OpeningRise = 7.5f;

    /// <summary>Who zooms right out sees the open sea and so much around it, and not a carpet of clouds.</summary>
    const float CloudsAround = 10;

    Camera mapCamera = null!;
    IslandCamera view = null!;

    /// <summary>The middles of the cells that are open or in reach.</summary>
    Vector3[] known = [];

    /// <summary>The view for which the signs have been placed, and when.</summary>
    (Vector3, Quaternion, Size, UIPlotBase?) signsPlacedFor;

    double signsPlacedAt;
    bool touched;
    UIPlotBase? pressedPlot;
    UIButton? pressedButton;

    /// <summary>Neither a popup nor a touch comes between the greetings.</summary>
    bool IsFree => !TransitionOutActive
        && MenuController.Instance.RawLogicMode<MenuMode_MainMenu>() is not { InProcessingOverlay: true };

    /// <summary>Has that place in the middle of the picture.</summary>
    public void LookAt(Vector3 place)
    {
        view.LookAt(place);
        PlaceSigns(); // what a plot says appears where it is seen
    }

    float OpenSeaWidth()
    {
        var open = uiScene.Need<ArchGrid>("Grid").Cells.Where(cell => cell.IsUncovered).ToList();
        return open.Max(cell => cell.Transform.Position.X) - open.Min(cell => cell.Transform.Position.X);
    }

    void TakeCamera()
    {
        mapCamera = MenuController.GetMap3DCamera()!;
        (mapCamera.FieldOfView, mapCamera.Near, mapCamera.Far) = (FieldOfView, 1, 200);
        view.Show(mapCamera, OpeningRise);
    }

    /// <summary>
    /// The middle of the picture stays over what is open or in reach. Who was led to an island under the clouds strays no
    /// further than that.
    /// </summary>
    IslandView KeepOverSea(IslandView strayed)
    {
        var (shown, nearest) = (view.Shown.Focus, NearestKnown(strayed.Focus));
        return strayed.Within(MathF.Max(MostStray, Vector3.Distance(shown, NearestKnown(shown))), nearest);
    }

    Vector3 NearestKnown(Vector3 place)
    {
        var nearest = known[0];
        foreach (var cell in known)
        {
            if (Vector3.DistanceSquared(cell, place) < Vector3.DistanceSquared(nearest, place))
                nearest = cell;
        }

        return nearest;
    }

    /// <summary>The signs take touches for the map; any other control keeps them from it.</summary>
    bool IsOpenAt(Vector2 screenPoint) =>
        IsFree && (UIRoot.FindControlAt(screenPoint).Alive?.Transform.IsBelow(uiRoot.Transform) ?? true);

    void UpdateTouches()
    {
        var before = touched;
        touched = InputManager.TouchCount > 0;
        if (touched && !before)
            BeginTouch(InputManager.TouchPosition(0).XY);

        view.Step();
        if (view.IsDragged || UIRoot.IsModalActive())
            OnMoveMap();
        if (!touched && before)
            OnReleaseMap();
    }

    void BeginTouch(Vector2 position)
    {
        if (UIRoot.IsModalActive() || !UIManager.Instance.ProcessControlEvents || !Press.IsMeant || !IsOpenAt(position))
            return;

        view.Take();
        if (InputManager.TouchCount == 1)
            OnClickMap(position);
    }

    /// <summary>
    /// What is afloat comes first: the sign of the island before it may hide it, and is large enough to be met elsewhere.
    /// Then come the signs, what stands on the map, and the water of its cell.
    /// </summary>
    void OnClickMap(Vector2 position)
    {
        OnMoveMap();
        var ray = mapCamera.ScreenRay(position);
        var standing = Hit<UIPlotBase>(Layers.User_UI3D);
        pressedButton = standing is UIPlotFind ? null : UIRoot.FindControlAt(position).Alive as UIButton;
        pressedPlot = pressedButton != null
            ? Plots.FirstOrDefault(
                plot => plot.GetUIRoot().Alive is { } sign && pressedButton.Transform.IsBelow(sign.Transform))
            : standing.Alive ?? Hit<ArchGridCell>(Layers.User_GridCell).Alive?.PlotAvailable;
        pressedPlot.Alive?.OnClick(pressedButton);

        T? Hit<T>(Layers layer) where T : class =>
            Physics.Ray(ray, RayLength, 1 << (int)layer, out var hit) ? hit.Collider.Host.Above<T>() : null;
    }

    /// <summary>The press will not become a tap.</summary>
    void OnMoveMap()
    {
        pressedPlot.Alive?.OnLeave(pressedButton);
        pressedPlot = null;
    }

    void OnReleaseMap()
    {
        var plot = pressedPlot;
        pressedPlot = null;
        plot.Alive?.OnRelease(pressedButton);
    }

    /// <summary>While nothing moves, only a look now and then tells whether something has come to lie over the signs.</summary>
    void PlaceSigns()
    {
        var eye = mapCamera.Transform;
        var now = (eye.Position, eye.Rotation, UIManager.AspectCorrecUIReferenceSize, pressedPlot);
        if (now == signsPlacedFor && !signRoom.IsMoving && Clock.UnscaledNow < signsPlacedAt + SecondsBetweenLooks)
            return;

        (signsPlacedFor, signsPlacedAt) = (now, Clock.UnscaledNow);
        signRoom.Clear(signs, view.Own.Distance);
        foreach (var plot in nearestPlots)
        {
            if (plot.Alive is not { Host.Active: true })
                continue;

            var distance = Vector3.Distance(plot.Transform.Position, eye.Position);
            plot.SetButtonPerspectiveScale(MathF.Max(LeastSignScale, 0.8f - 0.01f * distance));
            plot.UpdateRotationScale(mapCamera, UIManager.AspectCorrecUIReferenceSize, signRoom);
        }

        ShareRoom(SignRank.Carrier);
        ShareRoom(SignRank.Words);
        ShareRoom(SignRank.Prize);
        signRoom.TakeButtons(signs);
        ShareRoom(SignRank.Price);
        ShareRoom(SignRank.Won);
    }

    /// <summary>Who had room keeps it, or signs would come and go in turns while the map moves.</summary>
    void ShareRoom(SignRank rank)
    {
        foreach (var hadRoom in (ReadOnlySpan<bool>)[true, false])
        {
            foreach (var plot in nearestPlots)
            {
                if (plot.Alive is { Host.Active: true, IsInPicture: true } && plot.HadRoom == hadRoom)
                    plot.ShareRoom(signRoom, rank);
            }
        }
    }

    /// <summary>With its prize below the counters, and also once the map has sunk to where it opens.</summary>
    bool IsWellSeen(Vector3 place) =>
        mapCamera.WorldToViewport(place) is { X: > 0.2f and < 0.8f, Y: > 0.25f and < 0.68f, Z: > 0 };
}
