namespace Dravon;

// Where the camera stands while a building is fought.
public sealed partial class CameraManager
{
    public enum ShooterCamMode
    {
        TopDown,
        Shallow,
        TopDown1HEX,
        VehicleAir,
        VehicleGround,
    }

    /// <summary>
    /// The two shapes that the framings are made for: 9:16 and 3:4. A playfield is never wider than the first, whatever the
    /// window is.
    /// </summary>
    const float NarrowAspect = 0.5625f, WideAspect = 0.75f;

    const float ShooterFOV = 32;
    const float ShooterCameraBlendMaxTime = 2;

    /// <summary>For each framing the offsets of camera and target, on the narrow and on the wide screen.</summary>
    static readonly (Vector3 Pos, Vector3 WidePos, Vector3 Target, Vector3 WideTarget)[] Framings =
    [
        (new(0, 25, -13.5f), new(0, 25, -18), new(0, 3, -3), new(0, 3, -4.5f)),
        (new(0, 10, -30), new(0, 10, -30), new(0, 3, 0), new(0, 3, 0.45f)),
        (new(0, 25, -6.5f), new(0, 25, -6.5f), new(0, 3, 1.5f), new(0, 6, -0.5f)),
        (new(0, 22.5f, -21), new(0, 22.5f, -30), new(0, 6, -3.5f), new(0, 6, -6.5f)),
        (new(0, 15, -20), new(0, 17, -25), new(0, 2.5f, -4), new(0, 1.5f, -3)),
    ];

    /// <summary>The player's finger, from -1 at the left edge to 1 at the right. The camera pans with it.</summary>
    [Runtime] public float DynamicCameraNormalised;

    public float DynamicCamera_WatchOffset = 1, DynamicCamera_PosOffset = 1;
    public float CameraAAAMult;

    float shooterCameraBlendTime;
    CameraSettings shooterOrigCameraSettings;

    [Runtime] public ShooterCamMode ShooterCameraMode { get; set; }

    public bool ShooterCameraBlendActive { get; private set; }

    /// <summary>The horizontal angle of view that goes with a vertical one.</summary>
    public static float AspectCorrectVtoH(float vfov, float aspect) =>
        2 * MathF.Atan(aspect * MathF.Tan(vfov * Maths.DegToRad / 2)) * Maths.RadToDeg;

    /// <summary>Narrows the angle on a wider screen, so that it shows about the width of the narrow one.</summary>
    public float CalculateAspectCorrectedVFOV(float vfov, float aspect) =>
        vfov * AspectCorrectVtoH(vfov, NarrowAspect) / AspectCorrectVtoH(vfov, aspect);

    /// <summary>It is full from 2:3 on.</summary>
    public float CalculateAspectCorrectedAngleAdjust(float aspect) =>
        Maths.InverseLerp(NarrowAspect, 2 / 3f, aspect) * CameraAAAMult;

    /// <returns>0 on the narrow screen, 1 on the wide one.</returns>
    public float GetAspectLerp() => Maths.InverseLerp(NarrowAspect, WideAspect, Playfield.Aspect);

    /// <param name="timeAdjust">The share of the way into the fight's view that is enough.</param>
    public bool IsSettledInShooterMode(float timeAdjust) => GetMode() == CameraMode.Shooter && (CameraSettingsBlend
        ? cameraSettingsBlendTime > cameraSettingsBlendTimeMax * timeAdjust
        : !ShooterCameraBlendActive);

    public bool GetCameraPositions(
        ShooterCamMode framing, float interp, out Vector3 posOffset, out Vector3 targetOffset)
    {
        (posOffset, targetOffset) = (Vector3.Zero, Vector3.Zero);
        if ((uint)framing >= Framings.Length)
            return false;

        var (pos, widePos, target, wideTarget) = Framings[(int)framing];
        posOffset = Vector3.LerpClamped(pos, widePos, interp);
        targetOffset = Vector3.LerpClamped(target, wideTarget, interp);
        return true;
    }

    /// <summary>The view of the current attack, else of the next, or of the stop if there is none.</summary>
    public bool CalculateShooterCamera(
        ShooterCamMode framing, bool applyLag, out Vector3 pos, out Vector3 target, out float fov)
    {
        (pos, target, fov) = (Vector3.Zero, Vector3.Zero, 0);
        Combat.GetCurrentRouteSectionAndAttack(out var section, out var attack);
        if (attack == null)
            Combat.GetNearestValidRouteSectionAttack(out _, out attack);
        if ((attack?.Positioner ?? section?.Positioner) is not { } stand
            || !GetCameraPositions(framing, GetAspectLerp(), out var posOffset, out var targetOffset))
            return false;

        (pos, target) = (stand.Pos, stand.Target);
        if (applyLag)
        {
            UpdateLaggedPosition(pos, target);
            GetLaggedPosition(out pos, out target);
        }

        target = (pos + target) / 2;
        posOffset.X = DynamicCameraNormalised * DynamicCamera_PosOffset;
        targetOffset.X = DynamicCameraNormalised * DynamicCamera_WatchOffset;
        ApplyCameraOffset(ref pos, ref target, posOffset, targetOffset);
        fov = CorrectedShooterFOV();
        return true;
    }

    /// <summary>The pose in which this building will be fought; false if the route does not stop for it.</summary>
    public bool GetBuildingCameraSettings(BuildingController? building, out CameraSettings settings)
    {
        settings = default;
        if (building == null || LevelCamera_gameView == null || building.ActiveCard is not { } card)
            return false;

        var attack = Combat.GetRouteSections()?.SelectMany(section => section.AttackInfo)
            .FirstOrDefault(attack => attack.BuildingLocation == card.Location);
        if (attack == null
            || !GetCameraPositions(
                building.GetCameraViewType(), GetAspectLerp(), out var posOffset, out var targetOffset))
            return false;

        var stand = attack.Positioner;
        settings = Compose(
            stand.Pos, (stand.Pos + stand.Target) / 2, CorrectedShooterFOV(), canZoom: true, limitFOV: false, posOffset,
            targetOffset);
        return true;
    }

    /// <summary>Glides to the view of the section's building, whatever the mode composes meanwhile.</summary>
    public void ActivateShooterCameraBlend()
    {
        if (!ShooterCameraBlendActive)
            (ShooterCameraBlendActive, shooterCameraBlendTime, shooterOrigCameraSettings) = (true, 0, cameraSettings);
    }

    public bool IsShooterCameraBlendActive() => ShooterCameraBlendActive;

    public void ApplyShooterCameraBlend()
    {
        if (!ShooterCameraBlendActive)
            return;

        shooterCameraBlendTime += Clock.Delta;
        ShooterCameraBlendActive = shooterCameraBlendTime <= ShooterCameraBlendMaxTime;
        if (Combat.GetSectionBuilding(destroyedCheck: true).Alive is not { } building || building.IsBuildingDead()
            || !CalculateShooterCamera(building.GetCameraViewType(), false, out var pos, out var target, out var fov))
            return;

        var share = EasingFunctions.CubicEaseInOut(
            MathF.Min(shooterCameraBlendTime / ShooterCameraBlendMaxTime, 1), 0, 1, 1);
        var from = shooterOrigCameraSettings;
        cameraSettings.Set(
            Vector3.Lerp(from.Pos, pos, share), Vector3.Lerp(from.Target, target, share),
            Maths.Lerp(from.Fov, fov, share));
    }

    float CorrectedShooterFOV() =>
        CalculateAspectCorrectedVFOV(ShooterFOV, Playfield.Aspect);
}
