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

    [Theory]
    [InlineData("buildingGunKettle_1", 68)]
    [InlineData("buildingGunKettle_5", 140)]
    [InlineData("buildingGunKettle_10", 404)]
    [InlineData("buildingGuardWave_3", 29)]
    [InlineData("buildingWall_1", 8)]
    public void A_building_deals_what_its_decks_deal(string id, int damagePerSecond) =>
        Assert.Equal(damagePerSecond, Building(id).GetDamagePerSecond());

    [Theory]
    [InlineData("attributeTroopRunner_1", 58, 36)]
    [InlineData("attributeTroopRunner_3", 86, 51)]
    [InlineData("attributeVehTank_2", 1342, 59)]
    public void A_troop_or_machine_is_as_strong_as_its_card_in_the_deck(string id, int hitPoints, int damagePerSecond)
    {
        var attribute = Definitions.CardDefinition<AttributeCardDefinition>(id)!;

        Assert.Equal((hitPoints, damagePerSecond), (attribute.GetHitPoints(), attribute.GetDamagePerSecond()));
    }

    [Theory]
    [InlineData("buildingGuardWave", 8, 11)]
    [InlineData("buildingGuardKiln", 7, 9)]
    [InlineData("buildingGuardStump", 6, 6)]
    [InlineData("buildingGuardCoil", 7, 10)]
    [InlineData("buildingGuardShed", 6, 7)]
    [InlineData("buildingJetRoost", 7, 9)]
    public void A_hut_falls_after_about_its_number_of_guards(string kind, int first, int seventh)
    {
        foreach (var (level, guards) in (ReadOnlySpan<(int, int)>)[(1, first), (7, seventh)])
        {
            var hut = new MetaCard { FID = $"{kind}_{level}", IID = new MetaID("1"), X = [5], Y = [5] };
            var decks = new MissionDecks();
            EnemyDeckManager.Instance.BuildEnemyDecks(decks, [hut], useLoMemAssets: false);
            var map = EnemyDeckManager.Instance.BuildInstanceDeckMap(hut);
            var medals = Building(hut.FID).HitPoints / 69;

            Assert.InRange(hut.CalculateCompletionKills(map, decks), guards, guards + 1);
            Assert.InRange(hut.MedalApproximation(map, decks), medals, medals * 1.5 + 1);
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
