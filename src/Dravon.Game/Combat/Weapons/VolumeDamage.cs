using static Dravon.TargetMarker;

namespace Dravon;

/// <summary>
/// What an explosion leaves behind: for as long as it lasts, it hurts the other side within its radius.
/// </summary>
public sealed class VolumeDamage : Script
{
    const TargetType SquadsVictims = TargetType.EnemyTroop | TargetType.EnemyTurret | TargetType.Projectile
        | TargetType.EnemySplashOnly | TargetType.Environment;

    const TargetType EnemysVictims = TargetType.Squad | TargetType.SquadLeader | TargetType.EnemySplashOnly;

    /// <summary>Hits a second.</summary>
    public float HitRate = 2;

    readonly List<TargetMarker> markers = [];
    readonly List<SceneObject> victims = [];
    readonly HitInfo record = new();
    DamageAttacker? attackHandler;
    float radius = 1, hitTimer = -1, lifetime;
    Weapon.AttackSource attackSource;
    string weaponID = "Unknown";
    SceneObject? collideObject;

    /// <summary>Sets one off; see <see cref="Initialise"/>.</summary>
    public static void Spawn(
        Vector3 position, DamageAttacker? attacker, float radius, float lifetime, Weapon.AttackSource source,
        string weaponID, SceneObject? collided) =>
        Pooled.Show(GameResourceHolder.Instance.Alive?.GetVolumeDamagePrefab(nameof(VolumeDamage)), position)
            .Alive?.Get<VolumeDamage>().Alive?.Initialise(attacker, radius, lifetime, source, weaponID, collided);

    protected override void OnStep()
    {
        if (lifetime <= 0)
            return;

        lifetime -= Clock.Delta;
        if (hitTimer > 0)
            hitTimer -= Clock.Delta;
        else if (DoCollisionChecks())
            hitTimer = 1 / HitRate;
    }

    /// <summary>The first hits land within the call.</summary>
    /// <param name="reach">Measured level. If it is negative, the damage falls with the distance.</param>
    /// <param name="collided">Is hit in full, however far away it is.</param>
    public void Initialise(
        DamageAttacker? attacker, float reach, float seconds, Weapon.AttackSource source, string weapon,
        SceneObject? collided)
    {
        (attackHandler, radius, attackSource, weaponID, collideObject) = (attacker, reach, source, weapon, collided);
        (lifetime, hitTimer) = (MathF.Max(seconds, 0.001f), -1);
        Get<DestroyDelayed>().Alive?.InitialiseDestroyDelayed(seconds);
        OnStep();
    }

    public void ApplyDamageToCharacter(CharController character) =>
        ApplyDamageToCharacter(character, character.GetHeadPos(), 100);

    public void ApplyDamageToCharacter(CharController character, Vector3 position, float percentage)
    {
        var hit = NewHit(position);
        hit.ReceiverDamageHandler = character.DamageHandlerRef;
        character.Hit(hit, percentage);
        WeaponStatManager.RegisterExplosionHit(hit);
    }

    /// <returns>Whether anything was hit.</returns>
    bool DoCollisionChecks()
    {
        var bySquad = attackSource is >= Weapon.AttackSource.Crew_Slot0 and <= Weapon.AttackSource.Crew_Slot2;
        var types = bySquad ? SquadsVictims : EnemysVictims;
        var hitAny = false;
        foreach (var marker in TargetMarkerManager.GetTargetMarkerList(types, markers))
        {
            if (marker == null || marker.FirstFrame)
                continue;

            if (marker.Type != TargetType.Environment)
                hitAny |= TryHit(marker);
            else if (marker.BdGroup.Alive is { IsDestroyed: false } wall)
                hitAny |= TryHit(wall);
        }

        markers.Clear();
        victims.Clear();
        return hitAny;
    }

    bool TryHit(TargetMarker marker)
    {
        var (owner, redirect) = (marker.OwnerObj.Alive, marker.RedirectOwnerObj.Alive);
        if (owner == null || victims.Contains(owner) || (redirect != null && victims.Contains(redirect)))
            return false;

        var linked = collideObject != null
            && (owner == collideObject || redirect == collideObject || marker.LinkedToCollider(collideObject));
        if (Percentage(marker.VWorldPos, linked) is not { } percentage)
            return false;

        victims.Add(owner);
        if (redirect != null)
            victims.Add(redirect);
        ApplyDamageToVictim(marker, percentage);
        return true;
    }

    void ApplyDamageToVictim(TargetMarker marker, float percentage)
    {
        if (marker.OwnerChar.Alive is { } character)
            ApplyDamageToCharacter(character, GetDamageDisplayPosition(character), percentage);
        marker.OwnerProjectile.Alive?.HitWithSplashDamage();
    }

    /// <summary>A wall is long: what counts is its nearest part.</summary>
    bool TryHit(BuildingDestructibleGroup wall)
    {
        var centre = Transform.Position;
        var part = wall.FindNearestDestructibleToPosition(centre).Alive?.Get<Collider>();
        var point = part.Alive?.Bounds.ClosestPoint(centre) ?? wall.Transform.Position;
        var linked = collideObject != null && Helper.HasParent(collideObject.Transform, wall.Transform);
        if (Percentage(point, linked) is not { } percentage)
            return false;

        wall.HitPercent(NewHit(linked ? centre : point), percentage);
        return true;
    }

    /// <returns>Null out of reach.</returns>
    float? Percentage(Vector3 point, bool linked)
    {
        var distance = QOR.Math.MagnitudeXZ(point - Transform.Position);
        return linked ? 100
            : distance >= MathF.Abs(radius) ? null
            : radius < 0 ? Maths.Clamp(distance / radius + 1, 0.25f, 1) * 100
            : 100;
    }

    Vector3 GetDamageDisplayPosition(CharController character) => character.AiBrain.Alive?.Type
        is null or AIBrain.EnemyType.Turret or AIBrain.EnemyType.Vehicle or AIBrain.EnemyType.MechBoss
        ? Transform.Position
        : character.GetHeadPos();

    HitInfo NewHit(Vector3 position)
    {
        record.Blank();
        (record.HitPoint, record.Type, record.AttackingObject) = (position, HitInfo.DamageType.Explosion, this);
        (record.AttackDamageHandler, record.AttackSource, record.OwnerWeaponID) =
            (attackHandler, attackSource, weaponID);
        return record;
    }
}
