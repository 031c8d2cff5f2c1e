namespace Dravon;

// Narrows or widens the view towards a group of targets. It rests unless somebody drives it in each step.
public sealed partial class CameraManager
{
    const float ZoomFOVMin = 70;
    const float ZoomBlendRate = 3, ZoomPauseMaxTime = 0.5f;
    const float FullZoom = 0.99f;

    /// <summary>A shot keeps the zoom wanted for so long.</summary>
    const float RecentShot = 0.5f;

    readonly LookAtHandler zoomLookAtHandler = new();
    bool zooming;
    float zoomBlend, zoomPauseTimer, zoomFOV;
    Vector3 zoomTargetPos;
    float zoomTargetRadius, zoomTargetRadiusVertical;

    /// <summary>Where the last touch began.</summary>
    Vector3 vMousePos;

    /// <summary>Every mode that drives the game's camera begins without zoom.</summary>
    public void InitialiseCommon()
    {
        (zooming, zoomTargetPos) = (false, Vector3.Zero);
        zoomBlend = zoomPauseTimer = zoomFOV = zoomTargetRadius = 0;
        zoomLookAtHandler.Initialise();
    }

    public bool IsZoomingIn() => zooming && zoomBlend < FullZoom;

    public bool IsFullyZoomedIn() => zooming && zoomBlend > FullZoom;

    public AIBrain? GetLeadHeroBrain() => SquadController.Instance.GetActiveSquadMember().Alive?.AiBrain.Alive;

    /// <summary>The middle of the members who are in the scene.</summary>
    public void GetCrewCentroid(out Vector3 centre, out int count)
    {
        (centre, count) = (Vector3.Zero, 0);
        foreach (var member in SquadController.Instance.GetSquad())
        {
            if (member != null && member.Host.Active)
                (centre, count) = (centre + member.Transform.Position, count + 1);
        }

        centre /= Math.Max(count, 1);
    }

    /// <summary>Zooms towards the defenders, or towards their building while there are none.</summary>
    public void UpdateZooming2(AIBrain? mainBrain, Vector3 normalTargetPos)
    {
        zoomLookAtHandler.LookAtTargetPos = normalTargetPos;
        if (Combat.GetActiveBuilding(nullIfDestroyed: true).Alive is { Destroying: false } building
            && !HUD_3DPressHandling.MouseOverButton())
            LookAtDefence(building);

        zoomLookAtHandler.Update();
        zoomLookAtHandler.Disable();
        (zooming, zoomBlend) = (true, zoomLookAtHandler.LookAt.Fade);
        TakeZoomTarget(zoomLookAtHandler);
    }

    /// <summary>Zooms while the player fires at something, and for a moment after.</summary>
    public void UpdateZooming(AIBrain? mainBrain)
    {
        var aim = mainBrain.Alive?.GetRouteHandler()?.LookAt2;
        if (aim is { OverrideThisFrame: true } && !HUD_3DPressHandling.MouseOverButton()
            && mainBrain!.GetSquadFireALM() is { Mode: ALM_SquadFire.SquadFireMode.Fire } fire
            && fire.TimeSinceLastFire < RecentShot
            && Combat.GetActiveBuilding(nullIfDestroyed: true).Alive?.Destroying != true)
        {
            (zooming, zoomPauseTimer) = (true, ZoomPauseMaxTime);
            NoteTouch();
        }
        else
        {
            zooming = zoomPauseTimer > 0;
            zoomPauseTimer -= Clock.Delta;
        }

        zoomBlend = Maths.MoveTowards(zoomBlend, zooming ? 1 : 0, ZoomBlendRate * Clock.Delta);
        if (zooming && aim != null)
            TakeZoomTarget(aim);
    }

    /// <summary>Changes the angle of view and moves the camera so that the target keeps its size.</summary>
    public void UpdateCameraTransformMaintainFOVTest(
        Camera camera, Vector3 pos, Vector3 target, float normalFOV, float targetFOV, bool canZoom, bool limitFOV)
    {
        var (frame, offset) = (Quaternion.Look((target - pos).Flat), CameraMode_FollowRoute.Offset);
        if (canZoom)
            targetFOV = Zoomed(normalFOV, pos + frame * offset, zoomTargetRadius);
        if (limitFOV)
            targetFOV = Maths.Clamp(targetFOV, FovMin, FovMax);

        offset.Z *= MathF.Tan(normalFOV * Maths.DegToRad / 2) / MathF.Tan(targetFOV * Maths.DegToRad / 2);
        camera.Transform.Position = pos + frame * offset;
        camera.Transform.LookAt(target);
        (camera.FieldOfView, camera.Near) = (targetFOV, NearPlane);
        CorrectScreenSpaceLookAt(camera);
    }

    /// <summary>While it zooms in, turns the camera so that what was in the middle comes under the finger.</summary>
    public void CorrectScreenSpaceLookAt(Camera camera)
    {
        NoteTouch();
        if (IsZoomingIn())
            camera.Transform.Rotation =
                Quaternion.Look(camera.ScreenRay(new Vector2(Window.Width, Window.Height) - vMousePos.XY).Direction);
    }

    float Zoomed(float fov, Vector3 pos, float radius)
    {
        if (zooming)
            zoomFOV = MathF.Max(EnemyTargetGroup.GetRequiredZoomFOV(pos, zoomTargetPos, radius), ZoomFOVMin);
        return Maths.Lerp(fov, zoomFOV, zoomBlend);
    }

    void NoteTouch()
    {
        if (InputManager.TouchBegan(0))
            vMousePos = InputManager.TouchPosition(0);
    }

    void TakeZoomTarget(LookAtHandler handler)
    {
        handler.BlendTargets(out zoomTargetPos);
        handler.BlendRadii(out zoomTargetRadius, out zoomTargetRadiusVertical);
    }

    void LookAtDefence(BuildingController building)
    {
        building.GetLookAtTargetInfo(out var buildingPos, out var buildingRadius, out var buildingID);
        var (centre, radii, id) = Defenders();
        if (id == 0)
        {
            (centre, radii, id) = (buildingPos, new Vector2(buildingRadius), buildingID);
        }
        else if (buildingID != 0 && building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeWall)
        {
            // A wall is shot at itself, so it has to stay in the picture with those who defend it.
            var both = new Box(centre, new Vector3(radii.X));
            both.Enclose(new Box(buildingPos, new Vector3(buildingRadius)));
            (centre, radii, id) = (both.Center, new Vector2(both.Extents.Length()), id | buildingID);
        }

        if (id != 0)
            zoomLookAtHandler.UpdateOverride(centre, radii.X, radii.Y, id);
    }

    /// <summary>The whole group, drawn towards the one among them who has the camera's attention.</summary>
    static (Vector3 Centre, Vector2 Radii, int ID) Defenders()
    {
        if (EnemyTargetManager.Instance.GetEnemyTargetGroup(EnemyTargetManager.Loyalty.Defender) is not { } group)
            return default;

        var radii = new Vector2(group.GroupTargetRadius, group.GroupTargetRadiusVertical);
        if (!group.GetBestEnemyBounds(out var best, out var id, out var weight))
            return (group.GroupTargetPos, radii, group.GroupTargetID);

        weight = group.GroupTargetID == 0 ? 1 : weight;
        return (
            Vector3.LerpClamped(group.GroupTargetPos, best.Center, weight),
            Vector2.LerpClamped(radii, Vector2.Abs(best.Extents.XY), weight),
            id);
    }
}
