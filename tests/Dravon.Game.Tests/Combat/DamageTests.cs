using static Dravon.DamageHandlerBase;

namespace Dravon.Game.Tests;

public sealed class DamageTests : CoreTest
{
    const string Factors = "RED%%50 GREEN%%200 BLUE%%100 PURPLE%%100 YELLOW%%100";

    static DamageAttacker Attacker(string text)
    {
        var attacker = new DamageAttacker();
        attacker.ParseAttacker(text);
        return attacker;
    }

    static DamageReceiver Receiver(string text)
    {
        var receiver = new DamageReceiver();
        receiver.ParseReceiver(text);
        return receiver;
    }

    [Theory]
    [InlineData("RED=100 GREEN=50 ALL%+20 RED#+10", 132)]
    [InlineData("RED%+50 RED=100", 150)] // by operator, not by place
    [InlineData("RED=100  RED=40 ", 40)]
    [InlineData("red=12.5", 12.5f)]
    [InlineData("RED=100 RED%+50 RED%+50", 225)]
    [InlineData("RED=100 RED#-20 RED%%50 RED%-25", 30)]
    [InlineData("ALL%%50", 0)]
    [InlineData("RED=100 RED=1=2 nonsense", 100)]
    public void An_attack_is_worked_out_operator_by_operator(string text, float red) =>
        Assert.Equal(red, Attacker(text).GetResolvedDamage("RED"));

    [Fact]
    public void Only_capitals_and_switches_turn_a_key_on() =>
        Assert.Equal(["TANK", "BLUE"], Attacker("BLUE=80 red=1 vehicle%+50 tank_ON").ActiveKeys.Keys);

    [Fact]
    public void A_token_without_a_number_is_reported_and_the_rest_still_counts()
    {
        Assert.Equal(110, Attacker("RED=100 RED%+-5 RED%+10").GetResolvedDamage("RED"));
        Assert.Contains("RED%+-5", Assert.Single(Logged.Problems));
    }

    [Fact]
    public void ALL_changes_what_a_receiver_lists_and_lists_nothing()
    {
        var records = Receiver("RED%%50 GREEN%%150 BLUE#-5 ALL%%200 RED%+25 RED%+25 tank_ON").Receivers!;

        Assert.Equal(
            [("BLUE", -5f, 2f), ("GREEN", 0, 3), ("RED", 0, 2)],
            records.Select(record => (record.Key, record.Value.SetValue, record.Value.MulValue)).Order());
        Assert.Empty(Receiver("ALL%%200").Receivers!);
    }

    [Theory]
    [InlineData("RED=100 GREEN=50 vehicle%+50", $"{Factors} vehicle_ON", 225)]
    [InlineData("RED=100 GREEN=50 vehicle%+50", Factors, 150)]
    [InlineData("RED=100 GREEN=50 vehicle%+50", $"{Factors} VEHICLE%%100", 150)] // listed, so no boost
    [InlineData("RED=100 GREEN=50 VEHICLE%+50", Factors, 225)] // the attacker turns the key on itself
    [InlineData("RED=3", "RED#-5", -2)]
    [InlineData("BLUE=10 FIRE=5", "RED%%50", 15)] // what is not listed passes unchanged
    public void A_hit_meets_the_receivers_factors_and_then_the_attackers_boosts(
        string attack, string body, float damage) =>
        Assert.Equal(damage, Attacker(attack).ApplyToReceiver(Receiver(body)));

    [Theory]
    [InlineData(Owner.Player, 200)]
    [InlineData(Owner.Enemy, 50)]
    [InlineData(Owner.Unknown, 100)]
    public void Each_side_has_its_scale(Owner side, float damage)
    {
        MetaConstsManager.Load("""{"damagePlayerScale":2,"damageEnemyScale":0.5}""");
        MetaConstsManager.ConcreteABTests();
        var attacker = Attacker("BLUE=100");
        attacker.SetOwner(side);

        Assert.Equal(damage, attacker.ApplyToReceiver(Receiver(Factors)));
    }

    [Fact]
    public void A_receiver_without_factors_cannot_be_hurt()
    {
        var colourless = new DamageReceiver();
        colourless.ParseReceiver(DamageElement.Undefined, " vehicle_ON");

        Assert.Equal(0, Attacker("RED=100").ApplyToReceiver(colourless));
        Assert.Equal(1, new HitInfo().GetHitDamage(colourless));
    }

    [Theory]
    [InlineData(ConditionComparison.Modulus, 3, "100 100 125 100")]
    [InlineData(ConditionComparison.GreatherThan, 1, "100 125 125 125")]
    [InlineData(ConditionComparison.Modulus, 0, "100 100 100 100")]
    public void A_condition_on_the_shot_counts_from_one(ConditionComparison comparison, float value, string damages)
    {
        var attacker = Attacker("BLUE=100");
        attacker.AddConditionList([new(ConditionType.Shotnum, comparison, value)], "BLUE%+25", "buff");
        attacker.ParseConditionStrings();

        var shots = Enumerable.Range(0, 4).Select(shot =>
        {
            attacker.UpdateConditions(shot, Vector3.Zero, 0, -1, -1);
            return attacker.ApplyToReceiver(Receiver(Factors));
        });

        Assert.Equal(damages, string.Join(' ', shots));
    }

