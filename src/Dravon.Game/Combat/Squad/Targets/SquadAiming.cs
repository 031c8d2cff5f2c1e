using EaseType = QOR.EasingFunctions.EaseType;
using Loyalty = Dravon.EnemyTargetManager.Loyalty;
using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon;

/// <summary>What one character is aiming at, on either side.</summary>
public sealed class SquadAiming
{
    const int TouchMask = ~(1 << (int)Layers.IgnoreRaycast);

    public TargetMarker? EnemyTarget;

    /// <summary>The point that it looks and fires at.</summary>
    public Vector3 AimingCurrentPos;

    /// <summary>The ends of the sweep from one target to the next.</summary>
    public Vector3 AimingSourcePos, AimingTargetPos;

    /// <summary>Lower is better.</summary>
    public float EnemyTargetScore { get; private set; }

    /// <summary>The aiming stance.</summary>
    public Fader AimingFader { get; } = new();

    public Fader AimingTargetFader { get; } = new();

    /// <summary>The touch that last moved the aim, in pixels.</summary>
    public Vector3 AimingCurrentScreenPos { get; private set; }

    /// <summary>Of what the last touch pointed at; -1 for nothing.</summary>
    public int RcHitLayer { get; private set; } = -1;

    /// <summary>The active marker that is nearest to a point of the picture; those near the asker count more.</summary>
    /// <param name="screenOffsetAccuracy">0 takes any marker, 0.95 only those within 5 % of the diagonal.</param>
    public static TargetMarker? GetBestTargetMarker(
        Vector3 worldPos, Vector3 screenPos, TargetType allowed, TargetType preferred, float screenOffsetAccuracy)
    {
        var diagonal = new Vector2(Playfield.Width, Window.Height).Length();
        var (best, bestScore) = (default(TargetMarker), 0f);
        foreach (var marker in TargetMarkerManager.Instance.ListActiveTM)
        {
            if (!marker.Matches(allowed))
                continue;

            var closeness = MathF.Abs(1 - Vector3.Distance(marker.VScreenPos, screenPos) / diagonal);
            if (closeness < screenOffsetAccuracy)
                continue;

            var nearness = 2 - Maths.InverseLerp(0.5f, 30, Vector3.Distance(marker.VWorldPos, worldPos));
            var score = closeness * nearness * (marker.Matches(preferred) ? 1.2f : 1) * marker.WeightMultiplier;
            if (score > bestScore)
                (best, bestScore) = (marker, score);
        }

        return best;
    }

    /// <summary>One of the nearest of the other side. The squad takes the building if nobody is left.</summary>
    public static (TargetMarker? Target, float Score) GetBestTarget(SceneObject owner, Loyalty loyalty)
    {
        var (target, score) = (default(TargetMarker), float.MaxValue);
        var others = EnemyTargetManager.Instance.GetEnemyTargetGroup(EnemyTargetManager.GetOppositeLoyalty(loyalty));
        others?.GetBestTarget(owner, ref target, ref score);
        if (target == null && loyalty == Loyalty.Attacker)
            DravonGameController.Instance.GetBestBuildingTarget(owner, ref target, ref score);
        return (target, score);
    }

    /// <summary>Starts with no target, looking straight ahead.</summary>
    public void Initialise(SceneObject? owner)
    {
        (EnemyTarget, EnemyTargetScore) = (null, 0);
        var squad = SquadController.Instance;
        Rest(AimingFader, squad.CrouchToStandBlendType, squad.CrouchToStandBlendTime);
        Rest(AimingTargetFader, EaseType.ExpoEaseInOut, 0.3f);

        var eye =
            owner.Alive?.Below<DefaultTargetMarker>().Alive is { } point ? point.Transform : owner.Alive?.Transform;
        AimingCurrentPos = AimingSourcePos = AimingTargetPos = eye == null ? default : eye.Position + eye.Forward * 25;
    }

