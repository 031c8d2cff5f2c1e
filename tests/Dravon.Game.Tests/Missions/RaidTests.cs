/*
 * Drives whole raids through PlayedGame or RaidTrial and checks what the game and the server make
 * of them: booking and loot, the level clock, the succession in the squad, the camera and whatever
 * hides its view. A typical test starts a mission, then alternates WaitForFight, which yields the
 * building at which the squad stands, with WinFight, until the headquarters is reached. The game's
 * state sits in static managers and instances, so each test starts a game of its own and disposes
 * it at the end. Values to compare are noted before the step that changes them, often a restart.
 * AssertFramed and Unhurt serve several tests.
 */
using Dravon.Server;
using static Dravon.CameraManager;
using static Dravon.DravonGameController;
using Reason = Dravon.LevelController.LevelExitReason;

namespace Dravon.Game.Tests;

/// <summary>Whole raids through the real server. The tests beat the buildings themselves.</summary>
public sealed class RaidTests
{
    static DravonGameController Combat => DravonGameController.Instance;

    [Fact]
    public void The_first_raid_leads_from_the_boat_to_the_headquarters_and_pays_what_the_server_books()
    {
        using var game = PlayedGame.Start(pictures: true);
        // The balance before the raid, to which the paid gold is added below.
        var gold = game.Player.Commodity(Commodities.Gold);
        var mission = game.StartMission("tut1");
        // The bare GetMode is the camera's, through the static using; that of the combat
        // controller needs its instance.
        Assert.Equal((GameMode.Start, CameraMode.Proxy), (Combat.GetMode(), GetMode()));
        game.Run("""
            wait 1
            screenshot raid-landing.png
            """);

        // The order is that of the route, so a building met too early or too late fails as well.
        foreach (var (index, expected) in new[] { "buildingGuardWave_1", "buildingGoldMine_1", "buildingHQ_1" }.Index())
        {
            var building = game.WaitForFight();
            game.Run($"screenshot raid-fight{index}.png");
            Assert.Equal(expected, building.BuildingCardFriendlyID);
            // Must come before the fight is won, since the camera moves on afterwards.
            AssertFramed(building);
            game.WinFight();
        }

        MissionManager.SetLevelTimer(1); // less than the headquarters takes to fall
        // A medal registered by hand, so that the medal balance is compared with something the
        // raid has brought in.
        MissionManager.Instance.RegisterMedalReward(4, "BLUE");
        // The finished mission becomes the previous one when it is settled; reward and exit reason
        // are read only then.
        game.WaitUntil(() => MissionManager.PreviousMissionInstance == mission, "the server's verdict");
        Assert.Equal((Reason.MissionComplete, true), (MissionManager.Instance.ExitReason, MissionManager.MissionWin()));
        Assert.Equal(6, MissionManager.DamageToStars(MissionManager.CalculateDamagePercent()));
        Assert.Contains(game.Player.FindCard(Commodities.Gold)!.IID, mission.MissionRewards);

        // Read before the results are left and the game restarts. The expected gold is the old
        // balance plus this payment.
        var paid = game.Profile.RawRewards!.Raw!;
        var shown = (gold + paid[Commodities.Gold], (int)mission.MissionMedalCommodityMap["commodityMedalBlue"], 1);
        Assert.Equal(shown, Booked());
        game.LeaveResults();
        game.Restart();
        // The same three numbers must come back after the restart, so they were stored and not
        // just shown.
        Assert.Equal(shown, Booked());
        Assert.Empty(game.Problems);

        (int, int, int) Booked() => (
            game.Player.Commodity(Commodities.Gold), game.Player.Commodity("commodityMedalBlue"),
            game.Profile.GetMissionStatOrBlank("tut1").TotalWon);
    }

