using System.Globalization;
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class WorthTests
{
    [Fact]
    public void All_that_can_be_paid_for_does_what_it_says()
    {
        using var worth = new Worth();
        var rows = worth.Rows().ToList();

        Assert.True(rows.Count > 500);
        Assert.DoesNotContain(rows, row => !row.Holds);
    }

    [Fact]
    public void The_players_own_defences_fight_as_the_dialogs_say()
    {
        const string Machine = "attributeVehTank_5", Guard = "attributeTroopBomber_5";
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Admiral(player);
            player.Grant(["attributeBsWalls_3", "attributeBsPowder_3"]);
            (player.Troops.Troops, player.Troops.TroopCount) = ([Guard], [4]);
            var garage = player.FindByFID("buildingBunkerVcle_7")!;
            (garage.AF, garage.AA) = ([Machine], [BuildingAmmo.Full]);
            Move(player, garage, Way(player).Reverse());
            BoostTheWay(player);
        });
        var island = new IslandCards(assetLOD: 1);
        var promised = island.Buildings.ToDictionary(card => card.IID, card =>
            (Attack: island.CalculateBuildingDPS(card).Value, Health: island.CalculateBuildingHP(card).Value));
        var guard = game.Player.Definitions.CardDefinition<AttributeCardDefinition>(Guard)!;
        game.StartMission("pvpBaseTest");

        HashSet<string> met = [];
        BuildingController building;
        do
        {
            building = game.WaitForFight();
            game.WaitUntil(() => Defenders().Length > 0, "its defenders", 10);
            var (kind, (attack, health)) = (building.GetBuildingCardDefinition()!, promised[building.BuildingCardMetaID!]);
            Assert.Equal(health, building.GetBuildingHealth()!.MaxHealth, tolerance: 1);
            Assert.All(Defenders(), defender => Assert.Equal(0, defender.GetMedalCount()));
            foreach (var (defender, fired) in FireCount.DamagePerSecond(game, building, Defenders()))
            {
                // A hut shows the mean of its guards.
                var card = defender.AiBrain!.EnemyCard!;
                var own = kind.IsHeadquarters ? guard.GetDamagePerSecond() * 1.09f
                    : card.IsVehicle || kind.BuildingSubType == BuildingCardDefinition.BuildingSubTypeTurret ? attack
                    : card.DPSMax * attack / kind.GetDamagePerSecond();
                Assert.Equal(own, fired, tolerance: own / (card.Name == "tollbomber" ? 4 : 20)); // each at his own pace
                if (kind.IsHeadquarters)
                    Assert.Equal(guard.GetHitPoints(), defender.HealthComponent!.MaxHealth, tolerance: 1);
                met.Add(card.Name);
            }

            game.WinFight();

            EnemyBaseController[] Defenders() => Array.FindAll(
                building.Host.AllBelow<EnemyBaseController>(), defender => defender.GetWeaponProjectile() != null);
        } while (building.BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase);

        string[] expected = ["turret_YEL", "turret_RED", "tollflyer", "vehicleTank", "tollbomber"];
        Assert.Empty(expected.Except(met));

        // An overloaded booster beside the first gun, but so far from the way that the squad does not stop at it.
        static void BoostTheWay(PlayerProfile player)
        {
            var (rules, way) = (player.Context, Way(player));
            var gun = player.Cards.Where(card => card.FID.HasPrefix("buildingGun"))
                .MinBy(card => way.Min(card.Location.DistanceTo))!;
            var booster = player.Cards.First(card => card.FID.HasPrefix("buildingBoostGuard"));
            (booster.Buffs, booster.TimeStamps) =
                ([rules.Building(booster)!.OfferedBoosts.Count - 1], [new ServerTime(player.Now.AddHours(4))]);
            Move(
                player, booster,
                rules.Definition<IslandCardDefinition>(rules.Cards(CardTypes.Island)[0])!.Heights.Keys
                    .Where(cell => way.Min(cell.DistanceTo) >= 2).OrderBy(gun.Location.DistanceTo));
        }
    }

    [Theory]
    [InlineData("buildingBunkerVcle_7", "attributeVehBuggy_6")]
    [InlineData("buildingBunkerVcle_7", "attributeVehGyro_7")]
    [InlineData("buildingBunkerVcle_7", "attributeVehTank_3")]
    [InlineData("buildingHQ_16", "attributeHQMechHeron_8")]
    [InlineData("buildingHQ_16", "attributeHQMechCrab_5")]
    public void A_studied_machine_fights_as_its_building_says(string place, string machine)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Admiral(player);
            player.Cards.First(card => card.FID.HasPrefix(FriendlyIDs.Base(machine))).FID = machine;
            foreach (var card in player.Cards.Where(card => card.Type == CardTypes.Building).ToList())
            {
                if (card.FID == place)
                    (card.AF, card.AA) = ([machine], [BuildingAmmo.Full]);
                else if (Array.Exists(["buildingGu", "buildingJet", "buildingBoost"], card.FID.HasPrefix))
                    player.Remove(card);
            }

            Move(player, player.FindByFID(place)!, Way(player).Reverse()); // a headquarters stays at its end
        });
        var card = game.Building(place);
        var lines = BuildingCardDefinition.GetInfoVariables(card)!;

        game.StartMission("pvpBaseTest");
        BuildingController building;
        while ((building = game.WaitForFight()).GetBuildingCardDefinition()!.FriendlyID != place)
            game.WinFight();
        EnemyBaseController? fighter = null;
        game.WaitUntil(() =>
        {
            fighter = Array.Find(building.Host.AllBelow<EnemyBaseController>(), enemy =>
                enemy.GetWeaponProjectile() != null
                && enemy.AiBrain!.EnemyCard is { } kind && (kind.IsVehicle || kind.DefDeck.HasPrefix("mech")));
            if (fighter == null && place.HasPrefix("buildingHQ"))
                building.KillActiveEnemies(); // the crew, before the mech
            return fighter != null;
        }, "the machine");

        Assert.Equal(Told("INFODIALOG_HitPoints"), fighter!.HealthComponent!.MaxHealth, tolerance: 2);
        var told = Told("INFODIALOG_DamagePerSecond");
        if (place.HasPrefix("buildingHQ"))
            Assert.Equal(told, FireCount.OfMech(game, fighter), tolerance: told / 4); // his taunts come by chance
        else
            Assert.Equal(told, FireCount.DamagePerSecond(game, building, [fighter])[fighter], tolerance: told / 20);

        double Told(string key) =>
            double.Parse(lines.First(line => line.Description == TextManager.Msg(key)).Value1!(), CultureInfo.InvariantCulture);
    }

    [Theory]
    [InlineData("buildingGunSprinkler_8", "attributeTurBlue_2")]
    [InlineData("buildingGunKettle_8", "attributeTurRed_1")]
    [InlineData("buildingGunAnchor_12", "attributeTurGreen_1")]
    [InlineData("buildingGunCoil_14", "attributeTurPurple_1")]
    [InlineData("buildingGunLobber_10", "attributeTurYellow_1")]
    [InlineData("buildingMinefield_3", "attributeMine_1")]
    [InlineData("buildingWall_5")]
    [InlineData("buildingGuardWave_9")]
    [InlineData("buildingGuardKiln_7")]
    [InlineData("buildingGuardStump_7")]
    [InlineData("buildingGuardCoil_7")]
    [InlineData("buildingJetRoost_5")]
    public void Guns_and_guards_of_every_kind_do_the_damage_that_they_tell(string kind, params string[] loaded)
    {
        using var game = PlayedGame.Start(player => PreparedPlayers.Raider(player, squadLevel: 20));
        LoneBuilding.Furnish(kind, loaded);
        game.StartMission(LoneBuilding.Isle);
        var building = game.WaitForFight();
        game.WaitUntil(() => Defenders().Length > 0, "its defenders", 10);

        // A hut tells the mean of its guards.
        var told = building.GetBuildingCardDefinition()!.GetDamagePerSecond(loaded.FirstOrDefault());
        var isGun = kind.HasPrefix("buildingGun") || kind.HasPrefix("buildingMine");
        var fire = FireCount.DamagePerSecond(game, building, Defenders());
        Assert.NotEmpty(fire);
        foreach (var (defender, fired) in fire)
        {
            var own = isGun ? told : defender.AiBrain!.EnemyCard!.DPSMax;
            Assert.Equal(own, fired, tolerance: own / 20);
        }

        EnemyBaseController[] Defenders() => Array.FindAll(
            building.Host.AllBelow<EnemyBaseController>(), defender => defender.GetWeaponProjectile() != null);
    }

    [Fact]
    public void A_flak_cannon_of_any_colour_fires_as_hard_as_its_level()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Admiral);
        var flak = game.Building("buildingFlakCanon");
        game.Run("wait 3");
        Assert.DoesNotContain(SceneObject.All<EnemyBrainSpawn>(), post => post.OnlyInRaids && post.Enemy != null);
        var promised = new IslandCards(assetLOD: 1).CalculateBuildingDPS(flak).Value;

        game.StartMission("pvpBaseTest");
        var building = SceneObject.All<BuildingController>().First(building => building.BuildingCardMetaID == flak.IID);
        game.WaitUntil(() => Crew().Count == 2, "the cannon and a loader", 10);
        Assert.Equal(promised, Crew().Sum(Damage), tolerance: 1);
        Assert.All(Crew(), fighter => Assert.Equal(building.GetBuildingColour(), fighter.AiBrain!.Element));

        List<EnemyBaseController> Crew() => [.. building.Host.AllBelow<EnemyBaseController>()
            .Where(fighter => fighter.GetWeaponProjectile() != null)
            .DistinctBy(fighter => fighter.AiBrain!.EnemyCard!.Name)];
    }

    [Fact]
    public void A_raid_is_fought_with_the_figures_that_the_dialogs_show()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Admiral(player);
            foreach (var boat in player.Cards.Where(card => card.FID.HasPrefix("barrackSquad")))
                boat.Buffs = [2]; // golden seats
        });
        game.Run("""
            tap "Button: Squad"
            tap "Button: Stats"
            wait 0.5
            """);
        var totals = SceneObject.Named("UIRoot:BoostersStatsDialog")!.Need("Grid: Stats");
        var (health, attack) = (Total("HP"), Total("ATK Red") + Total("ATK Green") + Total("ATK Blue") + Total("ATK Yellow"));
        game.Run("back");

        MissionManager.Instance.BarracksIID = game.Player.Cards(CardTypes.Barrack)
            .First(boat => boat.FID.HasPrefix("barrackSquad")).IID;
        game.StartMission("isle15");
        game.WaitForFight();
        var squad = SquadController.Instance.GetSquad();
        Assert.Equal(health, squad.Sum(member => member.HealthComponent!.MaxHealth), tolerance: squad.Count);
        Assert.Equal(attack, squad.Sum(Damage), tolerance: squad.Count);

        BuildingController building;
        var guns = 0;
        do
        {
            building = game.WinFight();
            var definition = building.GetBuildingCardDefinition()!;
            Assert.Equal(definition.GetHitPoints(), building.GetBuildingHealth()!.MaxHealth);

            // A headquarters has the guns that are loaded.
            var card = MissionManager.GetIslandCards()!.Card(building.BuildingCardMetaID)!;
            IEnumerable<int> promised = definition.IsHeadquarters
                ? (card.AssignedFIDs ?? []).Where(id => id.HasPrefix("attributeTur")).Select(id => CardDefinitionManager
                    .Instance.CardDefinition<AttributeCardDefinition>(id)!.GetDamagePerSecond(card))
                : [definition.GetDamagePerSecond()];
            var fought = building.Host.AllBelow<EnemyBaseController>()
                .Where(gunner => gunner.AiBrain!.EnemyCard!.Name.HasPrefix("turret"))
                .Select(gunner => (int)Math.Round(Damage(gunner))).Order().ToList();
            if (fought.Count == 0)
                continue;

            Assert.Equal(promised.Order(), fought);
            guns += fought.Count;
        } while (building.BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase);

        Assert.True(guns > 3);

        // The plain figure, and in green what is added to it.
        int Total(string figure) => totals.Need<UITextBlock>($"TextBlock: {figure}").Text.Split(" <#9BDF12>+")
            .Sum(part => int.Parse(part, NumberStyles.AllowThousands, CultureInfo.InvariantCulture));
    }

    [Theory]
    [InlineData("day1e")]
    [InlineData("pvpEnemy")]
    public void Who_holds_an_island_fights_with_their_own_skills_as_its_signs_say(string mission)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            var captain = player.World.Draw(strength: 8, player.NewChance());
            Rivalry.Log(captain, attack: false, player.Now.AddDays(-1), player);
        });
        if (mission == MetaConstsManager.MetaConsts.MissionUID_pvpEnemy)
            RaidTrial.AttackCaptain(game);
        else
            game.StartMission(mission);

        BuildingController building;
        while ((building = game.WaitForFight()).BuildingSubType != BuildingCardDefinition.BuildingSubTypeTurret
            || building.IsFlakCannon)
            game.WinFight();
        var island = MissionManager.GetIslandCards()!;
        var card = island.Card(building.BuildingCardMetaID)!;
        var (health, damage) = (island.CalculateBuildingHP(card), island.CalculateBuildingDPS(card));
        Assert.True(health.Value > health.Plain && damage.Value > damage.Plain);
        Assert.Equal(health.Value, building.GetBuildingHealth()!.MaxHealth, tolerance: 1);
        var gunner = building.Host.AllBelow<EnemyBaseController>()
            .First(enemy => enemy.AiBrain!.EnemyCard!.Name.HasPrefix("turret"));
        Assert.Equal(damage.Value, Damage(gunner), tolerance: 1);
    }

    static IReadOnlyList<GridLocation> Way(PlayerProfile player) =>
        new Muster(player.Context, null).WayFrom(HomeLand.FirstSegment);

    /// <summary>To the first of the cells where there is room, turned as it fits.</summary>
    static void Move(PlayerProfile player, MetaCard building, IEnumerable<GridLocation> cells)
    {
        var (land, others) = (HomeLand.Of(player.Context)!, player.Cards.Where(card => card != building).ToList());
        var sites = cells.SelectMany(cell => Enumerable.Range(0, Hex.Directions).Select(turn => (cell, turn)));
        Assert.Contains(sites, site =>
        {
            (building.X, building.Y, building.A) = ([site.cell.Column], [site.cell.Row], [site.turn]);
            return land.Fits(building, others);
        });
    }

    /// <summary>In a second, against a target that takes it in full.</summary>
    static double Damage(EnemyBaseController fighter)
    {
        var gun = fighter.GetWeaponProjectile()!;
        var target = DefenceFigures.Target(gun.WeaponDBInstance!.GetDamageElement());
        return gun.AttackDamageHandler!.ApplyToReceiver(target) * gun.GetBulletsPerSecond();
    }
}
