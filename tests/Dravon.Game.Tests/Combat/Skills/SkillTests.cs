using static Dravon.EquippedSkill;
using static Dravon.Game.Tests.SkillRaid;

namespace Dravon.Game.Tests;

public sealed class SkillTests
{
    const int Pip = 1, Brann = 2, Moss = 3, Fizz = 4, Root = 8, Coral = 16, Smokey = 17, Juniper = 18, Hum = 20;
    const int Dynamo = 24, Baker = 27, Thorn = 28, Lighthouse = 31;

    static float DamageDealt => MissionManager.Instance.Mission_dmgdt;

    /// <summary>What a shot of 1000 takes from the leader now.</summary>
    static float Harm() => FigureFixture.Shot(DamageElement.RED, 1000).GetHitDamage(Leader.DamageHandlerRef);

    /// <summary>What a shot of the leader takes from a red guard now.</summary>
    static float Punch()
    {
        var guard = new DamageReceiver();
        guard.ParseReceiver(DamageElement.RED, "");
        return Leader.GetWeaponProjectile()!.AttackDamageHandler!.ApplyToReceiver(guard);
    }

    static float WholeDamage(EquippedSkill skill, EnemyBaseController guard) => ApplyBuildingDamage
        .NewAttacker(skill.Def, DamageElementNames.FromName(skill.Def.DamageElement), skill.SquadAttack * skill.Def.AttackScale)
        .ApplyToReceiver(guard.DamageHandlerRef!);

    /// <summary>What a skill takes from a guard.</summary>
    static float Deal(SkillRaid raid, int slot, EnemyBaseController guard)
    {
        var (dealt, health) = (0f, guard.GetHealth());
        var skill = raid.Fire(slot);
        raid.Game.WaitUntil(
            () =>
            {
                dealt += health - guard.GetHealth();
                health = guard.GetHealth();
                return !skill.IsRunning;
            },
            "its end");
        return dealt;
    }

    static SkillRaid Quiet(params int[] members)
    {
        var (raid, steps) = (new SkillRaid(members), 0);
        raid.Game.WaitUntil(() =>
        {
            raid.HoldFire();
            return ++steps > 4 * Clock.Rate && ProjectileManager.Instance.EnemyProjectiles.Count == 0;
        }, "the last guard and the last shot");
        return raid;
    }

    [Theory]
    [InlineData("", TriggerCondition.None, 0)]
    [InlineData("OnSquadHealth<35", TriggerCondition.OnSquadHealth, 35)]
    [InlineData("OnSquadHealth<low", TriggerCondition.None, 0)]
    [InlineData("OnCoverPoint", TriggerCondition.OnCoverPoint, 0)]
    [InlineData("OnCoverPoint OnSquadHealth<2.5", TriggerCondition.OnSquadHealth, 2.5f)]
    public void A_trigger_is_read_from_its_text(string text, TriggerCondition trigger, float threshold)
    {
        var skill = new EquippedSkill(new() { TriggerCondition = text }, 0, new MetaID(1), 0);

        Assert.Equal((trigger, threshold), (skill.Trigger, skill.TriggerConditionValue));
    }

    [Theory]
    [InlineData(Pip)] // as repeated hits
    [InlineData(Brann)] // by its effect's timeline
    public void An_attack_deals_its_multiple_to_each_guard_then_rests_until_its_uses_are_gone(int owner)
    {
        using var raid = Quiet(Juniper, owner);
        var (guard, skill) = (raid.Guards[0], Skills.GetEquippedSkill(1)!);
        var expected = WholeDamage(skill, guard);
        for (var use = 1; use <= skill.Def.Uses; use++)
        {
            Assert.Equal(expected, Deal(raid, slot: 1, guard), tolerance: 8);
            Assert.False(Skills.CanActivateSkillButton(1));

            raid.Game.Run($"wait {skill.Def.Cooldown - 1}");
            Assert.False(Skills.CanActivateSkillButton(1));
            raid.Game.Run("wait 1.1");
            Assert.Equal(use < skill.Def.Uses, Skills.CanActivateSkillButton(1));
        }

        Assert.Equal(skill.Def.Uses, Skills.SkillsUsedCount);
    }

