namespace Dravon;

/// <summary>
/// The camera of a mission. Its mode composes a pose in each step; this blends, applies and shakes it.
/// </summary>
/// <remarks>
/// Outside missions it leaves the camera to the view of the base. All goes by the game's scaled time.
/// </remarks>
public sealed partial class CameraManager : MonoSingletonAuto<CameraManager>
{
    public enum CameraMode
    {
        None,
        Editor,
        FollowRoute,
        Proxy,
        Shooter,
    }

    /// <summary>Where a camera stands, and how much it sees.</summary>
    public struct CameraSettings
    {
        public Vector3 Pos, Target;
        public Quaternion Rot;
        public float Fov;

        /// <summary>There has been a pose since the last reset.</summary>
        public bool Initialised;

        /// <summary>There has been one in this step.</summary>
        public bool Valid;

        public void Reset() => Initialised = Valid = false;

        public void Set(Vector3 pos, Vector3 target, float fov) =>
            (Pos, Target, Rot, Fov, Initialised, Valid) = (pos, target, Quaternion.Look(target - pos), fov, true, true);

        public void Set(Vector3 pos, Quaternion rot, float fov) =>
            (Pos, Target, Rot, Fov, Initialised, Valid) = (pos, pos + rot * Vector3.Forward, rot, fov, true, true);
    }

    /// <summary>The bounds of the view are this much wider than what is seen.</summary>
    public const float OnScreenTolerance = 1.1f;

    /// <summary>Per second: which part of its way a lagging camera makes up for.</summary>
    public const float LaggedCameraLerp = 10;

    const float NearPlane = 0.2f;
    const float FovMin = 30, FovMax = 75;

    /// <summary>Per second: how fast an enemy gains and loses the camera's attention.</summary>
    public float CameraTargetingWeightRiseRate = 5, CameraTargetingWeightDropRate = 1;

    readonly LogicControllerBase logicController = new();
    CameraSettings cameraSettings, cameraSettingsPrevMode;
    float cameraSettingsBlendTime, cameraSettingsBlendTimeMax;

    /// <summary>The blend circles what it looks at, instead of flying straight.</summary>
    bool cameraSettingsBlendSwings;

    bool laggedCameraInitialised;
    Vector3 laggedCameraPos, laggedCameraTarget, nonlaggedCameraPos;

    (Vector3 Centre, float Radius)? viewBounds;

    public Camera? LevelCamera_sceneView { get; private set; }

    public Camera? LevelCamera_squadView { get; private set; }

    public Camera? LevelCamera_mainView { get; private set; }

    public Camera? LevelCamera_gameView { get; private set; }

    /// <summary>The camera of the base's view.</summary>
    [Runtime] public Camera? EditorCamera { get; set; }

    /// <summary>The pose is on its way from that of the last mode.</summary>
    public bool CameraSettingsBlend { get; private set; }

    static DravonGameController Combat => DravonGameController.Instance;

    protected override void OnCreate()
    {
        Register(CameraMode.None, new CameraMode_None(this));
        Register(CameraMode.Editor, new CameraMode_Editor(this));
        Register(CameraMode.FollowRoute, new CameraMode_FollowRoute(this));
        Register(CameraMode.Proxy, new CameraMode_Proxy(this));
        Register(CameraMode.Shooter, new CameraMode_Shooter(this));
        SetMode(CameraMode.Editor);
        EventManager.AddListener("OnLevelReady", (_, _) => OnLevelReady());
        EventManager.AddListener("OnLevelExit", (_, _) => OnLevelExit());

        void Register(CameraMode id, CameraLogicMode mode) => logicController.RegisterLogicMode((int)id, mode);
    }

    protected override void OnStep()
    {
        cameraSettings.Valid = false;
        logicController.UpdateController();
    }

    protected override void OnLateStep()
    {
        logicController.LateUpdateController();
        ApplyShooterCameraBlend();
        viewBounds = null;
        if (cameraSettings.Valid && GetMainCamera().Alive is { } camera)
        {
            ApplyCameraSettings(camera);
            ApplyCameraSettingsShake(camera);
        }

        BlockingCellsUpdate();
        cameraSettings.Valid = false;
    }

    /// <summary>The camera that shows the world; all that is projected to the screen goes through it.</summary>
    public static Camera? GetMainCamera()
    {
        if (!MapEditorManager.Instance.MapEditorEnabled)
            return GetSceneCamera();

        Instance.UpdateEditorCamera();
        return Instance.EditorCamera.Alive;
    }

    public static Camera? GetSceneCamera() => GetMode() switch
    {
        CameraMode.None => null,
        CameraMode.Editor => Instance.EditorCamera.Alive ?? Camera.Main,
        CameraMode.FollowRoute or CameraMode.Proxy or CameraMode.Shooter => Instance.LevelCamera_gameView.Alive,
    };

    public static Camera? GetSquadCamera() => GetSceneCamera();

    public static CameraMode GetMode() => (CameraMode)Instance.logicController.CurrentMode;

    /// <returns>False if it is the mode already.</returns>
    public static bool SetMode(CameraMode mode) => Instance.logicController.SetLogicMode((int)mode);