    [Theory]
    [InlineData("isle05")]
    [InlineData("rbaseGold1")]
    public void Who_has_no_room_for_all_of_the_loot_is_told_so_before_the_raid_and_beside_the_rest(string target)
    {
        using var game = PlayedGame.Start(
            player =>
            {
                // With 100 left below the limit, some of the loot fits and the rest does not; a
                // full store would be the case of the next test.
                PreparedPlayers.Explorer(player);
                player.Card(Commodities.Gold).Value = player.Context.StorageCapacity(Commodities.Gold)!.Value - 100;
            },
            pictures: true);
        game.OnTheMap();
        // The island opens through the inspector, the resource base through its plot on the map.
        // Both must show the same warning.
        if (target == "isle05")
            game.Inspect(target);
        else
            SceneObject.All<UIPlotRBase>().Single(plot => plot.GetUIRoot()!.Name == $"Plot:{target}").OnRelease(null);
        game.Driver.WaitFor("TextBlock: No Room");
        game.Driver.Tap("Button: Attack");
        game.WinRaid();
        game.Driver.WaitFor("Button:Continue");
        game.Driver.Wait(3);

        game.Run($"screenshot raid-store-filled-{target}.png");
        Assert.Equal(TextManager.Msg("MISSIONCOMPLETE_StoreFilled"), SeaMapSteps.TextOf("TextBlock: No Goods"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_has_no_room_for_any_loot_is_told_so_before_the_raid()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            // All three stores are filled to the limit, since room in just one would leave some
            // loot to be had.
            foreach (var goods in (string[])[Commodities.Gold, Commodities.Oil, Commodities.Elixir])
                player.Card(goods).Value = player.Context.StorageCapacity(goods)!.Value;
        });
        game.OnTheMap().Inspect("isle05");

        game.Driver.WaitFor("TextBlock: No Room");
        var told = SceneObject.All<UITextBlock>(inactive: false).First(text => text.Name == "TextBlock: No Room");
        // Compares the message key and not the text, which tells this case from that of a store
        // with a little room left.
        Assert.Equal("ISLANDINSPECTOR_Full", told.TextManagerMessage);
    }

    [Fact]
    public void A_store_that_only_the_prize_has_filled_had_room_for_the_loot()
    {
        // Room for 200: the loot of 180 fits and leaves 20, then the prize of 500 carries the
        // balance 480 over the limit. The message may speak only of loot that was lost, so it must
        // stay away.
        using var game = PlayedGame.Start(player =>
            player.Card(Commodities.Gold).Value = player.Context.StorageCapacity(Commodities.Gold)!.Value - 200);
        game.StartMission("tut1"); // 180 of loot, and then 500 for winning
        game.WinRaid();
        game.Driver.WaitFor("Button:Continue");

        Assert.True(game.Player.Commodity(Commodities.Gold) > game.Player.StorageCapacity(Commodities.Gold));
        Assert.False(game.Driver.Sees("TextBlock: No Goods"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Each_building_at_which_the_squad_stops_has_defenders_also_a_gun_beside_the_way()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Raider(player, 1);
            PreparedPlayers.UncoverSea(player);
        });
        game.OnTheMap().Inspect("isle01");
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();

        var decks = MissionManager.ActiveMissionInstance!.MissionDecks;
        // From the route to the buildings: each section lists its attacks, each attack names a
        // location, and the grid cell there holds the building.
        var met = Combat.GetRouteSections()!.SelectMany(section => section.AttackInfo)
            .Select(attack => LevelBuilder.Instance.GetGridCell(attack.BuildingLocation)!.BuildingController!)
            .ToList();
        // Makes sure that the route has a gun at all; without one the check below would pass and
        // prove nothing about guns.
        Assert.Contains(met, building => building.BuildingCardFriendlyID!.HasPrefix("buildingGun"));
        // One spawn with a filled deck is enough for a building; its other spawns may be empty.
        Assert.All(met, building => Assert.Contains(
            building.Host.AllBelow<EnemyBaseSpawn>(), spawn => decks.GetEnemyDeckSize(spawn.EnemyDeck) > 0));
    }

