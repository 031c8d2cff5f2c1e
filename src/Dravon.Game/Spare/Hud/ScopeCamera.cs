namespace Dravon;

/// <summary>The view through a sniper's scope: narrow, swaying, and kicked by each shot.</summary>
public sealed class ScopeCamera : Script
{
    public enum ScopeMode
    {
        Inactive,
        Entering,
        Active,
        Exiting,
    }

    const float DefaultLookDistance = 50;

    /// <summary>A wave of this amplitude turns the view by 45 degrees.</summary>
    const float WobbleDistance = 100;

    /// <summary>Where the weapons and the fallen lie.</summary>
    const int UnaimableLayer = 18;

    static readonly Quaternion RestRotation = Quaternion.Euler(0, 0, 1);

    /// <summary>Holds the scope's place as the child "BlendFromCoverFirePoint".</summary>
    public SceneObject? MainPlayer;

    /// <summary>What the scope looks at when it opens.</summary>
    public Vector3 VInitialWorldLookAtPosition;

    public float TargetFOV = 4;

    /// <summary>An angle counts as reached within this share of it.</summary>
    public float ReachedFOVTolerance = 0.05f;

    /// <summary>The share of the way that the zoom goes in each step.</summary>
    public float FOVInterpRate = 0.1f, FOVInterpRateOut = 0.1f;

    public float ZoomOutInitialDelay = 0.5f;

    public bool UseWobble = true, ResetOnStart;
    public List<WobbleWave> WobbleUD = [], WobbleLR = [];
    public float AmplitudeScale = 1, RateScale = 1;

    /// <summary>The sway slows to this share of its speed in this time.</summary>
    public float DecelerateMinSpeed = 0.1f, DecelerateDuration = 1;

    /// <summary>And shrinks to this share in this time; never, for a time of 0.</summary>
    public float StabilityMin = 0.1f, StabilityDuration;

    public float RecoilAmount = 1;
    public float AimAdjustMaxAmount = 5, AimAdjustSpeed = 0.1f;

    readonly LogicControllerBase logicController = new();
    readonly List<(ClipPlayer Player, string Clip)> recoilCameraAnim = [];
    Camera? camera;
    (Vector3 Pos, Quaternion Rot, float Fov, int CullingMask) previous;
    Quaternion qStartingRot, qAimAdjust;
    float timeInZoom;
    bool readyToFire, inZoom;

    public ScopeMode Mode => (ScopeMode)Math.Max(logicController.CurrentMode, 0);

    /// <summary>The mix of the two recoils, which changes with each shot.</summary>
    public float RecoilRandomator { get; private set; } = 1;

    protected override void OnCreated()
    {
        camera = Get<Camera>().Alive ?? Camera.Main;
        logicController.RegisterLogicMode((int)ScopeMode.Inactive, null, null);
        logicController.RegisterLogicMode((int)ScopeMode.Entering, _ => Open(), ZoomIn);
        logicController.RegisterLogicMode((int)ScopeMode.Active, null, UpdateCameraWobble);
        logicController.RegisterLogicMode(
            (int)ScopeMode.Exiting, _ => { }, ZoomOut, _ => HandleDeactivateScopeCamera());
    }

    protected override void OnStep() => logicController.UpdateController();

    public bool IsReadyToFire() => readyToFire;

    public bool InZoom() => inZoom;

    /// <param name="cam">Null keeps the camera that it has.</param>
    public bool ActivateScopeCamera(Camera? cam)
    {
        (readyToFire, camera) = (false, cam.Alive ?? camera);
        if (camera == null || inZoom || MainPlayer == null)
            return false;

        SetMode(ScopeMode.Entering);
        if (ResetOnStart)
        {
            foreach (var wave in WobbleUD.Concat(WobbleLR))
                wave.ResetTimer();
        }

        timeInZoom = 0;
        return true;
    }

    public bool DeactivateScopeCamera()
    {
        if (camera != null && Mode is ScopeMode.Entering or ScopeMode.Active)
            SetMode(ScopeMode.Exiting);
        return camera != null;
    }

    /// <summary>Puts the camera back as it was.</summary>
    public bool HandleDeactivateScopeCamera()
    {
        if (camera == null)
            return false;

        ShowHud(false);
        (camera.Transform.Position, camera.Transform.Rotation, camera.FieldOfView, camera.CullingMask) = previous;
        inZoom = false;
        return true;
    }