    /// <summary>Begins the mode, also if it is running.</summary>
    public static void ResetMode(CameraMode mode)
    {
        if (!SetMode(mode))
            Instance.logicController.RestartLogicMode();
    }

    /// <summary>The offsets count right, up and ahead, as the pose looked over the ground before them.</summary>
    public static void ApplyCameraOffset(ref Vector3 pos, ref Vector3 target, Vector3 posOffset, Vector3 targetOffset)
    {
        var frame = Quaternion.Look((target - pos).Flat);
        pos += frame * posOffset;
        target += frame * targetOffset;
    }

    public static bool MapScreenPosToWorldPos(Camera? camera, Plane plane, Vector2 screenPos, out Vector3 worldPos)
    {
        worldPos = Vector3.Zero;
        if (camera.Alive?.ScreenRay(screenPos) is not { } ray || !ray.Hits(plane, out var distance))
            return false;

        worldPos = ray.At(distance);
        return true;
    }

    public void OnLevelReady()
    {
        if (LevelComponents.Instance.Alive is { } level)
        {
            (LevelCamera_sceneView, LevelCamera_squadView) = (level.SceneCamera, level.SquadCamera);
            (LevelCamera_mainView, LevelCamera_gameView) = (level.MainCamera, level.GameCamera);
            BuildBlockingShaderRemap(level);
        }

        Camera.Rendered -= CamerManagerPostRender;
        Camera.Rendered += CamerManagerPostRender;
        cameraSettings.Reset();
        cameraSettingsPrevMode.Reset();
        DeactivateCameraSettingsBlend();
        ResetLag();
    }

    public void OnLevelExit()
    {
        // A blend that the end has cut short would go on with the camera of the base.
        (CameraSettingsBlend, ShooterCameraBlendActive, DynamicCameraNormalised) = (false, false, 0);
        ResetShake();
        SetMode(CameraMode.Editor);
        LevelCamera_sceneView = LevelCamera_squadView = LevelCamera_mainView = LevelCamera_gameView = null;
        Camera.Rendered -= CamerManagerPostRender;
    }

    public void UpdateEditorCamera()
    {
        if (EditorCamera == null)
            EditorCamera = UIGame.Instance.Alive?.Camera3D;
    }

    public bool IsBlendingBetweenModes() => CameraSettingsBlend || ShooterCameraBlendActive;

    /// <summary>The poses that follow are reached gradually, from the one on the screen.</summary>
    public void ActivateCameraSettingsBlend(float blendTime)
    {
        if (blendTime <= 0 || !cameraSettings.Initialised)
            return;

        (cameraSettingsPrevMode, CameraSettingsBlend) = (cameraSettings, true);
        (cameraSettingsBlendTime, cameraSettingsBlendTimeMax, cameraSettingsBlendSwings) = (0, blendTime, false);
    }

    /// <summary>The island stays in the picture, also on the way to its other side.</summary>
    public void SwingAroundIsland()
    {
        ActivateCameraSettingsBlend(CameraMode_Editor.ReturnTime);
        cameraSettingsBlendSwings = true;
    }

    /// <summary>A cut scene at home begins where the player is looking, and ends there.</summary>
    public void GlideFromBase()
    {
        if (EditorCamera.Alive is not { } camera)
            return;

        SetCameraSettings(camera.Transform.Position, camera.Transform.Rotation, camera.FieldOfView);
        SwingAroundIsland();
    }

    public void DeactivateCameraSettingsBlend() => CameraSettingsBlend = false;

    public void SetCameraSettings(Vector3 pos, Vector3 target, float fov) => cameraSettings.Set(pos, target, fov);

    public void SetCameraSettings(Vector3 pos, Quaternion rotation, float fov) =>
        cameraSettings.Set(pos, rotation, fov);

    public void GetCameraSettings(out Vector3 pos, out Vector3 target, out float fov) =>
        (pos, target, fov) = (cameraSettings.Pos, cameraSettings.Target, cameraSettings.Fov);

    public void ResetCameraSettings() => cameraSettings.Reset();

    public void UpdateCameraSettings(
        Vector3 pos, Vector3 target, float normalFOV, bool canZoom, bool limitFOV, Vector3 posOffset,
        Vector3 targetOffset) =>
        cameraSettings = Compose(pos, target, normalFOV, canZoom, limitFOV, posOffset, targetOffset);

    /// <summary>Composes the pose and applies it at once.</summary>
    public void UpdateCameraTransform(
        Camera? camera, Vector3 pos, Vector3 target, float normalFOV, bool canZoom, bool limitFOV, Vector3 posOffset,
        Vector3 targetOffset)
    {
        UpdateCameraSettings(pos, target, normalFOV, canZoom, limitFOV, posOffset, targetOffset);
        ApplyCameraSettings(camera);
    }

    public void ApplyCameraSettings(Camera? camera)
    {
        if (camera == null)
            return;

        if (CameraSettingsBlend)
            Blend();
        ApplyVanillaCameraSettings(camera);
        UpdateViewBounds(camera);
    }

