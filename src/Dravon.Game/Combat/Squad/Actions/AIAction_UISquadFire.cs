namespace Dravon;

/// <summary>A member on show in a menu fires straight ahead, from the event "UIFireStart" until "UIFireEnd".</summary>
public sealed class AIAction_UISquadFire : AIAction_SquadMember
{
    /// <summary>The time it takes to raise the gun.</summary>
    const float RaiseSeconds = 0.15f;

    /// <summary>For a thrown weapon that names no range.</summary>
    const float DefaultThrow = 5;

    static readonly int AnimID_Fire = Animator.Hash("Fire"), AnimID_Weapon = Animator.Hash("Weapon");

    public bool FireActive;
    public float FireDelay = RaiseSeconds;

    readonly List<WeaponProjectile> colouredWeapons = [];
    WeaponProjectile? activeColouredWeapon;
    Vector3 vFireAt;

    public override string ActionTokenName => "uisquadfire";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        foreach (var marker in OwnerBrain.Host.AllBelow<TargetMarker>(inactive: true))
            marker.Type = TargetMarker.TargetType.Squad;
    }

    public override void PostWeaponAdd()
    {
        if (Weapons.FirstOrDefault().Alive is { } first)
            Anim.Alive?.SetFloat(AnimID_Weapon, first.WeaponDBInstance?.AnimType switch { "RO" => 0, "SH" => 1, _ => 2 });
        foreach (var weapon in Weapons)
            weapon.Alive?.OnCreateThrown += ThrownCreatedCallback;
    }

    public override void OnRemove()
    {
        foreach (var weapon in Weapons)
            weapon.Alive?.OnCreateThrown -= ThrownCreatedCallback;
    }

    public override int EvaluateWeight()
    {
        if (FireDelay <= 0)
            return ActionWeights.BACKGROUND;

        FireDelay -= Clock.Delta;
        return 0;
    }

    public override void BrainAwakeUpdate()
    {
        if (!FireActive)
            return;

        vFireAt = GetFireAtPosition();
        FireWeapons();
    }

    public override void UserEvent(string id, object? data)
    {
        if (id == "UIFireStart")
        {
            (FireDelay, FireActive) = (RaiseSeconds, true);
            ActivateRandomColorWeapon();
            SetMuzzleFlashLayer();
        }
        else if (id == "UIFireEnd")
        {
            SetMuzzleFlashLayer();
            FireActive = false;
        }

        Anim.Alive?.SetBool(AnimID_Fire, FireActive);
        if (!FireActive)
            StopFiringWeapons();
    }

    Vector3 GetFireAtPosition() => OwnerBrain.Transform.Position + Vector3.Up + OwnerBrain.Transform.Forward * 30;

    /// <summary>Of the weapons that each suit one colour of building, a test shows only one.</summary>
    void ActivateRandomColorWeapon()
    {
        colouredWeapons.Clear();
        foreach (var weapon in Weapons)
        {
            if (weapon != null && weapon.WeaponDBInstance?.FriendlyID?.Contains("ACTIVE_") == true)
                colouredWeapons.Add(weapon);
        }

        if (colouredWeapons.Count > 0)
            activeColouredWeapon = colouredWeapons[Rng.Range(0, colouredWeapons.Count)];
    }

    /// <summary>The menu's camera shows this layer only during a test.</summary>
    void SetMuzzleFlashLayer()
    {
        foreach (var weapon in Weapons)
            weapon.Alive?.MuzzleFlashController.Alive?.Host.SetLayer((int)Layers.User_Projectile, below: true);
    }

    /// <summary>A weapon that is held back by its colour holds back all after it.</summary>
    void FireWeapons()
    {
        var skip = false;
        for (var i = 0; i < Weapons.Count; i++)
        {
            if (Weapons[i].Alive is not { } weapon)
                continue;

            skip |= weapon != activeColouredWeapon && colouredWeapons.Contains(weapon);
            if (skip)
                Silence(weapon, hideMuzzleFlash: false);
            else
                UpdateFiring(weapon);
        }
    }

    void UpdateFiring(WeaponProjectile weapon)
    {
        if (weapon.GetCurrentClipAmmo() < 1)
            weapon.ForceFullReload();
        if (!IsWeaponReady(weapon) || weapon.Name.Contains("BETA"))
            return;

        if (weapon.UsesBulletPatterns())
            weapon.EnableBulletPatternFiring(true, vFireAt);
        else
            weapon.FireMultiple(vFireAt, 1);
    }

    void ThrownCreatedCallback(WeaponThrown thrown, WeaponProjectile firer) =>
        AimThrown(thrown, firer, otherRange: DefaultThrow);
}

/// <summary>What a member on show in a menu does all the time: nothing.</summary>
public sealed class AIAction_UISquadIdle : AIAction_SquadMember
{
    public override string ActionTokenName => "uisquadidle";

    public override int EvaluateWeight() => 10001;
}

/// <summary>Shows two values of its AI string in the brain's status, for trying out weapons.</summary>
public sealed class AIAction_DebugWeapons : AIAction_SquadMember
{
    public int WeaponTestIndex = 1;
    public string WeaponTestString = "";

    public override string ActionTokenName => "debugweapons";

    public override int EvaluateWeight() => ActionWeights.BACKGROUND;

    public override string ActionStatus() => $"{BasicStatus()} {WeaponTestIndex} {WeaponTestString}!";
}
