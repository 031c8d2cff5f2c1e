namespace Dravon.Game.Tests;

/// <summary>The game's own data gives the health and damage that its design promises.</summary>
public sealed class WorldFiguresTests : CoreTest
{
    public WorldFiguresTests() => LocalData.Load();

    static CardDefinitionManager Definitions => CardDefinitionManager.Instance;

    static BuildingCardDefinition Building(string id) => Definitions.CardDefinition<BuildingCardDefinition>(id)!;

    [Theory]
    [InlineData(DamageElement.BLUE, DamageElement.RED, 150)]
    [InlineData(DamageElement.RED, DamageElement.GREEN, 150)]
    [InlineData(DamageElement.GREEN, DamageElement.BLUE, 150)]
    [InlineData(DamageElement.RED, DamageElement.BLUE, 75)]
    [InlineData(DamageElement.PURPLE, DamageElement.YELLOW, 150)]
    [InlineData(DamageElement.PURPLE, DamageElement.RED, 100)]
    public void Colours_beat_each_other(DamageElement attack, DamageElement target, float damage)
    {
        var (attacker, receiver) = (new DamageAttacker(), new DamageReceiver());
        attacker.ParseAttacker(attack, 100, "");
        receiver.ParseReceiver(target, "");

        Assert.Equal(damage, attacker.ApplyToReceiver(receiver));
    }

    [Fact]
    public void Each_level_makes_a_building_with_defenders_tougher_and_more_dangerous()
    {
        var defended = Definitions.CardDefinitions<BuildingCardDefinition>()
            .Where(building => building is { Level: > 0, HitPoints: > 0 } && building.GetDamagePerSecond() > 0)
            .GroupBy(building => building.BaseID).ToList();

        Assert.True(defended.Count > 20);
        Assert.All(defended, kind =>
        {
            var levels = kind.OrderBy(level => level.Level).ToList();
            foreach (var (lower, higher) in levels.Zip(levels.Skip(1)))
            {
                Assert.True(lower.HitPoints < higher.HitPoints, higher.FriendlyID);
                Assert.True(lower.GetDamagePerSecond() <= higher.GetDamagePerSecond(), higher.FriendlyID);
            }

            Assert.True(levels[0].GetDamagePerSecond() < levels[^1].GetDamagePerSecond(), kind.Key);
        });
    }

    [Theory]
    [InlineData("attributeTroopRunner")]
    [InlineData("attributeVehTank")]
    public void Each_level_makes_a_troop_or_machine_stronger(string kind)
    {
        var (first, second) = (Figures(1), Figures(2));

        Assert.True(first is { HitPoints: > 0, Damage: > 0 });
        Assert.True(second.HitPoints > first.HitPoints && second.Damage > first.Damage, $"{first} {second}");

        (int HitPoints, int Damage) Figures(int level)
        {
            var attribute = Definitions.CardDefinition<AttributeCardDefinition>($"{kind}_{level}")!;
            return (attribute.GetHitPoints(), attribute.GetDamagePerSecond());
        }
    }

    [Theory]
    [InlineData("buildingGuardWave")]
    [InlineData("buildingGuardKiln")]
    [InlineData("buildingGuardStump")]
    [InlineData("buildingGuardCoil")]
    [InlineData("buildingGuardShed")]
    [InlineData("buildingJetRoost")]
    public void A_hut_is_defended_by_more_than_one_wave_and_each_guard_pays_about_one_medal_a_level(string kind)
    {
        const int Wave = 4;
        foreach (var level in (ReadOnlySpan<int>)[1, 7, 16])
        {
            var hut = new MetaCard { FID = $"{kind}_{level}", IID = new MetaID("1"), X = [5], Y = [5] };
            var decks = new MissionDecks();
            EnemyDeckManager.Instance.BuildEnemyDecks(decks, [hut], useLoMemAssets: false);
            var map = EnemyDeckManager.Instance.BuildInstanceDeckMap(hut);
            var medals = Building(hut.FID).HitPoints / EnemyManager.Instance.HitPointsPerMedal(decks.AllEnemyCards().First());

            Assert.InRange(hut.CalculateCompletionKills(map, decks), Wave + 2, 4 * Wave);
            Assert.InRange(hut.MedalApproximation(map, decks), medals * 0.7, medals * 1.6 + 1);
        }
    }

    [Fact]
    public void Every_island_of_every_mission_fields_enemies_that_are_defined_and_armed()
    {
        foreach (var mission in MetaMissionsGlobalManager.Missions)
        {
            for (var stage = 0; stage < mission.Stages.Count; stage++)
            {
                var island = new IslandCards(mission, stage, assetLOD: 1);
                var decks = new MissionDecks();
                EnemyDeckManager.Instance.BuildEnemyDecks(decks, island, useLoMemAssets: false);
                Assert.All(decks.AllEnemyCards(), enemy =>
                {
                    Assert.Equal(enemy.Name, EnemyManager.Instance.EnemyDefinition(enemy.Name)!.FriendlyID);
                    Assert.Empty(enemy.WeaponIDs.Except(enemy.GetAllWeaponIDs()));
                    Assert.DoesNotContain("", enemy.ExpandedAIStrings);
                });
            }
        }

        Assert.Empty(Logged.Problems);
    }

    [Fact]
    public void Every_weapon_has_a_colour_a_mode_and_a_pattern_that_can_be_read()
    {
        var pattern = new SceneObject("Gun").Add<BulletPattern>();
        foreach (var weapon in WeaponDatabase.WeaponList.Where(weapon => weapon.ProjectileID != null))
        {
            var copy = WeaponDatabase.CreateWeaponInstance(weapon.FriendlyID);
            pattern.SetAttackPattern(copy.ProjectilePattern ?? "");

            Assert.EquivalentWithExclusions(weapon, copy, nameof(weapon.SubWeapons));
            Assert.NotEqual(DamageElement.Undefined, copy.GetDamageElement());
            Assert.NotEqual(WeaponProjectile.FireMode.Undefined, copy.GetFireMode());
            Assert.Contains(ProjectileManager.Instance.ProjectileDefs, def => def.FriendlyID == copy.ProjectileID);
            Assert.All(pattern.PatternList, wave => Assert.True(wave.Ok));
        }

        Assert.Empty(Logged.Problems);
    }

    [Fact]
    public void Every_behaviour_is_made_of_known_actions()
    {
        var file = File.ReadAllText(Path.Combine(Repository.Content, "server", "AIBehaviour.JSON"));
        var strings = Json.Read<List<AIBehaviourData>>(file).ConvertAll(preset => preset.AiString);

        AIBrainManager.Instance.DecodeAIStrings(strings);

        var actions = strings.SelectMany(text => text.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        Assert.All(actions, action => Assert.True(AIBrainManager.IsActionKey(Pairs.Name(action)), action));
    }
}