    /// <summary>The pose without shake or sway.</summary>
    public void ApplyVanillaCameraSettings(Camera camera)
    {
        (camera.Transform.Position, camera.Transform.Rotation) = (cameraSettings.Pos, cameraSettings.Rot);
        (camera.FieldOfView, camera.Near) = (cameraSettings.Fov, NearPlane);
    }

    /// <summary>
    /// Shakes are for the picture alone: who aims through the camera in the next step finds it still.
    /// </summary>
    public void CamerManagerPostRender(Camera camera)
    {
        if (camera == LevelCamera_gameView && camera == GetMainCamera() && cameraSettings.Initialised)
            ApplyVanillaCameraSettings(camera);
    }

    public void UpdateLaggedPosition(Vector3 source, Vector3 target)
    {
        var share = laggedCameraInitialised ? LaggedCameraLerp * Clock.Delta : 1;
        laggedCameraPos = Vector3.LerpClamped(laggedCameraPos, source, share);
        laggedCameraTarget = Vector3.LerpClamped(laggedCameraTarget, target, share);
        (nonlaggedCameraPos, laggedCameraInitialised) = (source, true);
    }

    public void GetLaggedPosition(out Vector3 pos, out Vector3 target) =>
        (pos, target) = (laggedCameraPos, laggedCameraTarget);

    public float GetLagDistance() =>
        laggedCameraInitialised ? Vector3.Distance(laggedCameraPos, nonlaggedCameraPos) : 0;

    /// <summary>The next position is taken at once.</summary>
    public void ResetLag() => laggedCameraInitialised = false;

    /// <summary>The circle on the squad's floor that holds all that was seen in the last step.</summary>
    /// <returns>False while the camera rests or no member leads.</returns>
    public bool GetViewBounds(out Vector3 centre, out float radius)
    {
        (centre, radius) = viewBounds ?? default;
        return viewBounds != null;
    }

    public void UpdateViewBounds(Camera camera)
    {
        viewBounds = null;
        if (!SquadController.ValidInstance || SquadController.Instance.GetActiveSquadMember().Alive is not { } leader)
            return;

        var floor = new Plane(Vector3.Up, -leader.Transform.Position.Y);
        Span<Vector3> corners = stackalloc Vector3[4];
        var hits = 0;
        for (var i = 0; i < corners.Length; i++)
        {
            var corner = new Vector2(i / 2 * Window.Width, i % 2 * Window.Height);
            if (MapScreenPosToWorldPos(camera, floor, corner, out corners[hits]))
                hits++;
        }

        var (centre, radius) = hits == corners.Length
            ? ((corners[0] + corners[1] + corners[2] + corners[3]) / 4, 0)
            : BoundsUnderTheHorizon(leader.Transform.Position);
        foreach (var corner in corners[..hits])
            radius = MathF.Max(radius, Vector3.Distance(centre, corner));
        viewBounds = (centre, radius * OnScreenTolerance);
    }

    /// <summary>With sky in the picture the floor has no end, and the fight has to stand for it.</summary>
    (Vector3 Centre, float Radius) BoundsUnderTheHorizon(Vector3 leader) =>
        GetMode() == CameraMode.Shooter && Combat.GetSectionBuilding(destroyedCheck: false).Alive is { } building
        && building.GetBuildingHexCount() >= 7
            ? (building.Transform.Position, Maths.Lerp(27.5f, 24, GetAspectLerp()))
            : (leader, 15);

    CameraSettings Compose(
        Vector3 pos, Vector3 target, float fov, bool canZoom, bool limitFOV, Vector3 posOffset, Vector3 targetOffset)
    {
        ApplyCameraOffset(ref pos, ref target, posOffset, targetOffset);
        if (canZoom)
            fov = Zoomed(fov, pos, MathF.Max(zoomTargetRadius, zoomTargetRadiusVertical));

        var settings = new CameraSettings();
        settings.Set(pos, target, limitFOV ? Maths.Clamp(fov, FovMin, FovMax) : fov);
        return settings;
    }

    void Blend()
    {
        cameraSettingsBlendTime = MathF.Min(cameraSettingsBlendTime + Clock.Delta, cameraSettingsBlendTimeMax);
        CameraSettingsBlend = cameraSettingsBlendTime < cameraSettingsBlendTimeMax;

        var share = EasingFunctions.QuadEaseInOut(cameraSettingsBlendTime, 0, 1, cameraSettingsBlendTimeMax);
        var (from, to) = (cameraSettingsPrevMode, cameraSettings);
        cameraSettings.Fov = Maths.Lerp(from.Fov, to.Fov, share);
        if (cameraSettingsBlendSwings)
        {
            var view = IslandView.Between(Of(from), Of(to), share);
            (cameraSettings.Pos, cameraSettings.Rot) = (view.Position, view.Rotation);
        }
        else
        {
            cameraSettings.Pos = Vector3.Lerp(from.Pos, to.Pos, share);
            cameraSettings.Rot = Quaternion.SlerpClamped(from.Rot, to.Rot, share);
        }

        static IslandView Of(in CameraSettings pose) => IslandView.Of(pose.Pos, pose.Rot, UIGame.GroundLevel);
    }
}
