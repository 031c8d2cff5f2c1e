/*
 * Carries out the firing of a skill. ActivateSkill first places the visible effect, then books the
 * use, sets the timers, applies the one-off extra effects and creates the buff area, and last has
 * the rates worked out anew. ApplyLastingEffects is the part for later steps: it heals within an
 * area and names the member who wears the skill's individual effects. Health changes go through
 * SetDamage, where a negative amount is a gain.
 */
using static Dravon.BuffManager;

namespace Dravon;

// What happens when a skill fires.
public sealed partial class SquadSkillManager
{
    /// <summary>The wait of a skill that another has disabled.</summary>
    const float ForGood = 100_000_000;

    /// <summary>Fires it, ready or not.</summary>
    /// <returns>False if its effect needs a building and none stands: then nothing is spent.</returns>
    public bool ActivateSkill(EquippedSkill skill)
    {
        // Must come before any counter changes, since a failure here may not cost a use or a
        // cooldown.
        if (!PlaceEffect(skill))
            return false;

        MissionManager.Instance.RegisterAbilityUsed(skill.FriendlyID);
        SkillsUsedCount++;
        skill.UsedCount++;
        // A switch only flips; its remaining time was set when it was equipped and is used up
        // while it is on. For others the cooldown starts to fall only after the duration has run
        // out.
        if (skill.IsSwitch)
            skill.SwitchActive = !skill.SwitchActive;
        else
            (skill.DurationTimer, skill.CooldownTimer) = (skill.Def.Duration, skill.Def.Cooldown);

        // Names that match none of these do nothing at this point; the area's healing, for one, is
        // left to ApplyLastingEffects.
        foreach (var (name, value) in skill.ExtraEffects)
        {
            if (name == SquadHealthHash)
                HealSquad(value);
            else if (name == DisableSkillsHash)
                Others(skill).ForEach(other => other.CooldownTimer = ForGood);
            else if (name == ResetSkillsHash)
                ResetSome(Others(skill), value);
            else if (name == ReviveSquadHash)
                ReviveOne(value);
            else if (name == OwnerHealthHash)
                ChangeOwnerHealth(skill, value);
        }

        if (skill.IsArea)
            BuffManager.Instance.CreateBuffArea(skill.Def);
        // Comes after the timers and the area, so that the new rates take them into account.
        UpdateSkillEffects();
        return true;
    }

    static bool HasFallen(EnemyBaseController member) => member != null && member.IsDead();

    static bool IsHurt(EnemyBaseController member) =>
        member.Alive?.HealthComponent.Alive is { Value: > 0 } health && health.Value < health.MaxHealth;

    /// <returns>Whom the skill's individual effects sit on in this step.</returns>
    static SceneObject? ApplyLastingEffects(EquippedSkill skill)
    {
        // With no active member the null makes KeepEffectsOn take the effects away.
        if (Squad.GetActiveSquadMember().Alive is not { } member)
            return null;

        var affected = false;
        foreach (var (name, value) in skill.ExtraEffects)
        {
            // The value is per cent per second: 5 at a step of 0.02 seconds heals 0.1 per cent of
            // full health.
            if (name == AreaSquadHealthHash
                && BuffManager.Instance.IsInBuffArea(skill.FriendlyID, member.Transform.Position) != null)
                affected |= Heal(member, value * Clock.Delta);
            else
                affected |= name == SquadHealthHash || name == ResetSkillsHash;
        }

        return affected ? member.Host : null;
    }

    /// <returns>False for the dead, whom it does not help.</returns>
    static bool Heal(EnemyBaseController? member, float percent)
    {
        if (member.Alive?.HealthComponent.Alive is not { Value: > 0 } health)
            return false;

        // With 150 of 200 health, 30 per cent would give 210, which is capped at 200, so the
        // damage is -50.
        health.SetDamage(health.Value - MathF.Min(health.Value + percent * health.MaxHealth / 100, health.MaxHealth));
        return true;
    }

