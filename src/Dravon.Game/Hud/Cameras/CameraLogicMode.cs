using static Dravon.CameraManager;
using static Dravon.DravonGameController;

namespace Dravon;

/// <summary>One mode of the <see cref="CameraManager"/>. It composes its pose in the late step.</summary>
public abstract class CameraLogicMode(CameraManager cm) : LogicMode
{
    protected CameraManager Cm => cm;

    protected static DravonGameController Combat => DravonGameController.Instance;

    protected void ShowGameView()
    {
        cm.LevelCamera_mainView.Alive?.Host.Active = false;
        cm.LevelCamera_gameView.Alive?.Host.Active = true;
    }

    protected void HideGameView() => cm.LevelCamera_gameView.Alive?.Host.Active = false;
}

/// <summary>There is no camera.</summary>
public sealed class CameraMode_None(CameraManager cm) : CameraLogicMode(cm);

/// <summary>The view of the base moves its own camera, once that has glided back from a cut scene.</summary>
public sealed class CameraMode_Editor(CameraManager cm) : CameraLogicMode(cm)
{
    public const float ReturnTime = 1;

    Vector3 originalPos;
    Quaternion originalRot = Quaternion.Identity;
    float originalFOV = 60;

    public override void Begin(int previousMode)
    {
        Cm.UpdateEditorCamera();
        if (previousMode != (int)CameraMode.Proxy || Cm.EditorCamera.Alive is not { } camera)
            return;

        (originalPos, originalRot, originalFOV) =
            (camera.Transform.Position, camera.Transform.Rotation, camera.FieldOfView);
        Cm.SwingAroundIsland();
    }

    public override void LateUpdate()
    {
        Cm.UpdateEditorCamera();
        if (Cm.IsBlendingBetweenModes())
            Cm.SetCameraSettings(originalPos, originalRot, originalFOV);
        else
            Cm.ResetCameraSettings();
    }
}

/// <summary>The camera travels low along the route.</summary>
public sealed class CameraMode_FollowRoute(CameraManager cm) : CameraLogicMode(cm)
{
    public const float FieldOfView = 60;

    public static readonly Vector3 Offset = new(0, 5.5f, -5.55f);

    const float HeadRoom = 4;

    /// <summary>Metres per second: between two roofs the camera stays up.</summary>
    const float SinkSpeed = 12;

    float clearance, rise;

    public override void Begin(int previousMode)
    {
        clearance = rise = 0;
        Cm.InitialiseCommon();
        ShowGameView();
        Cm.ActivateCameraSettingsBlend(MetaConstsManager.MetaConsts.BuildingFocusBlendOutTime);
        Audio.Group("Group_SfxVehs").Stop();
    }

    public override void Update() => Cm.BlockingCellsSetActive(true);

    public override void LateUpdate()
    {
        Combat.CameraRouteHandler.UpdateRouteForCamera(out var location);
        var middle = (location.Pos + location.Target) / 2;
        Climb(location.Pos, middle);
        Cm.UpdateLaggedPosition(location.Pos, middle);
        Cm.GetLaggedPosition(out var pos, out var target);
        ApplyCameraOffset(ref pos, ref target, Offset, Vector3.Zero);
        var up = Vector3.Up * rise;
        Cm.SetCameraSettings(pos + up, target + up, FieldOfView);
    }

    public override void End(int nextMode) => HideGameView();

    /// <summary>The camera lags behind its place on the route, and its height by as much: so it climbs in time.</summary>
    void Climb(Vector3 eye, Vector3 target)
    {
        ApplyCameraOffset(ref eye, ref target, Offset, Vector3.Zero);
        clearance = MathF.Max(Rise(eye, (target - eye).Flat.Normalized), clearance - SinkSpeed * Clock.Delta);
        rise = Maths.Lerp(rise, clearance, LaggedCameraLerp * Clock.Delta);
    }

