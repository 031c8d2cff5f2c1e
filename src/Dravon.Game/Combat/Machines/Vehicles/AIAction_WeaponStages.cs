namespace Dravon;

/// <summary>Brings out more or other weapons as a machine's health falls, or as a countdown runs out.</summary>
public sealed class AIAction_WeaponStages : MachineAction
{
    public enum StageControllers
    {
        None = -1,
        Health,
        Time,
    }

    /// <summary>One of <see cref="StageControllers"/>.</summary>
    public int StageType;

    /// <summary>For each weapon, the share of health or time from which on it is armed.</summary>
    public List<float> StageValues = [];

    /// <summary>Only the last weapon that is due is armed.</summary>
    public bool Single;

    public float Countdown = -1;

    readonly List<WeaponProjectile> weaponProjectiles = [];
    float countdownCurrent = -1, stageValue = 1;

    public override string ActionTokenName => "weaponstages";

    public override void LateInit() => countdownCurrent = Countdown;

    public override void PostWeaponAdd()
    {
        weaponProjectiles.Clear();
        OwnerBrain.Host.AllBelow(weaponProjectiles);
        ApplyStages();
    }

    public override int EvaluateWeight()
    {
        if (OwnerBrain.IsDead)
            return 0;

        countdownCurrent = MathF.Max(countdownCurrent - Clock.Delta, 0);
        return weaponProjectiles.Count == StageValues.Count ? ActionWeights.BACKGROUND : 0;
    }

    public override void BrainAwakeUpdate()
    {
        var previousStageValue = stageValue;
        stageValue = (StageControllers)StageType switch
        {
            StageControllers.Time => Countdown > 0 ? countdownCurrent / Countdown : 0,
            StageControllers.Health => Health.Alive?.NormalisedHealth() ?? stageValue,
            _ => stageValue,
        };
        if (stageValue != previousStageValue)
            ApplyStages();
    }

    public override string ActionStatus() =>
        $"{BasicStatus()}\nweapon count {weaponProjectiles.Count} stage count {StageValues.Count} "
        + $"{string.Concat(StageValues.Select(value => $"{value},"))}\nValue {stageValue}\nType {StageType}";

    /// <summary>A weapon that stays armed is not switched off in between: its pattern would never get to a shot.</summary>
    void ApplyStages()
    {
        var laterIsArmed = false;
        for (var i = weaponProjectiles.Count - 1; i >= 0; i--)
        {
            var armed = i < StageValues.Count && stageValue <= StageValues[i] && !(Single && laterIsArmed);
            laterIsArmed |= armed;
            weaponProjectiles[i].Alive?.Host.Active = armed;
            weaponProjectiles[i].Alive?.EnableBulletPatternFiring(armed);
        }
    }
}