    [Fact]
    public void Left_alone_a_raid_times_out_by_real_seconds_whether_slowed_or_minimised()
    {
        using var game = PlayedGame.Start();
        game.StartMission("tut1");
        game.WaitForFight();

        // Three stretches follow: one second at quarter speed, one paused and thirty minimised.
        // Each counts in full, which makes the 32 below; by the slowed clock the first would have
        // cost a quarter of a second.
        var left = MissionManager.GetLevelTime();
        Clock.Scale = 0.25f;
        game.Loop.Step(Clock.Rate);
        PauseManager.PauseGame(true);
        game.Loop.Step(Clock.Rate);
        PauseManager.PauseGame(false);
        game.Run("""
            minimise
            skip 30s
            restore
            """);
        Assert.Equal(left - 32, MissionManager.GetLevelTime(), tolerance: 0.2f);

        // Unhurt heals the squad at each poll, so that it cannot die before the time is up. About
        // left - 32 seconds remain, and the limit allows two more.
        game.WaitUntil(() => Unhurt() && LevelController.LevelExiting, "the end of the time", seconds: left - 30);
        Assert.Equal(
            (Reason.MissionFail_timeOut, GameMode.None), (MissionManager.Instance.ExitReason, Combat.GetMode()));
        Assert.Equal("0:00", MissionManager.GetLevelTimeAsString());
        game.LeaveResults();
        // Running out of time is booked as a loss.
        Assert.Equal((1, false), (game.Profile.GetMissionStatOrBlank("tut1").TotalLost, MissionManager.MissionWin()));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_turns_to_another_window_finds_the_fight_waiting_for_a_click(bool minimises)
    {
        using var game = PlayedGame.Start();
        game.StartMission("tut1");
        game.WaitForFight();
        var left = MissionManager.GetLevelTime();
        if (minimises)
        {
            game.Run("minimise\nskip 10s\nrestore");
        }
        else
        {
            // The same ten seconds as in the other branch, but with the window merely out of
            // focus.
            game.Loop.TurnAway(true);
            game.Loop.Step(10 * Clock.Rate);
            game.Loop.TurnAway(false);
        }

        // After the return the game clock must stand still until the click, while the level time
        // runs on: ten seconds away and one waiting here make 11.
        var frozen = Clock.Now;
        game.Loop.Step(Clock.Rate);
        Assert.Equal(frozen, Clock.Now);
        Assert.Equal(left - 11, MissionManager.GetLevelTime(), tolerance: 0.2f);

        var leader = SquadController.Instance.GetActiveSquadMember()!.Transform;
        var stood = leader.Position;
        // Press does not release, so the finger that ends the pause stays down and the move steers
        // with it.
        game.Driver.Press("Button: Paused");
        game.Driver.Move(0.8f, 0.7f);
        game.Loop.Step(Clock.Rate);
        Assert.True(Clock.Now > frozen);
        Assert.False(PauseManager.Instance.GamePaused);
        Assert.True((leader.Position - stood).Length() > 1); // the hand that came back steers at once
        game.Driver.Release();
    }

    [Fact]
    public void A_new_player_who_minimises_the_window_during_the_welcome_loses_no_time()
    {
        using var game = PlayedGame.Start(tutorial: true);
        game.WaitUntil(() => Combat.GetMode() == GameMode.Tutorial, "the welcome");
        var left = MissionManager.GetLevelTime();
        game.Run("""
            minimise
            skip 60s
            restore
            wait 1
            """);
        // Compared without tolerance: neither the minute away nor the second after it may cost
        // time during the welcome.
        Assert.Equal(left, MissionManager.GetLevelTime());
    }

    [Fact]
    public void After_the_welcome_the_leader_runs_into_the_picture_by_himself()
    {
        using var game = PlayedGame.Start(tutorial: true);
        game.WaitUntil(() => Combat.GetMode() == GameMode.Tutorial, "the welcome");
        game.Driver.Wait(3); // the view has settled long before the last word
        // The number of messages is left open; it taps until the mode changes.
        while (Combat.GetMode() == GameMode.Tutorial)
            game.Driver.Tap(0.5f, 0.5f);
        game.WaitForFight();

        var leader = SquadController.Instance.GetActiveSquadMember()!.Transform.Position;
        // The leader must be inside the picture, but within the first fifth of its height. No
        // steering was pressed, so he came there by himself.
        Assert.InRange(CameraManager.GetMainCamera()!.WorldToViewport(leader).Y, 0, 0.2f);
    }

    [Fact]
    public void A_server_that_was_away_during_a_fight_and_came_back_settles_the_raid_without_a_question()
    {
        using var game = PlayedGame.Start();
        var mission = game.StartMission("tut1");
        game.WaitForFight();
        game.StopServer();
        // The outage has to be noticed before the server returns, or the test would run as if it
        // had never been away.
        game.WaitUntil(
            () => game.Transport.Connectivity == ServerDataManager.MetaConnectivity.Unreachable, "a probe in vain");
        game.StartServer();

        // Comes straight after the restart of the server, without waiting for the connection to be
        // found good again.
        LevelController.EndLevel(Reason.MissionComplete);
        game.WaitUntil(() => MissionManager.PreviousMissionInstance == mission, "the server's verdict", seconds: 10);
        Assert.False(Window.Asking);
    }

    [Fact]
    public void A_squad_is_led_by_turns_and_the_raid_is_lost_with_its_last_member()
    {
        using var game = PlayedGame.Start();
        game.StartMission("tut1");
        game.WaitForFight();
        var squad = SquadController.Instance;

        squad.SetSquadIndexAlive(3, false);
        // Slot 0 leads already, 3 is dead and 4 does not exist, so these are refused; 2 is alive
        // and takes over.
        Assert.Equal([false, false, false, true], new[] { 0, 3, 4, 2 }.Select(squad.ChangeActiveSquadMember));
        // From slot 2 the search passes the dead 3 and wraps round to 0. The tuple is evaluated
        // from left to right, so the index is read after the change.
        Assert.Equal((true, 0), (squad.GetNextActiveSquadMember(), squad.SquadIndexActive()));

        squad.SetSquadIndexAlive(1, false);
        squad.SetSquadIndexAlive(2, false);
        // With only the leader left there is nobody to hand over to, yet the squad is not dead.
        Assert.Equal((false, false), (squad.GetNextActiveSquadMember(), squad.IsSquadDead(healthCheck: false)));

        squad.SetSquadIndexAlive(0, false);
        // One step is enough for the loss to be noticed.
        game.Loop.Step();
        Assert.Equal(
            (Reason.MissionFail_squadDead, GameMode.Complete), (MissionManager.Instance.ExitReason, Combat.GetMode()));
    }

    [Fact]
    public void A_last_member_who_falls_with_the_headquarters_has_won()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        while (game.WaitForFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.WinFight();
        var squad = SquadController.Instance;
        // Starts at 1, so that slot 0 is the last one standing and falls to the hit below.
        for (var slot = 1; slot < SquadController.MaxSquadMembers; slot++)
            squad.SetSquadIndexAlive(slot, false);

        squad.GetActiveSquadMember()!.Hit(
            new HitInfo { Damage = HitInfo.REMOVE_DAMAGE, Type = HitInfo.DamageType.RemoveHit });
        game.Driver.Wait(0.5f); // his last shots are still in the air
        // The headquarters falls half a second after the last member, so his death alone must not
        // have settled the raid as lost.
        game.WinFight();

        game.WaitUntil(() => LevelController.LevelExiting, "the end of the raid");
        Assert.Equal(Reason.MissionComplete, MissionManager.Instance.ExitReason);
        game.LeaveResults();
        Assert.Equal(1, game.Profile.GetMissionStatOrBlank("isle01").TotalWon);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void No_cliff_stands_beside_the_forecourt_on_which_the_squad_fights()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        game.StartMission("isle01");
        // Declared outside the loop, because the headquarters at which it stops is needed for the
        // comparison at the end.
        BuildingController building;
        while ((building = game.WaitForFight()).BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.WinFight();

        game.Run("press 0.1 0.2\nwait 1.6");

        // A point two units to the left of the leader as the camera sees it, after he has run to
        // that side.
        var left = SquadController.Instance.GetActiveSquadMember()!.Transform.Position
            - CameraManager.GetMainCamera()!.Transform.Right * 2;
        // The ground there must be as high as where the squad is placed for the fight; a cliff
        // would stand higher or lower.
        Assert.Equal(SquadGround.HeightAt(building.SquadPositioner!.Transform.Position), SquadGround.HeightAt(left));
    }

    [Fact]
    public void A_gun_that_a_skill_fells_takes_its_building_with_it()
    {
        using var game = new RaidTrial(Mission: null, Stage: 1, SquadLevel: 1).Land(seed: 1);
        // Goes on to the first building that takes direct damage. The call after the loop yields
        // the same building, as its fight is not yet won.
        while (!game.WaitForFight().TakeDirectDamage)
            game.WinFight();
        var building = game.WaitForFight();

        // The condition strikes as well as asks: guns that cannot be hit yet are tried again at
        // the next poll.
        game.WaitUntil(
            () =>
            {
                // As a skill does: past the building.
                foreach (var gun in SceneObject.All<EnemyBaseController>(inactive: false))
                {
                    if (!gun.IsFriendly && gun.CanBeHit(explosion: false))
                        gun.ApplyHitDamage(new HitInfo { Damage = 100_000 }, 100);
                }

                return building.IsBuildingDead();
            },
            "the gun's end");
        game.Driver.Wait(1);

        Assert.Equal(0, building.GetCurrentHealth());
        // The mission's own tally must be complete too, not just the health of the building.
        Assert.Equal(100, MissionManager.ActiveMissionInstance!.BuildingHitPercent[building.BuildingCardMetaID!]);
    }

    [Fact]
    public void The_gulls_and_boats_of_a_captains_coast_are_too_large_for_a_raid()
    {
        using var game = new RaidTrial(Mission: null, Stage: 1, SquadLevel: 5).Land(seed: 1);
        // Looks at active parts only, so such a part may exist as long as it is switched off.
        Assert.DoesNotContain(
            LevelBuilder.Instance.QuadrantRoot!.AllBelow<Transform>(inactive: false), part => part.Host.Name == "Far");
    }

    [Fact]
    public void The_palms_of_a_beach_sink_only_for_a_fight_that_they_would_hide()
    {
        using var game = new RaidTrial(Mission: null, Stage: 9, SquadLevel: 17).Land(seed: 2);
        var palms = LevelBuilder.Instance.BeachPlants!.Transform;
        var height = palms.Position.Y;
        List<bool> sunk = [];
        while (game.WaitForFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
        {
            // Only a drop of more than ten units counts as sunk, and it is measured while the
            // fight is on.
            sunk.Add(palms.Position.Y < height - 10);
            game.WinFight();
        }

        // One entry for each building before the headquarters. The list belongs to this stage and
        // seed; if the route they produce changes, it has to be drawn up anew.
        Assert.Equal([false, false, false, true, false], sunk); // the camera hangs over the beach there
        // Read at the headquarters, where the palms must be back at their exact old height.
        Assert.Equal(height, palms.Position.Y);
    }

    [Fact]
    public void The_squad_does_not_fight_from_the_pit_of_a_cell_that_sank_for_the_fight_before()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        game.StartMission("isle05");
        game.WaitForFight();
        var next = Combat.GetRouteSections()!.SelectMany(section => section.AttackInfo).ElementAt(1);
        var stand = LevelBuilder.Instance.GetGrid!.CellAt(next.Positioner.Pos)!;
        // Lowers by hand the ground on which the squad will stand next, as if it had sunk for the
        // first fight. Arriving there must bring it back level with its cell.
        stand.GroundObj!.Transform.Position += Vector3.Down * 6;

        game.WinFight();
        game.WaitForFight();

        Assert.Equal(stand.Transform.Position.Y, stand.GroundObj.Transform.Position.Y, 3);
    }

    [Fact]
    public void What_blocks_the_view_sinks_and_fades_and_comes_back_as_it_was()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, pictures: true);
        game.StartMission("isle05");
        var cells = LevelBuilder.Instance.GetGrid!.AllCells.Where(cell => cell.HasGround).ToList();
        // A cell without a building counts as a bystander too, since null is not true.
        var bystanders = cells.Where(cell => cell.BuildingController.Alive?.OnRoute != true).ToList();
        // Taken before the first fight, while nothing has sunk or faded; all later comparisons
        // refer to these.
        var (heights, looks) = (Heights(), Looks());
        var (sunk, faded, drums) = (0, 0, 0);

        // Has no condition of its own and ends at the break, before the headquarters is beaten.
        for (var fight = 0; ; fight++)
        {
            var building = game.WaitForFight();
            game.Run($"screenshot raid-blocking{fight}.png");
            sunk += Heights().Zip(heights).Count(height => height.First < height.Second);
            faded += CameraManager.Instance.BlockingCells.Count(blocker => blocker.Blend == 1);
            // Blocking cells may only go down. A cell above its old height would be one that was
            // put back wrongly.
            Assert.DoesNotContain(Heights().Zip(heights), height => height.First > height.Second);
            // The building under attack must never be treated as blocking the view of itself.
            Assert.DoesNotContain(
                CameraManager.Instance.BlockingCells, blocker => blocker.Cell!.BuildingController == building);
            drums += Drums().Length;
            Assert.DoesNotContain(Drums(), drum => drum.Host.ActiveInHierarchy);
            if (building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeHomeBase)
                break;

            Unhurt();
            game.WinFight();
        }

        // Each effect must have occurred at least once, otherwise the comparisons after it would
        // hold for a raid in which nothing was hidden.
        Assert.True(sunk > 0 && faded > 0 && drums > 0, $"{sunk} cells sank, {faded} faded with {drums} drums");
        // Leaving the camera mode must restore the cells, and a single step has to be enough for
        // it.
        CameraManager.SetMode(CameraMode.None);
        game.Loop.Step();
        Assert.Equal(heights, Heights());
        Assert.Equal(looks, Looks());
        Assert.Empty(game.Problems);

        // Takes only cells that have faded completely; in those no drum may remain visible.
        DamageLevel[] Drums() =>
        [
            .. CameraManager.Instance.BlockingCells.Where(blocker => blocker.Blend == 1)
                .SelectMany(blocker => blocker.Cell!.BuildingObj.Alive?.AllBelow<DamageLevel>() ?? []),
        ];

        // Rounded to three decimals, so that tiny float errors from sinking and rising do not
        // count as a difference.
        float[] Heights() => [.. cells.Select(cell => MathF.Round(cell.GroundObj!.Transform.Position.Y, 3))];

        // Renderer state, shader and tint as one string for each part. Cells with a building on
        // the route are left out, because the fights themselves change how those look.
        string[] Looks() =>
        [
            .. bystanders.SelectMany(cell => cell.PlacementObj.Alive?.AllBelow<MeshRenderer>() ?? [])
                .Select(part => (part.Enabled, Material: part.SharedMaterial!))
                .Select(part => $"{part.Enabled} {part.Material.Shader.Name} {part.Material.GetColour("_TintColor")}"),
        ];
    }