    /// <summary>
    /// In a bend the camera swings out over the land beside the way, and rises near buildings, and over cliffs before
    /// they fill the picture.
    /// </summary>
    static float Rise(Vector3 eye, Vector3 ahead)
    {
        var rise = 0f;
        if (LevelBuilder.Instance.GetGrid.Alive is not { } grid)
            return rise;

        for (var i = 0; i < grid.AllCells.Count; i++)
        {
            var cell = grid.AllCells[i];
            if (cell.GroundObj.Alive?.Transform.Position is not { } ground)
                continue;

            var way = (ground - eye).Flat;
            var inView = ahead * Maths.Clamp(Vector3.Dot(way, ahead), 0, grid.Info.Radius);
            Clear(ground.Y, way - inView);
            if (cell.BuildingController.Alive is { } building && !building.IsBuildingDead())
                Clear(building.IntactBounds.Max.Y, way);
        }

        return rise;

        void Clear(float top, Vector3 way)
        {
            var nearness = Maths.InverseLerp(1.5f, 1, way.Length() / grid.Info.Radius);
            rise = MathF.Max(rise, (top + HeadRoom - eye.Y) * nearness);
        }
    }
}

/// <summary>The camera copies a <see cref="CameraProxy"/>, and returns to the fight when none is left.</summary>
public sealed class CameraMode_Proxy(CameraManager cm) : CameraLogicMode(cm)
{
    public override void Begin(int previousMode)
    {
        Cm.InitialiseCommon();
        if (!MapEditorManager.Instance.MapEditorEnabled)
            ShowGameView();
        Cm.ResetShake();
        Cm.ResetLag();
        Cm.DeactivateCameraSettingsBlend();
    }

    public override void LateUpdate()
    {
        if (CameraProxy.GlobalActiveList is [var proxy, ..])
            Cm.SetCameraSettings(proxy.Transform.Position, proxy.Transform.Rotation, proxy.FieldOfView);
        else if (Combat.GetMode() is not (GameMode.None or GameMode.Complete or GameMode.Editor))
            ReturnToFight();
    }

    public override void End(int nextMode)
    {
        if (!MapEditorManager.Instance.MapEditorEnabled)
            HideGameView();
    }

    void ReturnToFight()
    {
        if (Combat.IsCurrentRouteSectionAtPier(out var building) && building != null)
        {
            Cm.ShooterCameraMode = building.GetCameraViewType();
            CameraManager.SetMode(CameraMode.Shooter);
        }
        else
        {
            CameraManager.SetMode(CameraMode.FollowRoute);
        }
    }
}

/// <summary>The camera looks down on the fight, in the framing that the building asks for.</summary>
public sealed class CameraMode_Shooter(CameraManager cm) : CameraLogicMode(cm)
{
    const float ReframeTime = 2, TakeOverTime = 0.2f;

    public override void Begin(int previousMode)
    {
        Cm.InitialiseCommon();
        ShowGameView();
        if (Cm.ShooterCameraBlendActive)
            Cm.ResetLag();
        Cm.ActivateCameraSettingsBlend(
            Cm.ShooterCameraBlendActive ? TakeOverTime : MetaConstsManager.MetaConsts.BuildingFocusBlendInTime);
    }

    public override void Update() => Cm.BlockingCellsSetActive(true);

    public override void LateUpdate()
    {
        if (Combat.GetSectionBuilding(destroyedCheck: true).Alive?.GetCameraViewType() is { } framing
            && framing != Cm.ShooterCameraMode)
        {
            Cm.ShooterCameraMode = framing;
            Cm.ActivateCameraSettingsBlend(ReframeTime);
        }

        if (Cm.CalculateShooterCamera(Cm.ShooterCameraMode, applyLag: true, out var pos, out var target, out var fov))
            Cm.SetCameraSettings(pos, target, fov);
    }

    public override void End(int nextMode) => HideGameView();
}
