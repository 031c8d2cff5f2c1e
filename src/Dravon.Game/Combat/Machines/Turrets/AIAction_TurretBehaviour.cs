namespace Dravon;

/// <summary>Carries what an AI string says about a gun: how it turns, whose health it has, and what it counts as.</summary>
public sealed class AIAction_TurretBehaviour : MachineAction
{
    /// <summary>Leaves the value of the template.</summary>
    public const float BEHAVIOURDEFAULT = -9999.9f;

    const string FromBuilding = "frombuilding", ToBuilding = "tobuilding";

    public float TurnTime = BEHAVIOURDEFAULT, TurnDelay = BEHAVIOURDEFAULT, TurnEasing = BEHAVIOURDEFAULT;
    public float PitchTime = BEHAVIOURDEFAULT, PitchDelay = BEHAVIOURDEFAULT, PitchEasing = BEHAVIOURDEFAULT;

    /// <summary>A <see cref="TurretController.AimOrder"/>, or -1.</summary>
    public int AimMode = -1;

    /// <summary>"frombuilding" takes the building's health, "tobuilding" gives it that of the gun.</summary>
    public string HealthType = "";

    /// <summary>With "." between the names, and for each blank of the damage string.</summary>
    public string AttackPatterns = "", DamageModifier = "";

    /// <summary>"turret", "ranged" or "vehicle".</summary>
    public string TurretType = "none";

    public override string ActionName => "AIAction_SetBrainProperties - SHOULD BE REMOVED AFTER PROCESSING";

    public override string ActionTokenName => "brain";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        OwnerBrain.NormaliseCalcFrom = AIBrain.NormalisedCalc.FromFeet;
        OwnerBrain.ProcessDamageModifier(DamageModifier);
    }

    public override void LateInit()
    {
        if (OwnerBrain.Host.Below<TurretController>().Alive is { } turret)
            SetupTurretBehaviourValues(turret);

        if (HealthType == FromBuilding)
            OwnerBrain.SetHealthFromOwnerBuilding();
        else if (HealthType == ToBuilding)
            OwnerBrain.SetBuildingHealthFromAIHealth(initialiseMaxHealth: true);

        OwnerBrain.AddTargetMarker(
            TargetMarker.TargetType.EnemyTurret, assignBuilding: true, forceActive: false, forceNewType: true);
        foreach (var weapon in Weapons)
        {
            if (weapon == null)
                continue;

            weapon.Owner = TurretType switch
            {
                "turret" => Weapon.OwnerType.EnemyTurret,
                "ranged" => Weapon.OwnerType.EnemyTurretRanged,
                "vehicle" => Weapon.OwnerType.EnemyVehicle,
                _ => weapon.Owner,
            };
        }
    }

    public override int EvaluateWeight()
    {
        if (HealthType == ToBuilding && OwnerBrain.IsInFight)
        {
            OwnerBrain.SetBuildingHealthFromAIHealth(initialiseMaxHealth: true);
            HUD_UI2D.Registered.Alive?.ShowEnemyKillsHUD(null);
        }

        return 0;
    }

    void SetupTurretBehaviourValues(TurretController turret)
    {
        Give(TurnTime, ref turret.TurnTime);
        Give(TurnDelay, ref turret.TurnDelay);
        Give(TurnEasing, ref turret.TurnEasing);
        Give(PitchTime, ref turret.PitchTime);
        Give(PitchDelay, ref turret.PitchDelay);
        Give(PitchEasing, ref turret.PitchEasing);
        if (AimMode != -1)
            turret.SetAimMode((TurretController.AimOrder)AimMode);
        if (AttackPatterns.Length > 0)
            turret.AttackPatternManager.Alive?.SetAttackPatternString(AttackPatterns);

        static void Give(float setting, ref float to) => to = setting == BEHAVIOURDEFAULT ? to : setting;
    }
}
