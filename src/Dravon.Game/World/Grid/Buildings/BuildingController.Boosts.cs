/*
 * Turns a building's buffs into health and defenders for an attack. ApplyBoosts has to come first:
 * it sets the health, starts the count of defenders and plans the reinforcements, which
 * UpdateTroopBoosts then hands out by a timer. The plan lies in the troopBoost fields, and an
 * increment of 0 health means that there is none.
 */
namespace Dravon;

public sealed partial class BuildingController
{
    const float DefaultTroopBoostRate = 15;

    /// <summary>With no more health than this it gets no reinforcements.</summary>
    const float LeastBoostedHealth = 0.1f;

    float troopBoostRate;
    float troopBoostHPInc;
    float troopBoostTimeTillNextBoost;
    int troopBoostKillsInc;

    /// <summary>Turns its buffs into health and defenders, when the squad is on its way to it.</summary>
    public void ApplyBoosts()
    {
        if (GetBuildingCardDefinition() is not { } definition)
            return;

        var kind = definition.BaseDefinition();
        var receiver = DefenceFigures.Receiver(ActiveCard?.Element() ?? DamageElement.Undefined, kind);
        var forceOwnBuffs = MissionManager.ActiveMissionInstance?.IsLocalBaseTestMission ?? true;

        buildingHealth = Host.GetOrAdd<Health>();
        // Damage already taken is carried over: 1000 hit points buffed to 1200, with 200 missing,
        // give 1000, which is then also the full health.
        var missing = MathF.Max(0, buildingHealth.MaxHealth - buildingHealth.GetHealth());
        var health = Buffed(definition.HitPoints, BuffManager.BuildingHPHash, receiver, forceOwnBuffs, this) - missing;
        buildingHealth.SetFullHealth(health, health);

        (troopBoostHPInc, troopBoostTimeTillNextBoost, troopBoostKillsInc) = (0, 0, 0);
        var defenders = CountDefenders(ActiveCard, (int)health);
        Defenders.Begin(IsHeadquarters
            ? defenders
            : (int)Buffed(defenders, BuffManager.BoostTroopCountHash, null, forceOwnBuffs: false, this));
        // PlanTroopBoosts divides by the defenders at first, so there must be some.
        if (!IsHeadquarters && kind.CanGetMoreGuards() && Defenders.AtFirst > 0)
            PlanTroopBoosts(receiver, forceOwnBuffs, health);
    }

    /// <summary>
    /// Called in each step of the attack. The defenders of a boost are worth just the health that it adds.
    /// </summary>
    public void UpdateTroopBoosts()
    {
        if (troopBoostHPInc <= 0 || GetCurrentHealth() <= LeastBoostedHealth)
            return;

        troopBoostTimeTillNextBoost -= Clock.Delta;
        if (troopBoostTimeTillNextBoost > 0)
            return;

        // Added rather than set, so the overshoot is not lost: at a rate of 15, a timer at -0.02
        // goes to 14.98.
        troopBoostTimeTillNextBoost += troopBoostRate;
        buildingHealth.Alive?.SetHealth(GetCurrentHealth() + troopBoostHPInc);
        Defenders.Reinforce(troopBoostKillsInc);
    }

    void PlanTroopBoosts(DamageReceiver receiver, bool forceOwnBuffs, float health)
    {
        var boost = Buffed(0, BuffManager.BoostTroopHash, receiver, forceOwnBuffs, this);
        if (boost <= 0)
            return;

        var rate = Buffed(0, BuffManager.BoostTroopRateHash, receiver, forceOwnBuffs, this);
        troopBoostTimeTillNextBoost = troopBoostRate = rate == 0 ? DefaultTroopBoostRate : rate;
        troopBoostKillsInc = (int)MathF.Round(boost);
        // With 1000 health and 20 defenders, a boost of 2 adds 100 health. A boost that rounds to
        // 0 adds none, which turns reinforcements off.
        troopBoostHPInc = health * troopBoostKillsInc / Defenders.AtFirst;
    }
}