    [Fact]
    public void Nobody_steps_out_into_an_attack_that_sweeps_the_place()
    {
        using var raid = new SkillRaid([Juniper, Pip]);
        raid.Building.SetHealth(1e7f, 1e7f);
        var skill = raid.Fire(1);
        raid.Game.WaitUntil(() => raid.Guards.Length == 0, "the fall of all who stood there");
        Assert.True(skill.IsRunning);
        raid.Game.WaitUntil(() => raid.Guards.Length > 0, "the next wave");

        Assert.False(skill.IsRunning);
    }

    [Fact]
    public void The_other_attacks_deal_their_multiples_too()
    {
        using var raid = Quiet(4, 21, 26, 30); // Special Delivery, Fireworks, Tsunami, Barrage
        var guard = raid.Guards[0];
        for (var slot = 0; slot < 4; slot++)
        {
            var dealt = Deal(raid, slot, guard);
            Assert.Equal(WholeDamage(Skills.GetEquippedSkill(slot)!, guard), dealt, tolerance: 16);
        }
    }

    [Fact]
    public void Repeated_hits_do_not_pass_to_the_next_guard_in_the_same_body()
    {
        using var raid = Quiet(Pip);
        var guard = raid.Guards[0];
        RepeatAttacker.AddRepeatAttacker(guard, Skills.GetEquippedSkill(0)!, interval: 0.5f, repeats: 8);
        raid.Game.Run("wait 0.2");
        var health = guard.GetHealth();
        Assert.True(health < guard.HealthComponent!.MaxHealth);

        guard.Host.Active = false;
        guard.Host.Active = true;
        raid.Game.Run("wait 1.5");
        Assert.Equal(health, guard.GetHealth());
    }

