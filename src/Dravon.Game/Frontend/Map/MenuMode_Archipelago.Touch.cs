namespace Dravon;

// One finger taps or pans, two zoom and turn. Each feeds a speed that dies down, so the map glides on.
public sealed partial class MenuMode_Archipelago
{
    // In reference pixels.
    const float LeastGlide = 5;

    const float NewSpeedWeight = 0.4f, ZoomPerPixel = 0.0006f, Inertia = 0.9f;
    const float NearestDistance = 10, FarthestDistance = 35, Pitch = 50, FieldOfView = 64;
    /// <summary>Below it nobody could read the names on a small screen.</summary>
    const float LeastSignScale = 0.55f;

    const float PanMin = -13, PanMax = 29, RayLength = 10000;

    /// <summary>The map opens from so much higher and sinks to where the player left it, with the speed of a pinch.</summary>
    const float OpeningRise = 0.3f;

    Camera mapCamera = null!;
    Transform lookAtTransform = null!;
    WheelPinch? wheel;

    Vector2 panDelta;
    float scaleDeltaX, angleDelta, camRotation;

    /// <summary>1 is nearest, 0 farthest. Fingers can push it beyond, and it springs back.</summary>
    float camHeight = 0.9f;

    /// <summary>The fingers as they were in the last step; null while there are none.</summary>
    Fingers? held;

    Vector2 touchStart;
    bool touchIsOurs, dragging;
    UIPlotBase? pressedPlot;
    UIButton? pressedButton;

    void TakeCamera()
    {
        mapCamera = MenuController.GetMap3DCamera()!;
        (mapCamera.FieldOfView, mapCamera.Near, mapCamera.Far) = (FieldOfView, 1, 200);
        lookAtTransform = uiScene.Need("LookAt").Transform;
        wheel ??= new(IsOpenAt);

        camHeight -= OpeningRise;
        scaleDeltaX += OpeningRise * UIManager.DefinitionScalar / 2 * (1 - Inertia) / Inertia;
    }

    /// <summary>The signs take touches for the map; any other control keeps them from it.</summary>
    bool IsOpenAt(Vector2 screenPoint) =>
        !UIRoot.IsModalActive()
            && (UIRoot.FindControlAt(screenPoint).Alive?.Transform.IsBelow(uiRoot.Transform) ?? true);

    void UpdateTouches(bool free)
    {
        var pinched = wheel!.Offer();
        var before = held;
        held = Fingers.Read();
        if (held is not { } now)
        {
            if (before != null)
                EndTouch();
        }
        else if (before is not { } last)
        {
            touchIsOurs = free && UIManager.Instance.ProcessControlEvents
                && (pinched || (IsOpenAt(now.Middle) && Press.IsMeant));
            (touchStart, dragging) = (now.Middle, false);
            if (touchIsOurs && now.Count == 1)
                OnClickMap(now.Middle);
        }
        else if (touchIsOurs && now.Count == last.Count && now.IDs == last.IDs)
        {
            Follow(last, now);
        }
    }

    void EndTouch()
    {
        if (panDelta.Length() < LeastGlide * UIManager.DefinitionScalar)
            panDelta = Vector2.Zero;

        if (UIRoot.IsModalActive())
            OnMoveMap();
        else
            OnReleaseMap();
    }

    void Follow(Fingers last, Fingers now)
    {
        if (now.Count == 2)
        {
            var turn = QOR.Math.MakeAngleBiPolar(now.Angle - last.Angle) * Maths.RadToDeg;
            scaleDeltaX = (1 - NewSpeedWeight) * scaleDeltaX + (now.Span.Length() - last.Span.Length()) * ZoomPerPixel;
            angleDelta = float.Lerp(angleDelta, turn, NewSpeedWeight);
        }

        dragging |= now.Count > 1
            || Vector2.Distance(now.Middle, touchStart) > UIRoot.TremblingDistance;
        if (!dragging)
            return;

        panDelta = Vector2.Lerp(panDelta, now.Middle - last.Middle, NewSpeedWeight);
        OnMoveMap();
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

    void UpdateMapCamera()
    {
        (panDelta, scaleDeltaX, angleDelta) = (panDelta * Inertia, scaleDeltaX * Inertia, angleDelta * Inertia);
        if (camHeight is < 0 or > 1)
            scaleDeltaX = (scaleDeltaX - 0.5f * (camHeight - Maths.Clamp01(camHeight))) * 0.2f;

        var scalar = UIManager.DefinitionScalar;
        camHeight += scaleDeltaX / scalar * 2;
        camRotation += angleDelta;

        // At rest the camera looks down the z axis, against its direction.
        var heading = Quaternion.Euler(0, camRotation + 180, 0);
        var unitsPerPixel = ((1 - camHeight) * 0.025f + 0.012f) / scalar;
        var focus = lookAtTransform.Position - heading * new Vector3(panDelta.X, 0, panDelta.Y) * unitsPerPixel;
        focus = new(Math.Clamp(focus.X, PanMin, PanMax), focus.Y, Math.Clamp(focus.Z, PanMin, PanMax));
        lookAtTransform.Position = focus;

        var eye = mapCamera.Transform;
        eye.Rotation = Quaternion.Euler(Pitch, camRotation + 180, 0);
        eye.Position = focus - eye.Forward * float.Lerp(FarthestDistance, NearestDistance, camHeight);

        signRoom.Clear(signs);
        for (var rank = 0; rank <= UIPlotBase.LastSignRank; rank++)
            PlaceSigns(rank);
    }

    /// <summary>With its prize below the counters, and also once the map has sunk to where it opens.</summary>
    bool IsWellSeen(Vector3 place) =>
        mapCamera.WorldToViewport(place) is { X: > 0.2f and < 0.8f, Y: > 0.25f and < 0.68f, Z: > 0 };

    void PlaceSigns(int rank)
    {
        foreach (var plot in plotUIs.Values)
        {
            if (plot == null || plot.SignRank != rank)
                continue;

            var distance = Vector3.Distance(plot.Transform.Position, mapCamera.Transform.Position);
            plot.SetButtonPerspectiveScale(MathF.Max(LeastSignScale, 0.8f - 0.01f * distance));
            plot.UpdateRotationScale(mapCamera, UIManager.AspectCorrecUIReferenceSize);
            plot.ShareRoom(signRoom);
        }
    }

    /// <param name="Span">From the second finger to the first.</param>
    readonly record struct Fingers(int Count, (int, int) IDs, Vector2 Middle, Vector2 Span)
    {
        public float Angle => MathF.Atan2(Span.Y, Span.X);

        public static Fingers? Read()
        {
            var count = InputManager.TouchCount;
            if (count == 0)
                return null;

            var other = Math.Min(count - 1, 1);
            var (first, second) = (InputManager.TouchPosition(0).XY, InputManager.TouchPosition(other).XY);
            return new(
                count, (InputManager.FingerID(0), InputManager.FingerID(other)), (first + second) / 2, first - second);
        }
    }
}