    [Fact]
    public void Throwers_go_with_a_wall_that_fades_and_a_gun_that_fades_fires_on()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        game.StartMission("isle12");
        var wall = game.WaitForFight();
        var throwers = wall.Host.AllBelow<EnemyBaseController>();
        // An enemy that attacks from a wall; its owner building is the second one to fade.
        var gun = EnemyManager.Instance.EnemyList.First(enemy => enemy.AiBrain!.AliveState == AliveState.Attack_Wall);
        List<BlockingCell> blockers = [.. new[] { wall, gun.AiBrain!.OwnerBuilding! }.Select(Blocker)];

        // Fades both at once instead of waiting for the camera to do it. The gun must stay active
        // while exactly two throwers of the wall are switched off.
        blockers.ForEach(blocker => blocker.Update(lowering: 1, default));
        Assert.Equal((true, 2), (gun.Host.Active, throwers.Count(thrower => !thrower.Host.Active)));

        blockers.ForEach(blocker => blocker.Restore());
        Assert.Equal((true, 2), (gun.Host.Active, throwers.Count(thrower => thrower.Host.Active)));

        static BlockingCell Blocker(BuildingController building)
        {
            var cell = LevelBuilder.Instance.GetGrid!.AllCells.First(cell => cell.BuildingController == building);
            // Old and new height are equal, so the blocker has no distance to sink and the test is
            // about fading.
            var blocker = new BlockingCell(cell, cell.CellObj, originalHeight: 0, newHeight: 0, []);
            blocker.Mark(BlockingCell.BlockingType.OnAttack, 0);
            return blocker;
        }
    }

    [Fact]
    public void Cut_off_at_any_moment_a_raid_is_booked_once_or_not_at_all_and_the_player_goes_on()
    {
        using var game = PlayedGame.Start(player => player.Give("commodityTutorial", 4));
        // Cuts the game off 0, 1 and 2 steps after the start was requested, without waiting for
        // the answer. The start may or may not have been booked, but never twice.
        for (var steps = 0; steps < 3; steps++)
        {
            var played = Stat().TotalPlayed;
            MissionManager.Instance.RequestStartMission("isle01", _ => { });
            game.Loop.Step(steps);
            game.Restart();
            Assert.InRange(Stat().TotalPlayed - played, 0, 1);
        }

        HashSet<int> outcomes = [];
        // With -1 the raid is cut off while it still runs; from 0 on its victory has been reported
        // and that many steps have passed.
        for (var steps = -1; steps < 3; steps++)
        {
            var (before, gold) = (Stat(), game.Player.Commodity(Commodities.Gold));
            game.StartMission("isle01");
            if (steps >= 0)
                LevelController.EndLevel(Reason.MissionComplete);
            game.Loop.Step(Math.Max(steps, 0));
            game.Restart();

            var won = Stat().TotalWon - before.TotalWon;
            outcomes.Add(won);
            // StartMission has waited for the start, so here the raid must count as played exactly
            // once, won or not.
            Assert.Equal(before.TotalPlayed + 1, Stat().TotalPlayed);
            // The sign ties gold to victory: a booked win (1) needs more gold, an unbooked one (0)
            // exactly the same. Less gold gives -1 and fails.
            Assert.Equal(won, Math.Sign(game.Player.Commodity(Commodities.Gold) - gold));
        }

        // Both outcomes must have turned up, or the cuts would all lie on one side of the booking.
        Assert.Equal([0, 1], outcomes.Order());
        Assert.Empty(game.Problems);

        MetaMissionStat Stat() => game.Profile.GetMissionStatOrBlank("isle01");
    }

    [Fact]
    public void A_raid_that_is_left_while_the_camera_moves_leaves_the_view_of_the_base_alone()
    {
        using var game = PlayedGame.Start();
        // A second for the camera to settle before its place at home is noted.
        game.Loop.Step(Clock.Rate);
        var home = GetMainCamera()!.Transform.Position;
        game.StartMission("tut1");
        // The raid is left just as the camera has turned to the fight, so a movement still under
        // way could carry over to the base.
        game.WaitUntil(() => GetMode() == CameraMode.Shooter, "the first fight");

        LevelController.QuitGame();
        game.WaitForFrontEnd();
        game.Loop.Step(Clock.Rate);

        Assert.True(GetMainCamera()!.Transform.Position.Near(home, within: 1));
    }

    [Fact]
    public void A_test_of_the_own_base_is_played_without_the_server()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        // The request to proceed must succeed without an error for this mission too, although
        // nothing is booked for it.
        Assert.Equal(ServerDataManager.ServerErrorType.None,
            game.Send(done => MissionManager.Instance.RequestProceedMission("pvpBaseTest", done)));
        var mission = game.StartMission("pvpBaseTest");
        // Needs a stop with several buildings, or the framing of a second one would go untested.
        Assert.Contains(Combat.GetRouteSections()!, stop => stop.AttackInfo.Count > 1);

        // Each building gets a view of its own, also the second of one stop.
        do
        {
            Unhurt();
            AssertFramed(game.WaitForFight());
        }
        while (game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase);

        game.LeaveResults();
        Assert.True(MissionManager.MissionWin());
        Assert.Empty(mission.MissionRewards);
        // Won on the screen, but neither rewards nor a played raid may be found in the record.
        Assert.Equal(0, game.Profile.GetMissionStatOrBlank("pvpBaseTest").TotalPlayed);
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// Call it right after WaitForFight, while the camera holds its place for this building. The
    /// camera must stand within 0.1 of the planned position and the focal point lie strictly inside
    /// the picture: 0.5 passes, 0 or 1 does not.
    /// </summary>
    static void AssertFramed(BuildingController building)
    {
        Assert.True(CameraManager.Instance.GetBuildingCameraSettings(building, out var framing));
        Assert.True(GetMainCamera()!.Transform.Position.Near(framing.Pos, within: 0.1f));
        Assert.True(GetMainCamera()!.WorldToViewport(building.FocalPoint) is { X: > 0 and < 1, Y: > 0 and < 1 });
    }

    /// <summary>
    /// Returns true in any case, so that it can stand before the real condition in a WaitUntil and
    /// heal the squad at each poll.
    /// </summary>
    static bool Unhurt()
    {
        foreach (var member in SquadController.Instance.GetSquad())
            member.Get<Health>().Alive?.Reset();
        return true;
    }
}