    /// <summary>Aims at what lies under the finger.</summary>
    /// <returns>Whether that is an enemy, if it was asked.</returns>
    public bool UpdateAimingRaycast(SceneObject owner, bool checkForDirectHit) =>
        !HUD_3DPressHandling.MouseOverButton() && CameraManager.GetMainCamera().Alive is { } camera
        && AimAtTouch(owner, camera, reach: 50) == (int)Layers.User_Enemy && checkForDirectHit;

    /// <param name="controlled">The finger aims; otherwise the aim sweeps over to the target.</param>
    public void UpdateAiming(SceneObject owner, bool controlled)
    {
        AimingFader.Update();
        AimingFader.Enabled = false;
        if (!controlled)
        {
            RcHitLayer = -1;
            AimingCurrentPos = Vector3.Lerp(AimingSourcePos, AimingTargetPos, AimingTargetFader.Fade);
        }
        else if (HUD_3DPressHandling.MouseOverButton())
        {
            return;
        }
        else if (CameraManager.GetMainCamera().Alive is { } camera)
        {
            var building = DravonGameController.Instance.GetActiveBuilding(true);
            var reach =
                building == null ? 125 : 5 * Vector3.Distance(camera.Transform.Position, building.Transform.Position);
            RcHitLayer = AimAtTouch(owner, camera, reach);
        }

        AimingTargetFader.Update();
    }

    public void SetAimingFaderActive(bool active) => AimingFader.Enabled = active;

    public bool NearAimingTarget() => AimingFader.Fade >= 0.9f && AimingTargetFader.Enabled;

    public int GetTargetLayer() => EnemyTarget.Alive?.Host.Layer ?? RcHitLayer;

    /// <returns>Whether the target has changed.</returns>
    public bool UpdateEnemyTarget(SceneObject owner, Loyalty loyalty)
    {
        var (target, score) = GetBestTarget(owner, loyalty);
        if (target == EnemyTarget)
            return false;

        (EnemyTarget, EnemyTargetScore) = (target, score);
        return true;
    }

    /// <summary>Follows the best target. A raised weapon sweeps over to a new one, a lowered one jumps.</summary>
    public void CheckForEnemyTargetChange(SceneObject owner, Loyalty loyalty)
    {
        var changed = UpdateEnemyTarget(owner, loyalty);
        if (EnemyTarget == null)
            return;

        AimingTargetPos = EnemyTarget.VWorldPos;
        if (!changed)
            return;

        (AimingSourcePos, AimingTargetFader.Fade) =
            AimingFader.Fade != 0 ? (AimingCurrentPos, 0) : (AimingTargetPos, 1);
        AimingTargetFader.Enabled = true;
    }

    public bool IsEnemyTargetValid(bool controlled) =>
        controlled || EnemyTarget == null || EnemyTargetGroup.IsTargetValid(EnemyTarget.Host);

    public Vector3 GetEnemyTargetPos() => EnemyTargetGroup.GetTargetPos(EnemyTarget.Alive?.Host);

    /// <summary>For an action's status line.</summary>
    public string TargetStatus() => EnemyTarget == null
        ? " NO TARGET"
        : $"\nTarget : {EnemyTarget.Name} {EnemyTarget.Id}\n\n{EnemyTarget.Transform.Parent.Alive?.Name}";

    static void Rest(Fader fader, EaseType ease, float seconds) =>
        (fader.EaseType, fader.FadeTime, fader.Fade, fader.Enabled) = (ease, seconds, 0, false);

    /// <returns>
    /// The layer of what was hit; -1 if nothing was, or only something at the owner's feet or behind.
    /// </returns>
    int AimAtTouch(SceneObject owner, Camera camera, float reach)
    {
        AimingCurrentScreenPos = Playfield.Hold(InputManager.TouchPosition(0));
        var ray = camera.ScreenRay(AimingCurrentScreenPos.XY);
        AimingCurrentPos = ray.At(reach);
        if (!Physics.Ray(ray, reach, TouchMask, out var hit)
            || Vector3.Dot(hit.Point - owner.Transform.Position, owner.Transform.Forward) <= 1)
            return -1;

        AimingCurrentPos = hit.Point;
        return hit.Collider.Host.Layer;
    }
}
