namespace Dravon;

/// <summary>A helicopter's two guns rake along a line that runs through the squad's leader: a clip, or a pattern.</summary>
public sealed class AIAction_HeliAssaultAttack : MachineAction
{
    /// <summary>How far before the target a burst begins, and how far behind it it ends.</summary>
    const float StrafeReach = 4.5f;

    static readonly StateSet Hovering = new("Idle");

    readonly WeaponProjectile?[] weaponProjectile = new WeaponProjectile?[2];
    Vector3 firestrafeDirection;
    TargetMarker? targetMarker;

    public override string ActionTokenName => "HeliAssaultAttack";

    bool IsRaking => weaponProjectile[0].Alive?.IsBulletPatternFiring() == true;

    public override void PostWeaponAdd()
    {
        for (var i = 0; i < weaponProjectile.Length; i++)
        {
            weaponProjectile[i] = null;
            if (Weapons.ElementAtOrDefault(i).Alive is not { } gun || OwnerBrain.Host.Below($"Gun{i + 1}").Alive is not { } mount)
                continue;

            CharController.Hold(gun.Transform, mount.Transform);
            Arm(gun, (i == 0 ? OwnerBrain.EnemyCard?.DPSMin : OwnerBrain.EnemyCard?.DPSMax) ?? 0, OwnerBrain.OwnerBuilding);
            weaponProjectile[i] = gun;
        }
    }

    public override int EvaluateWeight()
    {
        if (targetMarker == null)
            targetMarker = OwnerBrain.Get<TargetMarker>();
        else
            targetMarker.SetPositioningByRigidBodyCentre();

        // It hovers over its garage from the landing on, and at home too.
        if (IsFought && Hovering.Has(CurrentState))
            return ActionWeights.BACKGROUND;

        ForceWeaponFireOff();
        return 0;
    }

    public override void BrainAwakeUpdate()
    {
        // A pattern shows that it is coming, and then keeps to its line.
        if (AIBrainManager.MainPlayer.Alive is { } leader && !IsRaking)
        {
            OwnerBrain.VFireAtPos = leader.Transform.Position;
            if (weaponProjectile[0].Alive is { } gun && gun.UsesBulletPatterns())
                firestrafeDirection = (leader.Transform.Position - gun.Transform.Position).Flat.Normalized * -StrafeReach;
        }

        PointWeaponsAtTarget();
        UpdateFire();
    }

    public void PointWeaponsAtTarget()
    {
        var left = weaponProjectile[0].Alive is not { } first ? 0
            : first.GetBulletPattern().Alive is { } pattern ? 1 - pattern.IterationProgress
            : (float)first.GetCurrentClipAmmo() / Math.Max(first.GetClipCapacity(), 1);
        var point = OwnerBrain.VFireAtPos + Vector3.Lerp(-firestrafeDirection, firestrafeDirection, left);
        foreach (var gun in weaponProjectile)
            gun.Alive?.Transform.LookAt(point + Vector3.Up * Rng.Range(1, 1.5f));
    }

    public void UpdateFire()
    {
        foreach (var gun in weaponProjectile)
        {
            if (gun == null)
                continue;

            if (gun.UsesBulletPatterns())
            {
                gun.EnableBulletPatternFiring(true);
                continue;
            }

            var target = gun.Transform.Position + gun.Transform.Forward * 30;
            gun.UpdateTargetPosition(target);
            if (gun.FireMultiple(target, gun.GetCurrentClipAmmo()) || gun.IsReloading() || gun.GetCurrentClipAmmo() > 0)
                continue;

            gun.EnemyFireReallyEnd();
            gun.Reload(gun.GetReloadTime());
            firestrafeDirection = gun.Transform.Forward.Flat.Normalized * -StrafeReach;
        }
    }

    public void ForceWeaponFireOff()
    {
        foreach (var gun in weaponProjectile)
            gun.Alive?.StopFire(forceHideMuzzleFlash: true);
    }
}
