using Dravon.Server;
using Reason = Dravon.LevelController.LevelExitReason;

namespace Dravon.Game.Tests;

/// <summary>Every machine at its place in a real raid.</summary>
public sealed class MachineRaidTests
{
    static float SquadHealth => SquadController.Instance.GetSquad().Sum(member => member.GetHealth());

    static List<AIBrain> Named(string name) =>
        AIBrainManager.Instance.BrainList.FindAll(brain => brain.Name.StartsWith(name, StringComparison.Ordinal));

    static PlayedGame Raid(string mission, int stage = 0)
    {
        var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            (player.Record.CartelUID, player.MissionStat(mission).Stage) = ("cartel", stage);
        });
        Rng.Seed(1);
        game.StartMission(mission);
        return game;
    }

    /// <summary>Beats all that comes before the building. There the squad holds its fire.</summary>
    static BuildingController Reach(PlayedGame game, string name)
    {
        game.WaitUntil(() => SquadController.Instance.GetSquad().Count > 0, "the squad");
        HoldFire(true);
        BuildingController building;
        while (!(building = game.WaitForFight()).Name.StartsWith(name, StringComparison.Ordinal))
            game.WinFight();
        return building;
    }

    static AIBrain Rise(PlayedGame game)
    {
        var mech = Defender(game, Reach(game, "hq"), "mech_crab");
        game.WaitUntil(() => !SquadController.Instance.GetMechStartup(), "its rising", 10);
        return mech;
    }

    static AIBrain Defender(PlayedGame game, BuildingController building, string name)
    {
        game.WaitUntil(() => Named(name).Exists(brain => brain.OwnerBuilding == building), name);
        return Named(name).Find(brain => brain.OwnerBuilding == building)!;
    }

    static void HoldFire(bool hold) =>
        SquadController.Instance.GetSquad().ForEach(member => member.GetWeaponProjectile()!.ForceDisabled = hold);

    static void FightUntil(PlayedGame game, Func<bool> done, string what)
    {
        HoldFire(false);
        var player = new FairPlayer();
        game.WaitUntil(
            () =>
            {
                player.Step();
                return done();
            },
            what, seconds: 90);
    }

    /// <summary>Counts the shots of each weapon from now on.</summary>
    static int[] CountShots(AIBrain machine)
    {
        var weapons = machine.OwnerChar!.WeaponProjectileList;
        var shots = new int[weapons.Count];
        foreach (var (index, weapon) in weapons.Index())
            weapon!.OnFireEvent += (fired, _) => shots[index] += fired;
        return shots;
    }

    [Theory]
    [InlineData("isle08", "gun_sprinkler", "gun_sprinkler", "weapontip0")]
    [InlineData("isle05", "gun_kettle", "gun_kettle", "weapontip0")]
    [InlineData("isle08", "gun_lobber", "gun_lobber", "weapontip0")]
    [InlineData("isle10", "gun_anchor", "gun_anchor", "weapontip0")]
    [InlineData("isle13", "gun_coil", "gun_coil", "weapontip0")]
    [InlineData("isle12", "garage", "buggy", "Tip0")]
    [InlineData("isle13", "garage", "tank", "Tip0")]
    [InlineData("isle14", "garage", "gyro", "Gun1")]
    public void A_machine_fires_from_its_muzzle_hurts_and_falls_with_its_building(
        string mission, string place, string name, string muzzle)
    {
        using var game = Raid(mission);
        var building = Reach(game, place);
        var machine = Defender(game, building, name);
        foreach (var other in AIBrainManager.Instance.BrainList.FindAll(brain => brain != machine && brain.Type == AIBrain.EnemyType.Turret))
            other.OwnerChar!.EnableWeapon(false);
        game.Driver.Wait(3);
        Assert.Equal(name == "gyro", Audio.IsPlaying("Veh/Gyro", machine.Host));
        var (shots, health) = (CountShots(machine), SquadHealth);

        game.WaitUntil(() => shots.Max() > 0 && SquadHealth < health, "a hit on the squad", 30);
        Assert.True(machine.OwnerChar!.GetWeapon()!.Position.Near(machine.Host.Need(muzzle).Transform.Position, 0.6f));

        FightUntil(game, () => building.Destroyed && machine == null, "its fall");
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("isle10", "guard_kiln", "skinToll")]
    [InlineData("isle13", "garage", "tank")]
    [InlineData("isle14", "garage", "gyro")]
    public void When_the_time_is_up_the_defenders_cease_fire_and_make_no_noise(string mission, string place, string name)
    {
        using var game = Raid(mission);
        var defender = Defender(game, Reach(game, place), name);
        var shots = CountShots(defender);
        game.WaitUntil(() => shots.Max() > 0, "its fire", 30);

        MissionManager.SetLevelTime(0.1f, pVe: false);
        game.WaitUntil(() => HUDManager.IsShowing("HUD_MissionComplete_V2"), "the result");
        var fired = shots.Max();
        game.Driver.Wait(8);

        Assert.Equal((fired, false), (shots.Max(), Audio.IsPlaying("Veh/Gyro", defender.Host)));
    }

    [Fact]
    public void The_flak_fires_at_the_landing_only_and_does_not_outlast_its_building()
    {
        using var game = Raid("isle14");
        game.WaitUntil(() => Named("FLAKCANON").Count > 0, "the flak", 1);
        var flak = Named("FLAKCANON")[0];
        var shots = CountShots(flak);

        game.WaitForFight();
        Assert.InRange(shots[0], 6, 30);
        Assert.False(flak.OwnerChar!.GetWeaponProjectile()!.GetBulletPattern()!.IsFiring());

        CullingManager.Instance!.DebugDisable();
        flak.OwnerChar.Hit(new HitInfo { Damage = flak.OwnerChar.GetHealth() });
        game.WaitUntil(() => flak == null, "its removal", 1);
    }

    [Fact]
    public void The_flak_blows_up_with_its_building_also_where_shots_at_its_loaders_have_brought_that_down()
    {
        using var game = Raid("isle14");
        var building = Reach(game, "flak");
        var flak = Defender(game, building, "FLAKCANON");
        building.TryApplyDamage(
            new HitInfo { Damage = building.GetCurrentHealth() }, applyToDestructibles: false, spawnHitFX: false);
        Assert.True(building.IsBuildingDead() && !flak.IsDead);
        game.WaitUntil(() => flak == null, "its removal", 1);
        Assert.Contains(
            SceneManager.GetPartition(PartitionID.VFX).Transform.Children(),
            effect => effect.Name.StartsWith("MachineBlast", StringComparison.Ordinal));
    }

    [Fact]
    public void A_flak_cannon_wears_its_colour_at_home_and_when_it_fires()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Admiral(player);
            player.Context.Cards(CardTypes.Building).First(card => card.FID.HasPrefix("buildingFlakCanon")).U = [2];
        });
        Assert.Equal([MaterialColorTintSwap.ColorTintType.Blue], Colours());

        game.StartMission("pvpBaseTest");
        game.WaitUntil(() => Named("FLAKCANON").Count > 0, "the flak", 10);
        Assert.Equal([MaterialColorTintSwap.ColorTintType.Blue], Colours());

        static IEnumerable<MaterialColorTintSwap.ColorTintType> Colours() => SceneObject.All<BuildingController>()
            .First(building => building.IsFlakCannon).Host.AllBelow<MaterialColorTintSwap>()
            .Select(part => part.TintType).Distinct();
    }

    [Theory]
    [InlineData("isle13", 0.02f)]
    [InlineData("isle10", 0.3f)]
    [InlineData("isle10", 0.5f)]
    public void Who_goes_all_the_way_up_treads_on_a_mine_and_the_squad_walks_on(string mission, float x)
    {
        using var game = Raid(mission);
        game.Driver.Press(x, 0.9f);
        var patch = Reach(game, "minefield");
        MineController? blown = null;

        game.WaitUntil(
            () => (blown = Array.Find(SceneObject.All<MineController>(), mine => mine.Mode >= MineController.MineMode.Explode)) != null,
            "the blast", 10);
        Assert.InRange(blown!.GetDistanceToNearestSquadMember(), 0, 2);

        game.WaitUntil(() => patch.Destroyed, "the way on", 10);
        Assert.Contains(SceneObject.All<MineController>(), mine => mine.Mode == MineController.MineMode.ExplodeFinished);
        Assert.NotSame(patch, game.WaitForFight());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Guards_still_come_when_spent_mines_and_fallen_members_lie_behind_the_squad()
    {
        using var game = Raid("isle10");
        game.Driver.Press(0.5f, 0.9f);
        var patch = Reach(game, "minefield");
        game.WaitUntil(() => patch.Destroyed, "the end of the patch");
        game.Driver.Release();
        game.WaitForFight();
        while (SquadController.Instance.GetSquad().Count(member => !member.IsDead()) > 1)
        {
            SquadController.Instance.GetActiveSquadMember()!.Hit(new HitInfo { Damage = 100_000 });
            game.Driver.Wait(1);
        }

        var kiln = Reach(game, "guard_kiln");
        Assert.Equal(4, Enumerable.Range(0, 600).Max(_ =>
        {
            game.Loop.Step(1);
            return Named("skinToll").Count(guard => guard.OwnerBuilding == kiln && !guard.IsDead);
        }));
    }

    [Fact]
    public void Guns_and_mines_without_ammunition_fall_by_themselves_and_hold_nobody_up()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            foreach (var building in player.Context.Cards(CardTypes.Building))
            {
                building.ValidateAttributesCard([], player.Context.Definitions);
                building.AssignedAmmos = building.AssignedAmmos is { } slots ? new int[slots.Length] : null;
            }
        });
        game.Send(done => MissionManager.Instance.RequestProceedMission("pvpBaseTest", done));
        game.StartMission("pvpBaseTest");
        var defences = SceneObject.All<BuildingController>()
            .Where(building => building.Alive is { BuildingSubType: "Turret", IsFlakCannon: false }).ToList();

        BuildingController fought;
        do
            Assert.DoesNotContain(fought = game.WinFight(), defences);
        while (fought.BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase);
        Assert.Contains(defences, building => building.Destroyed);
    }

    [Fact]
    public void A_gun_whose_ammunition_runs_out_in_its_fight_falls_silent()
    {
        using var game = Raid("isle08");
        var building = Reach(game, "gun_");
        var shots = CountShots(Defender(game, building, "gun_"));
        (building.ActiveCard!.AF, building.ActiveCard.AA) = (["attributeTurRed_1"], [BuildingAmmo.Full]);
        game.WaitUntil(() => shots.Max() > 0, "its fire", 10);

        MissionManager.Instance.RegisterAbsBuildingAmmoPercent(building.BuildingCardMetaID!, 0);
        game.Driver.Wait(0.1f);
        var fired = shots.Max();
        game.Driver.Wait(6);
        Assert.Equal(fired, shots.Max());
    }

    [Fact]
    public void A_flier_hovers_aims_at_the_squad_and_loses_his_pack()
    {
        using var game = Raid("isle09");
        var roost = Reach(game, "jetroost");
        var flier = Defender(game, roost, "skinTollflyer");
        var (shots, pack) = (CountShots(flier), flier.OwnerChar!.GetEquipment("eqpJetpack")!);

        game.WaitUntil(() => shots[0] > 0, "his fire", 10);
        var muzzle = flier.OwnerChar.GetWeaponProjectile()!.Transform;
        Assert.InRange(muzzle.Forward.Flat.AngleTo((AIBrainManager.MainPlayer!.Transform.Position - muzzle.Position).Flat), 0, 8);
        Assert.True(pack.Below("Flames")!.Active);
        game.Driver.Wait(2);
        Assert.InRange(flier.Transform.Position.Y - flier.SpawnNode!.Transform.Position.Y, 2.5f, 4.9f);

        flier.OwnerChar.Hit(new HitInfo { Damage = flier.OwnerChar.GetHealth() });
        game.Driver.Wait(1);
        Assert.Equal((false, false), (pack.Transform.IsBelow(flier.Transform), pack.Below("Flames")!.Active));
        Assert.Equal(flier.SpawnNode.Transform.Position.Y, flier.Transform.Position.Y, 0.05f);
        game.WaitUntil(() => pack == null, "the end of the pack", 4);
    }

    [Fact]
    public void A_member_with_a_jetpack_burns_it_only_in_a_fight()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.FindByFID("squad0001_2_8")!.FID = "squad0019_2_8";
        });
        game.StartMission("isle01");
        game.WaitUntil(() => Pack() != null, "the squad");
        Assert.False(Burns()); // in the boat

        while (game.WaitForFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.WinFight();
        Assert.True(Burns());

        var flier = Pack()!.Above<EnemyBaseController>()!;
        flier.HealthComponent!.SetHealth(0);
        game.Driver.Wait(0.5f);
        Assert.False(Burns()); // on the ground
        flier.HealthComponent.SetHealth(flier.HealthComponent.MaxHealth);
        game.Driver.Wait(0.5f);
        Assert.True(Burns());

        game.Run("press 0.5 0.6");
        game.WinFight();
        game.WaitUntil(() => CameraManager.GetMode() == CameraManager.CameraMode.Proxy, "the squad's pose");
        Assert.False(Burns());

        static bool Burns() => Pack()!.Below("Flames")!.Active;

        static SceneObject? Pack() => SquadController.Instance.GetSquad()
            .Select(member => member.GetEquipment("eqpJetpack")).FirstOrDefault(pack => pack != null);
    }

    [Fact]
    public void The_crab_brings_in_its_other_arm_once_hurt_keeps_its_wounds_and_takes_the_raid_with_it()
    {
        using var game = Raid("boss1");
        var crab = Rise(game);
        var shots = CountShots(crab);
        game.WaitUntil(() => shots.Max() > 0, "an arm", 15);
        Assert.Equal(0, shots.Min());
        game.WaitUntil(() => MathF.Abs(crab.Transform.LocalPosition.X) > 0.8f, "a step aside", 10);
        crab.OwnerChar!.Hit(new HitInfo { Damage = 60_000 });
        game.WaitUntil(() => shots is [> 0, > 0], "both arms", 15);
        crab.OwnerChar.Hit(new HitInfo { Damage = 40_000 });
        game.Loop.Step(2);
        Assert.Equal("Your damage: 100,000", HUD_UI2D.Registered!.Host.Need<UITextBlock>("TextBlock:BossBlow").Text);
        SquadController.Instance.KillSquad();
        game.LeaveResults();

        game.StartMission("boss1");
        crab = Rise(game);
        Assert.Equal(150_000, crab.OwnerChar!.GetHealth());
        crab.OwnerChar.Hit(new HitInfo { Damage = 149_000 });
        Assert.True(Shows("Grid:MechWeapon1"));
        game.Loop.Step(2);
        crab.OwnerChar.Hit(new HitInfo { Damage = 1000 });
        game.Driver.Wait(1);
        string[] told = ["Border:FoeElement", "Grid:BossHealth", "Grid:Stage", "Grid:MechWeapon1", "Grid:MechWeapon2"];
        Assert.DoesNotContain(told, Shows); // "It is furious!" as its last round begins, "Lv 3" at its arm
        game.WaitUntil(() => LevelController.LevelExiting, "the end of the raid", 10);
        Assert.Equal(Reason.MissionComplete, LevelController.Instance.ExitReason);
        game.WaitUntil(() => HUDManager.IsShowing("HUD_MissionComplete_V2"), "the result");
        Assert.Equal(["Music/Mission_Complete_BOSS"], LevelAudio.VictoryTunes.Where(tune => Audio.IsPlaying(tune)));
        Assert.Empty(game.Problems);

        static bool Shows(string name) => HUD_UI2D.Registered!.Host.Need<UIElement>(name).GetIsVisibleInHierarchy();
    }

    [Fact]
    public void Who_stands_anywhere_under_a_mech_hits_it_from_one_arm_to_the_other()
    {
        using var game = Raid("boss1");
        var crab = Rise(game);
        crab.OwnerChar!.EnableWeapon(false);
        HoldFire(false);
        var arms = Array.ConvertAll(crab.Host.AllBelow<HitInfoRedirector>(), arm => arm.Get<TargetMarker>()!);
        var blows = Enumerable.Range(0, 9).Select(eighths => Follow(eighths / 8f)).ToList();
        Assert.All(blows, blow => Assert.InRange(blow, blows.Max() / 2, blows.Max()));

        float Follow(float share)
        {
            var health = 0f;
            for (var step = 0; step < 120; step++)
            {
                if (step == 60)
                    health = crab.OwnerChar.GetHealth();
                var x = Maths.Lerp(arms[0].VScreenPos.X, arms[1].VScreenPos.X, share);
                Input.SimulateMouse(new(x, 0.2f * Window.Height));
                Input.SimulateButton(MouseButton.Left, down: true);
                game.Loop.Step(1);
            }

            return health - crab.OwnerChar.GetHealth();
        }
    }

    [Fact]
    public void A_mech_without_rigs_turns_its_weapons_itself()
    {
        using var game = Raid("boss1");
        var hq = Reach(game, "hq");
        game.WaitUntil(() => hq.Host.Below<EnemyBrainSpawn>("Mech")!.EnemyController != null, "the mech");
        var crab = hq.Host.Below<EnemyBrainSpawn>("Mech")!.EnemyController!.AiBrain!;
        crab.SetAIActions("mechbossmove mechbossdeath mechbossfire hit");
        game.WaitUntil(() => !SquadController.Instance.GetMechStartup(), "its rising", 10);

        var shots = CountShots(crab);
        game.WaitUntil(() => shots is [> 0, > 0], "both arms", 15);
        Assert.All(crab.OwnerChar!.Weapons, arm => Assert.InRange(
            arm.Forward.AngleTo(AIBrainManager.MainPlayer!.Transform.Position - arm.Position), 0, 10));
    }

    [Fact]
    public void A_rig_takes_its_turn_times_from_its_pattern()
    {
        using var game = Raid("isle13");
        var tank = Defender(game, Reach(game, "garage"), "tank");
        tank.OwnerChar!.GetWeaponProjectile()!.SetBulletPattern("RSY:200,RSP:100,RSY2:900,RSP2:800,C:40,RD:50,P:2000");
        tank.SetAIActions("weaponturnrates vehicleweapons:updateTurnRates=false:doreparent=true");
        var rig = tank.Get<VehicleWeapon>()!;

        game.WaitUntil(() => rig.GetTurnSpeed() > 0.89f && rig.GetPitchSpeed() > 0.79f, "the times of a burst", 5);
        game.WaitUntil(() => rig.GetTurnSpeed() < 0.21f && rig.GetPitchSpeed() < 0.11f, "the times of a pause", 5);
    }

    [Fact]
    public void A_deployer_fires_once_and_its_node_chooses_the_look_of_the_field()
    {
        using var game = Raid("isle10");
        var gun = Defender(game, Reach(game, "gun_anchor"), "gun_anchor");
        gun.SetAIActions("turrethit");
        game.Driver.Wait(5);
        ((EnemyBrainSpawn)gun.SpawnNode!).SpawnIndex = 1;
        List<SceneObject?> looks = [new("Few"), new("Many")];
        var weapon = gun.OwnerChar!.GetWeaponProjectile()!;
        weapon.ForceFullReload();
        weapon.OnCreateProjectile += (shot, _) => shot.Host.GetOrAdd<ActivateByLevel>().Levels = looks;
        var shots = CountShots(gun);

        gun.SetAIActions("minedeployer");
        game.Driver.Wait(1);
        weapon.ForceFullReload();
        game.Driver.Wait(4);

        Assert.Equal(1, shots[0]);
        Assert.Equal([false, true], looks.Select(look => look!.Active));
    }
}