    [Fact]
    public void Conditions_on_chance_share_one_draw_and_can_turn_a_key_on()
    {
        var attacker = Attacker("BLUE=100");
        attacker.AddConditionList([new(ConditionType.Rand, ConditionComparison.LessThan, 50)], "critical_ON", "a");
        attacker.AddConditionList([new(ConditionType.Rand, ConditionComparison.GreatherThan, 50)], "graze_ON", "b");
        attacker.ParseConditionStrings();
        var receiver = Receiver(Factors);

        for (var shot = 0; shot < 30; shot++)
        {
            attacker.UpdateConditions(shot, Vector3.Zero, 0, -1, forcedRandom: -1);
            Assert.NotEqual(attacker.IsKeyActive("CRITICAL", receiver), receiver.IsKeyActive("GRAZE", attacker));
        }
    }

    [Fact]
    public void Death_is_told_once_and_is_remembered_for_a_moment()
    {
        var health = new SceneObject("Guard").Add<Health>();
        var deaths = 0;
        health.OnDeathEvent += _ => deaths++;
        health.SetHealth(100);
        Loop.Step();

        health.SetDamage(20);
        health.IncrementHealth(50);
        Assert.Equal((100, 100), (health.GetHealth(), health.MaxHealth));

        health.SetDamage(105);
        health.SetDamage(5);
        Assert.Equal((1, 0, true), (deaths, health.GetHealth(), health.WasRecentlyAlive()));

        Loop.Step(7);
        health.Reset();
        Assert.False(health.WasRecentlyAlive());
        health.IncrementHealth(-200);
        Assert.Equal(2, deaths);
    }

    [Fact]
    public void Members_who_pool_their_health_draw_on_the_squads()
    {
        var squad = SquadController.Instance.GetHealthComponent();
        squad.SetFullHealth(100, 100);
        Health[] members = [new SceneObject("A").Add<Health>(), new SceneObject("B").Add<Health>()];
        foreach (var member in members)
        {
            member.SetFullHealth(50, 50);
            member.RedirectToSquadController();
        }

        members[1].SetDamage(30);

        Assert.Equal((170, 200, 50), (squad.GetHealth(), squad.MaxHealth, members[1].GetHealth()));
    }

    [Fact]
    public void Stages_of_damage_show_below_their_share_of_health_and_only_in_their_group()
    {
        var turret = new SceneObject("Turret");
        var (smoke, sparks) = (Child(turret, "Smoke"), Child(turret, "Sparks"));
        smoke.Active = false;
        Child(turret, "Stages").Add<HealthActivateObject>().ObjectList =
            [new() { GameObj = smoke, BelowActivate = 0.5f }, new() { GameObj = sparks, BelowActivate = 1, Index = 1 }];
        var health = turret.Add<Health>();
        health.Value = 100;
        Loop.Step();

        foreach (var (left, smokes) in ((int, bool)[])[(60, false), (50, false), (40, true), (50, true), (55, false)])
        {
            health.SetHealth(left);
            Loop.Step();
            Assert.Equal((smokes, false), (smoke.Active, sparks.Active));
        }
    }

    [Fact]
    public void A_scene_lends_its_shared_enemy_templates_for_as_long_as_it_is_loaded()
    {
        var (enemies, shared) = (EnemyManager.Instance, new SceneObject("Shared"));
        var crown = shared.Add<AnimatorReferences>().CrownPrefab = SceneObject.NewTemplate("Crown", null).Transform;
        Loop.Step(2);
        Assert.Equal((shared, crown, false), (enemies.GetEnemyCommonComponents(), enemies.CrownPrefab, shared.Active));

        EngineObject.Destroy(shared);
        Loop.Step();
        Assert.Null(enemies.CrownPrefab);
    }

    [Fact]
    public void A_hit_is_passed_on_but_never_to_the_same_object()
    {
        var wall = new SceneObject("Wall");
        var effect = Child(wall, "Shape").Add<HitEffectPlay>();
        effect.DestroyedEffect = SceneObject.NewTemplate("Sparks", null);
        Child(effect.Host, "FX_Position").Transform.Position = new Vector3(1, 2, 3);
        effect.Host.Add<HitInfoRedirector>().Target = effect.Host;
        var proxy = new SceneObject("Proxy").Add<HitInfoRedirector>();
        proxy.Target = effect.Host;

        proxy.Host.Send("Hit", new HitInfo());
        proxy.Enabled = false;
        proxy.Host.Send("Hit", new HitInfo());

        Assert.Equal(2, wall.Transform.ChildCount);
        Assert.Equal(new Vector3(1, 2, 3), wall.Transform.Child(1).Position);
    }
}