    [Fact]
    public void Buffs_hold_while_their_skills_run_also_for_the_second_member_who_has_one()
    {
        using var raid = Quiet(Moss, Root, Dynamo, Baker);
        var (harm, punch, shots) = (Harm(), Punch(), ShotsInTwoSeconds());

        var bark = raid.Fire(1);
        raid.Game.Run("wait 0.5");
        Assert.Equal(0.6f, Harm() / harm, tolerance: 0.01f);
        Assert.Contains(bark.IndividualEffects, effect => effect.Transform.Parent == Leader.Transform);

        raid.Fire(2);
        Assert.InRange(ShotsInTwoSeconds() / shots, 1.3f, 1.6f);

        var dealt = DamageDealt;
        var oven = raid.Fire(3);
        raid.Game.Run("wait 0.2");
        Assert.Equal(1.4f, Punch() / punch, tolerance: 0.01f);
        Assert.True(DamageDealt > dealt);

        raid.Game.WaitUntil(() => !oven.IsRunning, "the oven's end");
        Assert.Equal((harm, punch), (Harm(), Punch()));
        Assert.Equal(shots, ShotsInTwoSeconds(), tolerance: 1);

        float ShotsInTwoSeconds()
        {
            var gun = Leader.GetWeaponProjectile()!;
            gun.ForceFullReload();
            gun.ForceDisabled = false;
            raid.Game.Run("wait 2");
            gun.ForceDisabled = true;
            raid.Game.Run("wait 0.5");
            return gun.GetClipCapacity() - gun.GetCurrentClipAmmo();
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void Each_gun_fires_at_its_rate_and_each_rank_of_Quick_Fingers_shows(int rank)
    {
        using var raid = new SkillRaid(
            [Pip], prepare: player => player.Owns(AttributeCardDefinition.Carrier).Owns($"attributeSkTempo_{rank}"));
        raid.HoldFire();
        var (gun, shots) = (Leader.GetWeaponProjectile()!, 0);
        gun.OnFireEvent += (fired, _) => shots += fired;
        foreach (var kind in (string[])["popgun", "carbine", "rattler", "burner", "scatter", "needle", "lobber"])
        {
            gun.BindWeaponDB(WeaponDatabase.CreateWeaponInstance($"{kind}_RED"));
            gun.ForceDisabled = false;
            raid.Game.Run("wait 1");
            shots = 0;
            raid.Game.Run("wait 20");
            gun.ForceDisabled = true;
            raid.Game.Run("wait 0.2");
            Assert.Equal(20 * gun.GetBulletsPerSecond() * (1 + 0.02f * rank), shots, tolerance: 1.1f);
        }
    }

    [Fact]
    public void Keen_Eye_has_no_button_and_works_until_its_owner_falls()
    {
        using var raid = Quiet(Pip, Juniper);
        var punch = Punch();
        raid.OpenCards();
        Assert.Equal((true, false), (Driver.Locate!("Button:SB1") != null, Driver.Locate("Button:SB2") != null));

        Squad.SetSquadIndexAlive(1, false);

        Assert.Equal(1.12f, punch / Punch(), tolerance: 0.005f);
    }

    [Fact]
    public void A_blast_breaks_into_a_wall_and_every_name_in_the_data_has_its_own_effect()
    {
        using var raid = new SkillRaid([Moss, Fizz], isle: "isle05");
        Leader.GetWeaponProjectile()!.ForceDisabled = true;
        raid.SkipTo(building => building.DestructibleGroup != null);
        var wall = raid.Building.DestructibleGroup!;
        var before = wall.CurrentHealth;
        raid.Fire(1);
        raid.Game.Run("wait 1.5");
        Assert.True(wall.CurrentHealth < before);

        // A wrong name would quietly show the default.
        var names = Json.Read<SquadSkillDefinition[]>(File.ReadAllText($"{Repository.Content}/server/SquadSkills.JSON"))
            .SelectMany(skill => skill.IndividualEffectNames.Concat([skill.EffectName, skill.IconRef, skill.AreaPrefab]));
        Assert.All(
            names.Where(name => name.Length > 0),
            name => Assert.Equal(name, GameResourceHolder.Instance!.GetReferencedSpecialAttackPrefab(name)!.Name));
    }

    [Fact]
    public void Healing_reaches_the_living_up_to_their_full_health_and_an_area_only_him_who_stands_in_it()
    {
        using var raid = Quiet(Coral, Lighthouse, Smokey, Pip);
        SetHealth(1, 1, 1, 1);
        Assert.False(Skills.CanActivateSkillButton(0));
        SetHealth(0.5f, 0.9f, 0.5f, 0);

        raid.Fire(0);
        Assert.Equal([0.8f, 1, 0.8f, 0], Healths());

        SetHealth(0.5f, 0.5f, 0.5f, 0);
        raid.Game.Run("move to 0.1 0.2\nwait 1.5\nrelease");
        raid.Game.WaitUntil(() => Clock.Scale < 0.1f, "slow motion");
        raid.Game.Run("tap \"Button:SB2\"\nwait 0.05\npress 0.1 0.2\nwait 2");
        Assert.InRange(Healths()[0], 0.58f, 0.61f);
        Assert.Equal(0.5f, Healths()[1]);

        raid.Game.Run("move to 0.95 0.2\nwait 0.5");
        var outside = Healths()[0];
        raid.Game.Run("wait 1");
        Assert.Equal(outside, Healths()[0]);
        Assert.Empty(Skills.GetEquippedSkill(1)!.IndividualEffects);

        // Smokey's fires by itself, and only once.
        foreach (var expected in (float[])[0.7f, 0.3f])
        {
            SetHealth(0.3f, 0.3f, 0.3f, 0);
            raid.Game.Run("wait 2.5");
            Assert.Equal([expected, expected, expected, 0], Healths());
        }

        static float[] Healths() => [.. Enumerable.Range(0, 4).Select(slot => MathF.Round(HealthOf(slot).NormalisedHealth(), 2))];

        static void SetHealth(params float[] shares)
        {
            foreach (var (slot, share) in shares.Index())
                HealthOf(slot).SetHealth(HealthOf(slot).MaxHealth * share);
        }
    }

    [Theory]
    [InlineData(0.5f)] // he still lies in the field
    [InlineData(3f)] // the next one has taken over
    public void Rally_puts_a_fallen_member_back_on_his_feet(float secondsLater)
    {
        using var raid = Quiet(Pip, Thorn);
        Assert.False(Skills.CanActivateSkillButton(1));
        var pip = Leader;
        HealthOf(0).SetHealth(0);
        raid.Game.Run($"wait {secondsLater}");

        if (Leader == pip)
            Assert.True(Skills.ActivateSkillButton(1));
        else
            raid.Fire(1);
        raid.Game.Run("wait 2");
        Assert.Equal(0.5f, HealthOf(0).NormalisedHealth(), tolerance: 0.01f);
        if (Leader != pip)
            raid.Swap(0);

        pip.GetWeaponProjectile()!.ForceDisabled = false;
        raid.Game.WaitUntil(() => pip.GetWeaponProjectile()!.GetCurrentClipAmmo() < 20, "his shots", seconds: 5);
        Assert.Equal(Animator.Hash("FullBody.Move"), pip.AiBrain!.OwnerAnim!.Current().Path);
        Assert.True(Squad.IsSquadIndexAlive(0) && pip.GetWeapon()!.IsBelow(pip.Transform));

        HealthOf(0).SetHealth(0);
        raid.Game.WaitUntil(() => Leader != pip, "his second fall", seconds: 3);
    }

    [Fact]
    public void A_switch_spends_its_time_only_while_on_and_nothing_is_spent_without_a_building()
    {
        using var raid = Quiet(Hum, Pip);
        var feedback = raid.Fire(0);
        raid.Game.Run("wait 1");
        Assert.True(Skills.IsAlternateFireActive(0) && Skills.ActivateSkillButton(0));
        var left = feedback.DurationTimer;
        raid.Game.Run("wait 7");
        Assert.Equal((left, false), (feedback.DurationTimer, Skills.IsAlternateFireActive(0)));
        Assert.True(Skills.ActivateSkillButton(0));
        raid.Game.Run($"wait {left + 0.1f}");
        Assert.False(Skills.CanActivateSkillButton(0));

        raid.Game.WinFight();
        raid.Game.WaitUntil(() => DravonGameController.Instance.GetSectionBuilding(true) == null, "the ruin");
        var used = Skills.SkillsUsedCount;
        Assert.False(Skills.ActivateSkillButton(1));
        Assert.Equal((used, 0), (Skills.SkillsUsedCount, Skills.GetEquippedSkill(1)!.UsedCount));
    }

    [Fact]
    public void Skills_can_disable_and_reset_the_others_and_cost_their_owner_health()
    {
        using var raid = Quiet(Pip, Brann, Moss, Coral);
        var (own, others) = (Skills.GetEquippedSkill(0)!, Enumerable.Range(1, 3));
        var (disable, reset) = (Like(own, "DisableSkills", "OwnerHealth:-25"), Like(own, "ResetSkills:4"));
        HealthOf(0).Reset();

        Skills.ActivateSkill(disable);
        Assert.DoesNotContain(others, Skills.CanActivateSkillButton);
        Assert.Equal(0.75f, HealthOf(0).NormalisedHealth(), tolerance: 0.01f);

        Skills.ActivateSkill(Like(own, "ResetSkills:2"));
        Assert.Equal(2, Enumerable.Range(0, 4).Count(Skills.CanActivateSkillButton));
        Skills.ActivateSkill(reset);
        Assert.Equal(4, Enumerable.Range(0, 4).Count(Skills.CanActivateSkillButton));

        static EquippedSkill Like(EquippedSkill model, params string[] extras) =>
            new(new() { ExtraEffects = extras }, 0, model.OwnerID, 0);
    }
}
