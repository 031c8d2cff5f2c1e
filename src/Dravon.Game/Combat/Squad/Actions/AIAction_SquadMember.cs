using GameMode = Dravon.DravonGameController.GameMode;

namespace Dravon;

/// <summary>An action of one member of the squad.</summary>
public abstract class AIAction_SquadMember : AIAction
{
    protected static readonly int AnimVAR_DirLR = Animator.Hash("MoveLR"), AnimVAR_DirFB = Animator.Hash("MoveFB");

    /// <summary>The member's slot. It follows from the spawn node, unless the AI string sets it.</summary>
    public int SquadIndex = -1;

    public static bool CameraTravels => CameraManager.GetMode() == CameraManager.CameraMode.FollowRoute;

    public override string ActionTokenName => "squadmember";

    protected static SquadController Squad => SquadController.Instance;

    protected static GameMode Mode => DravonGameController.Instance.GetMode();

    /// <summary>Null once it is destroyed.</summary>
    protected static BuildingController? ActiveBuilding => DravonGameController.Instance.GetActiveBuilding(true);

    protected static bool CameraSettled => CameraManager.Instance.IsSettledInShooterMode(1);

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        if (SquadIndex == -1 && OwnerBrain.SpawnNode.Alive is PlayerBaseSpawn spawn)
            SquadIndex = (int)spawn.InitialReservationId - 1;
    }

    public bool IsActiveSquadMember() => Squad.IsSquadIndexActive(SquadIndex);

    public bool IsAliveSquadMember() => Squad.IsSquadIndexAlive(SquadIndex);

    public bool IsBuildingBeingDestroyed() => IsFalling(OwnerBrain.OwnerBuilding);

    public void StopFiringWeapons(bool hideMuzzleFlash = true)
    {
        foreach (var weapon in Weapons)
            Silence(weapon, hideMuzzleFlash);
    }

    public void StopStrafeAnimations()
    {
        Anim.Alive?.SetFloat(AnimVAR_DirLR, 0);
        Anim.Alive?.SetFloat(AnimVAR_DirFB, 0);
    }

    /// <summary>Of the stretch from <paramref name="a"/> to <paramref name="b"/>.</summary>
    public static Vector3 ClosestPointOnLine(Vector3 a, Vector3 b, Vector3 point)
    {
        var along = (b - a).Normalized;
        return a + along * Maths.Clamp(Vector3.Dot(along, point - a), 0, Vector3.Distance(a, b));
    }

    protected static bool IsFalling(BuildingController? building) =>
        building != null && (building.Destroyed || building.Destroying);

    protected static bool IsFromAbove(CameraManager.ShooterCamMode view) =>
        view is CameraManager.ShooterCamMode.TopDown or CameraManager.ShooterCamMode.TopDown1HEX;

    protected static bool IsWeaponReady(WeaponProjectile weapon) =>
        weapon.CanFire() && weapon.GetFireTimeOutTime() <= 0;

    protected static void Silence(WeaponProjectile? weapon, bool hideMuzzleFlash)
    {
        weapon.Alive?.StopFire(hideMuzzleFlash);
        weapon.Alive?.EnemyFireReallyEnd();
    }

    /// <summary>For things that are thrown the weapon's warm-up time is their range.</summary>
    /// <param name="otherRange">For a weapon without one; 0 leaves its target as it is.</param>
    protected void AimThrown(WeaponThrown thrown, WeaponProjectile firer, float otherRange)
    {
        if (firer.WeaponDBInstance is not { } weapon)
            return;

        thrown.LocalGravity = Vector3.Down * weapon.BulletSpeed;
        var range = weapon.WarmupTime > 0 ? weapon.WarmupTime : otherRange;
        if (range <= 0)
            return;

        var scatter = Rng.InCircle * weapon.Spread;
        firer.UpdateTargetPosition(
            OwnerBrain.Transform.Position + thrown.Transform.Forward * range + new Vector3(scatter.X, 0, scatter.Y));
    }

    /// <summary>Counts one step for the mission's report.</summary>
    protected static void UpdatePlayerStats(bool down)
    {
        var mission = MissionManager.Instance;
        if (down)
            mission.Mission_scntdn++;
        else
            mission.Mission_scntup++;
        if (AIBrain.PressUp(0))
            mission.Mission_scntps++;
    }

    /// <summary>Where a point of the picture lies on the level plane at that height.</summary>
    protected static Vector3? OnGround(float x, float y, float height)
    {
        if (CameraManager.GetMainCamera().Alive is not { } camera)
            return null;

        var ray = camera.ScreenRay(new Vector2(x, y));
        return ray.Hits(new Plane(Vector3.Up, -height), out var distance) ? ray.At(distance) : null;
    }
}