    public void Fire()
    {
        RecoilRandomator = (RecoilRandomator + Rand.RandomFloat(0.25f, 0.75f)) % 1;
        foreach (var (player, clip) in recoilCameraAnim)
            player.Alive?.Play(clip, restart: true);
    }

    public void AdjustAiming(Vector3 direction)
    {
        qAimAdjust *= Quaternion.Euler(-direction.Y * AimAdjustSpeed, direction.X * AimAdjustSpeed, 0);
        qAimAdjust = Quaternion.RotateTowards(Quaternion.Identity, qAimAdjust, AimAdjustMaxAmount);
    }

    /// <summary>Takes the first two clips, each on a copy of its own. Only the first call counts.</summary>
    public void SetCameraRecoilAnimations(ClipPlayer anim)
    {
        if (recoilCameraAnim.Count > 0)
            return;

        foreach (var state in anim.States.Take(2).ToList())
        {
            var copy = anim.Host.Copy(Host);
            copy.Transform.SetLocal(Vector3.Zero, Quaternion.Identity, Vector3.One);
            recoilCameraAnim.Add((copy.Get<ClipPlayer>()!, state.Name));
        }
    }

    /// <summary>The scope will open on what is under the finger.</summary>
    public void CalculateDefaultInitialLookAtPosition()
    {
        if (camera.Alive?.ScreenRay(InputManager.TouchPosition(0).XY) is { } ray)
        {
            VInitialWorldLookAtPosition = Physics.Ray(ray, float.PositiveInfinity, ~(1 << UnaimableLayer), out var hit)
                ? hit.Point
                : ray.At(DefaultLookDistance);
        }
    }

    static void ShowHud(bool show)
    {
        HUDManager.Show("HUD_ScopeReticule", show, bForceShow: true);
        HUDManager.Show("HUD_SniperExitButton", show, bForceShow: true);
    }

    static float Sum(List<WobbleWave> waves, float speed)
    {
        var sum = 0f;
        foreach (var wave in waves)
            sum += wave.Update(speed);
        return sum;
    }

    void SetMode(ScopeMode mode) => logicController.SetLogicMode((int)mode);

    void Open()
    {
        var eye = camera!.Transform;
        previous = (eye.Position, eye.Rotation, camera.FieldOfView, camera.CullingMask);
        eye.Position = MainPlayer!.Need("BlendFromCoverFirePoint").Transform.Position;
        eye.LookAt(VInitialWorldLookAtPosition);
        camera.CullingMask &= ~(1 << (int)Layers.User_Player);
        ShowHud(true);
        (qStartingRot, qAimAdjust, inZoom) = (eye.Rotation, Quaternion.Identity, true);
    }

    void ZoomIn()
    {
        UpdateCameraWobble();
        readyToFire = Approach(TargetFOV, FOVInterpRate);
        if (readyToFire)
            SetMode(ScopeMode.Active);
    }

    void ZoomOut()
    {
        UpdateCameraWobble();
        if (logicController.LogicModeTimeElapsed(ZoomOutInitialDelay) && Approach(previous.Fov, FOVInterpRateOut))
            SetMode(ScopeMode.Inactive);
    }

    /// <returns>Whether the angle is reached.</returns>
    bool Approach(float fov, float rate)
    {
        if (camera == null)
            return true;

        camera.FieldOfView = Maths.Lerp(camera.FieldOfView, fov, rate);
        return MathF.Abs(fov - camera.FieldOfView) < fov * ReachedFOVTolerance;
    }

    void UpdateCameraWobble()
    {
        if (!UseWobble || camera == null)
            return;

        var speed = RateScale * Settled(DecelerateMinSpeed, DecelerateDuration);
        var amplitude = AmplitudeScale * Settled(StabilityMin, StabilityDuration);
        timeInZoom += Clock.Delta;

        var sway = new Vector2(Sum(WobbleLR, speed), Sum(WobbleUD, speed)) * amplitude;
        camera.Transform.Rotation = qStartingRot * Quaternion.Look(sway.WithZ(WobbleDistance)) * qAimAdjust * Recoil();
    }

    float Settled(float least, float duration) => duration > 0 ? Maths.Lerp(1, least, timeInZoom / duration) : 1;

    Quaternion Recoil()
    {
        if (recoilCameraAnim.Count == 0)
            return RestRotation;

        var kick = Quaternion.SlerpClamped(
            recoilCameraAnim[0].Player.Transform.LocalRotation, recoilCameraAnim[^1].Player.Transform.LocalRotation,
            RecoilRandomator);
        return Quaternion.SlerpClamped(RestRotation, kick, RecoilAmount);
    }
}