    static void HealSquad(float percent)
    {
        foreach (var member in Squad.GetSquad())
            Heal(member, percent);
        Squad.ModifyHealthPercent(percent);
    }

    /// <summary>Every choice of so many is equally likely.</summary>
    static void ResetSome(List<EquippedSkill> skills, float count)
    {
        for (var i = 0; i < skills.Count; i++)
        {
            // The chance is the resets still due over the skills still to come. For 1 of 3 it is
            // 1/3, then 1/2, then 1/1, which gives each skill 1/3 overall. A skill that is running
            // keeps its remaining duration.
            if (Rng.Value >= count / (skills.Count - i))
                continue;

            (skills[i].UsedCount, skills[i].CooldownTimer) = (0, 0);
            count--;
        }
    }

    static void ReviveOne(float percent)
    {
        var squad = Squad.GetSquad();
        if (squad.FindAll(HasFallen) is not [_, ..] fallen)
            return;

        var member = fallen[Rng.Range(0, fallen.Count)];
        member.HealthComponent!.SetHealth(member.HealthComponent.MaxHealth * percent / 100);
        member.Revived = true;
        // Takes the index in the whole squad, not the one in the list of the fallen.
        Squad.SetSquadIndexAlive(squad.IndexOf(member), true);
        member.ReattachWeapon();
        HUD_UI2D.UpdateInUse();
    }

    /// <summary>A gain may go beyond his full health.</summary>
    static void ChangeOwnerHealth(EquippedSkill skill, float percent)
    {
        var slot = Squad.GetSquadIdx(skill.OwnerKey);
        if (Squad.GetSquadController(slot).Alive?.HealthComponent.Alive is { } health)
        {
            // With 200 full health, 50 per cent becomes -100 damage, a gain, and -25 becomes 50
            // damage, which may kill him; hence the test below.
            health.SetDamage(health.MaxHealth * percent / -100);
            if (health.IsDead())
                Squad.SetSquadIndexAlive(slot, false);
        }

        HUD_UI2D.UpdateInUse();
    }

    /// <summary>
    /// Compares objects, not names, so another member's skill of the same id is included.
    /// </summary>
    List<EquippedSkill> Others(EquippedSkill skill) => equippedSkills.FindAll(other => other != skill);

    /// <summary>Puts the skill's effect, if it has one, before the building, upright and facing the camera.</summary>
    /// <returns>False for want of a building.</returns>
    bool PlaceEffect(EquippedSkill skill)
    {
        var def = skill.Def;
        // Nothing to place is no failure: the skill still fires.
        if (def.EffectName.Length == 0 || skill.IsArea
            || GameResourceHolder.Instance.Alive?.GetReferencedSpecialAttackPrefab(def.EffectName).Alive is not { } template)
            return true;

        var combat = DravonGameController.Instance;
        if ((combat.GetActiveBuilding(true).Alive ?? combat.GetSectionBuilding(true)).Alive is not { } building)
            return false;

        var place = (building.SpecialAttackPositioner.Alive ?? building.Host).Transform.Position;
        // Flattening the direction keeps the effect upright though the camera looks from above.
        // Without a camera it stands a quarter turn from the building.
        var turn = CameraManager.GetMainCamera().Alive is { } camera
            ? Quaternion.Look((camera.Transform.Position - place).Flat)
            : Quaternion.Euler(building.Transform.EulerAngles + new Vector3(0, 90, 0));
        var effect = SceneManager.ObjectPools?.Instantiate(template, place, turn);

        // The pool may have lent the same object to another member's skill before.
        TimelineToSkill(effect)?.Timeline = null;
        skill.Timeline = effect;
        effect.Alive?.Below<MaterialColorTintMessage>().Alive?.SetElement(def.DamageElement);
        // Stretches the effect over the skill's time: a Duration of twice AuthoredEffectSeconds
        // gives a scale of 0.5.
        if (def is { EffectName: "PlayerShield", Duration: > 0 })
            effect.Alive?.Below<TimeModifier>().Alive?.TimeScale = AuthoredEffectSeconds / def.Duration;
        return true;
    }
}
