using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Prepared players who have everything behind them but one lesson.</summary>
public sealed class LaterLessonTests
{
    static TutorialEventManager Lessons => TutorialEventManager.Instance;

    static ProfileManager Profile => ProfileManager.Instance;

    static PlayedGame Before(string step, Action<PlayerProfile>? prepare = null) =>
        PlayedGame.Start(LessonSteps.WithOpen(step, prepare ?? PreparedPlayers.Captain), tutorial: true);

    [Theory]
    [InlineData("pierPVPUnlock")]
    [InlineData("collectLoot")]
    [InlineData("collectBarge")]
    [InlineData("bargesFull")]
    [InlineData("promoteSquad_1")]
    [InlineData("joinClan")]
    [InlineData("playAdvBootCamp_1")]
    public void The_hand_leads_through_the_lesson(string step)
    {
        using var game = Before(step, player => LessonSteps.Prepare(player, step));
        var novice = new Novice(game) { Fight = game.WinRaid };

        novice.PlayUntil(() => Lessons.IsComplete(step), mostMoves: 30);
        novice.PlayUntil(() => !TutorialDialog.IsActiveCheap());

        Assert.Contains(novice.Diary, move => move.HasPrefix("\""));
        Assert.Contains(novice.Diary, move => move.HasPrefix("->"));
        Assert.Empty(novice.Hidden);
        Assert.True(novice.Diary.Count(move => move.HasPrefix("fights")) <= 1); // the next stage would be too hard
        Assert.Equal((false, false), (Lesson.IsOneGiven, UITutorialArrow.IsActive()));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_hand_at_the_pier_stays_when_home_is_pressed_and_waits_while_a_panel_is_open()
    {
        using var game = PlayedGame.Start(
            LessonSteps.WithOpen("pierPVPUnlock", player => LessonSteps.Prepare(player, "pierPVPUnlock")),
            tutorial: true, options: PlayedGame.Sized(540, 960));
        new Novice(game).PlayUntil(() => UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap());
        game.Run("wait 2");
        var shown = UIGame.Instance.Camera3D!.Transform.Position;

        game.Run("""
            tap "Button: Home"
            wait 2
            """);

        Assert.Equal(0, (UIGame.Instance.Camera3D.Transform.Position - shown).Length(), tolerance: 0.1f);

        HomeScreen.TapCell(game, game.Building("buildingHQ").Location);
        game.Run("wait 1");
        Assert.Equal((true, false), (UIContextPanel.IsShowing(), UITutorialArrow.IsActive())); // it would point into the panel
        game.Run("back\nwait 1");
        Assert.True(UITutorialArrow.IsActive());
    }

    [Fact]
    public void The_map_answers_once_it_is_open_and_pauses_only_when_it_moves_under_the_pointer()
    {
        using var game = Before("playMission4_1");
        game.Driver.Tap("Button: Map");
        game.WaitUntil(
            () => MenuController.GetMode() == MenuModes.Archipelago && TransitionManager.ScreenIsClear, "the map");
        Assert.True(game.Driver.Sees("Button: Squad"));

        game.Run("""
            drag 0.9 0.3 to 0.1 0.7
            drag 0.9 0.3 to 0.1 0.7
            wait 1
            tap "Button: Map"
            """);
        Assert.False(game.Driver.Sees("Button: Squad"));
    }

    [Fact]
    public void The_guide_speaks_before_the_hand_when_a_town_hut_is_finished_at_home()
    {
        using var game = Before("pierPVPUnlock", player =>
        {
            PreparedPlayers.LessonsDone(player);
            PreparedPlayers.FinishTutorial(player);
            player.Give(Commodities.Gold, 5000);
        });
        game.Run("""
            tap "Building:HQ"
            tap "Button:Upgrade"
            tap "Button:Upgrade"
            tap "Button:FinishNow"
            """);

        game.WaitUntil(() => TutorialDialog.IsActiveCheap() || UITutorialArrow.IsActive(), "the lesson");

        Assert.True(TutorialDialog.IsActiveCheap());
        Assert.False(UIContextPanel.IsShowing()); // it would cover the pier that the hand points at
    }

    [Fact]
    public void A_town_hut_raised_early_does_not_take_the_hand_from_the_lessons_before_its_own()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.LessonsDone(player);
                player.FindByFID("buildingHQ_2")!.FID = "buildingHQ_3";
            },
            tutorial: true);
        var novice = new Novice(game) { Fight = game.WinRaid };

        novice.PlayUntil(() => novice.Diary.Contains("fights on boot1"), mostMoves: 20);
    }

    [Theory]
    [InlineData("upgradeTurret")]
    [InlineData("upgradeHQ_1")]
    public void A_guide_who_has_been_ignored_leaves_the_rest_to_the_hand(string step)
    {
        using var game = Before(step, player =>
        {
            PreparedPlayers.LessonsDone(player);
            PreparedPlayers.FinishTutorial(player);
            player.FindByFID("buildingHQ_2")!.FID = "buildingHQ_1";
            player.FindByFID(QuestItem.Logbook)!.Collection = ["q01"];
            player.Holds(Commodities.Gold, 3000);
        });
        game.Run("""
            tap "Guide"
            wait 1
            tap "Guide"
            wait for "Arrow"
            tap "Button: Map"
            wait for "Button: Home"
            wait 1
            tap "Button: Home"
            wait for "Building:HQ"
            wait for "Arrow"
            """);
        Assert.False(TutorialDialog.IsActiveCheap());

        game.Restart();
        game.Run("wait for \"Arrow\"");
        Assert.False(TutorialDialog.IsActiveCheap());
    }

    [Fact]
    public void Nobody_is_asked_for_a_vault_that_is_nearly_finished_and_the_hand_leads_to_its_free_end()
    {
        using var game = Before("buildStorage_1", player =>
        {
            PreparedPlayers.LessonsDone(player);
            PreparedPlayers.FinishTutorial(player);
            var vault = player.FindByFID("buildingGoldVault_1")!;
            vault.FID = "buildingGoldVault_0";
            player.StartUpgrade(vault, TimeSpan.FromSeconds(60));
        });
        var novice = new Novice(game);

        novice.PlayUntil(() => Lessons.IsComplete("buildStorage_1"), mostMoves: 5);

        Assert.Equal("buildingGoldVault_1", game.Building("buildingGoldVault").FID);
        Assert.All(novice.Diary, move => Assert.Equal("-> Hand Mark", move));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_cannot_pay_for_a_gun_is_led_to_build_and_to_raise_it_once_there_is_gold()
    {
        using var game = Before("upgradeTurret", player =>
        {
            PreparedPlayers.LessonsDone(player);
            PreparedPlayers.FinishTutorial(player);
            player.Remove(player.FindByFID("buildingGunSprinkler_1")!);
            player.Holds(Commodities.Gold, 10);
            var data = player.State<ClientData>();
            data.Texts = Array.FindAll(data.Texts, flag => flag != "buildTurretOnPath:1");
        });
        game.Run("wait 3");
        Assert.False(UITutorialArrow.IsDrawn || TutorialDialog.IsActiveCheap());

        game.Edit(player => player.Holds(Commodities.Gold, 1000));
        game.Run("""
            tap "Button: Map"
            wait for "Button: Home"
            wait 1
            tap "Button: Home"
            wait for "Guide"
            """);
        var novice = new Novice(game);
        novice.PlayUntil(() => Lessons.IsComplete("upgradeTurret"), mostMoves: 20);

        Assert.Contains("Put a Sprinkler on the path", novice.Diary[0]);
        Assert.Contains(novice.Diary, move => move.Contains("Upgrade that Sprinkler", StringComparison.Ordinal));
        Assert.Equal("buildingGunSprinkler_2", game.Building("buildingGunSprinkler").FID);
    }

    [Fact]
    public void A_gun_that_is_raised_at_once_needs_no_second_upgrade()
    {
        using var game = Before("upgradeTurret", player =>
        {
            PreparedPlayers.LessonsDone(player);
            PreparedPlayers.FinishTutorial(player);
        });
        new Novice(game).PlayUntil(UIUpgradeDialog.IsShowing, mostMoves: 8);

        game.Run("tap \"Button:Upgrade\"\nwait for \"Button:FinishNow\"\nwait 0.5\ntap \"Button:FinishNow\"\nwait 3");

        Assert.True(Lessons.IsComplete("upgradeTurret"));
        Assert.False(UIContextPanel.IsShowing());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Of_two_guns_either_may_be_raised()
    {
        using var game = Before("upgradeTurret", player =>
        {
            PreparedPlayers.LessonsDone(player);
            PreparedPlayers.FinishTutorial(player);
            player.Grant(["buildingGunSprinkler_1"]);
        });

        game.Edit(player => player.FindByFID("buildingGunSprinkler_1")!.FID = "buildingGunSprinkler_2");
        game.Driver.Wait(0.1f);

        Assert.True(Lessons.IsComplete("upgradeTurret"));
    }

    [Fact]
    public void The_hand_brings_a_player_back_to_the_barge_who_has_looked_elsewhere()
    {
        using var game = Before("collectLoot", player => LessonSteps.Prepare(player, "collectLoot"));
        new Novice(game).PlayUntil(() => UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap(), mostMoves: 10);
        game.Driver.WaitUntil(() => UIGame.Instance.Mode == UIGame.InputMode.Inactive, "the camera to rest");
        game.Run("drag 0.5 0.5 to 0.5 0.15 in 0.5\nwait 1\ndrag 0.5 0.5 to 0.5 0.15 in 0.5\nwait 1");
        Assert.False(IsHandInView());

        game.Run("tap \"Button:Build\"\nwait 1\nback\nwait 2");

        Assert.True(IsHandInView());

        static bool IsHandInView() => Driver.Locate!("Arrow") is { } hand && hand.Center.Y > 0 && hand.Center.Y < Window.Height;
    }

    [Fact]
    public void The_hand_goes_back_to_the_lesson_that_an_early_barge_has_interrupted()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.LessonsDone(player);
                player.Grant([AttributeCardDefinition.Carrier]);
                RivalSteps.AddBarge(player, "1_0", 0, "commodityGold:100");
            },
            tutorial: true);
        var novice = new Novice(game);
        novice.PlayUntil(() => Lessons.IsComplete("collectLoot"), mostMoves: 12);
        game.Run("wait 3");

        Assert.True(TutorialDialog.IsActiveCheap()); // the guides had no time to speak of it yet
        novice.PlayUntil(() => UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap(), mostMoves: 3);
        game.Run("tap \"Arrow\"");
        game.WaitForScreen(MenuModes.Archipelago);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_gems_for_the_first_raids_are_fetched_from_the_shop()
    {
        using var game = Before("freeGems");
        Assert.True(UIFreeGemsInfo.GetIsVisible()); // from now on the wins count
        game.Server.Edit(Profile.GetUID(), player => player.Give("commodityWinBattle", 5));
        game.Restart();
        var (novice, gems) = (new Novice(game), Profile.Gems);

        novice.PlayUntil(() => Lessons.IsComplete("freeGems"), mostMoves: 8);

        Assert.Equal(gems + UIFreeGemsInfo.GetRewardGems(), Profile.Gems);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(30)]
    [InlineData(120)] // the gems go while the hand points at the builder
    public void A_player_who_has_spent_the_gems_is_not_held_up_by_the_second_builder(int gems)
    {
        using var game = Before("secondBuilder_1", player =>
        {
            PreparedPlayers.Captain(player);
            player.Cards.First(card => card.FID.HasPrefix(AttributeCardDefinition.Builders)).FID = "attributeBuilders_0";
            player.Holds(Commodities.Gem, gems);
        });
        var novice = new Novice(game);

        if (gems > 100)
        {
            novice.PlayUntil(() => UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap(), mostMoves: 5);
            game.Profile.RequestGoldBarracks(BarrackCardDefinition.BuildBarrackList()[0].Card!.IID, _ => { });
            game.Run("tap \"Arrow\"\nwait 1\nback\nwait 1");
        }

        game.Driver.Wait(1);
        Assert.False(Lesson.SecondBuilder.IsDue || UITutorialArrow.IsActive());
        Assert.Equal(1, Profile.NumBuilders());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_hand_that_leads_to_a_builder_does_not_confirm_another_purchase()
    {
        using var game = Before("secondBuilder_1", player =>
        {
            PreparedPlayers.Captain(player);
            player.Cards.First(card => card.FID.HasPrefix(AttributeCardDefinition.Builders)).FID = "attributeBuilders_0";
        });
        new Novice(game).PlayUntil(() => UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap(), mostMoves: 5);

        ModalPurchaseConfirmationDialog.FetchDialog()!.InvokeDialogForCommodity(CommodityAmount.Gems(73));
        game.Driver.Wait(1);

        Assert.False(UITutorialArrow.IsActive());
    }

    [Fact]
    public void A_letter_that_leads_into_a_cartel_ends_the_lesson_about_joining_one()
    {
        using var game = Before("joinClan", player =>
        {
            ChatSteps.Mabel(player);
            var cartel = new MetaCartel { InternalID = "cartel1", Name = new("Brass Sardines") };
            var letter = Inbox.Letter.FromCartel(MetaMessageType.MsgTypeCartelInvite, cartel, "captain1");
            Inbox.Of(player).Post(letter, player, player.Now.AddSeconds(1));
        });
        new Novice(game).PlayUntil(() => UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap(), mostMoves: 5);
        Assert.True(Lesson.JoinCartel.IsCurrent);
        ChatWindow.SetDefaultTab(ChatWindow.ActiveTab.Inbox); // where the player was last
        game.Run("tap \"Button: Chat\"\nwait 1");
        Assert.False(TutorialDialog.IsActiveCheap());
        game.OpenChat(ChatWindow.ActiveTab.Cartel);
        Assert.True(TutorialDialog.IsActiveCheap()); // the guide speaks of the cartels that show

        game.Run("tap \"Guide\"\nwait 1");
        game.OpenChat(ChatWindow.ActiveTab.Inbox);
        game.TapIn(game.ChatRows[0], "Button: Action1");
        game.WaitUntil(() => Lessons.IsComplete("joinClan"), "the end of the lesson", 10);

        Assert.False(Lesson.IsOneGiven);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_player_whose_gold_has_gone_can_read_the_build_menu_before_the_guide_goes_on()
    {
        using var game = Before("buildMine_1", player =>
        {
            PreparedPlayers.Captain(player);
            foreach (var mine in player.Cards.Where(card => card.FID.HasPrefix("buildingGoldMine")).ToList())
                player.Remove(mine);
            var data = player.State<ClientData>();
            data.Texts = Array.FindAll(data.Texts, flag => flag != "joinClan:1");
        });
        new Novice(game).PlayUntil(() => UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap(), mostMoves: 5);

        game.Run("tap \"Button:Build\"");
        game.Edit(player => player.Holds(Commodities.Gold, 0));
        game.Driver.Wait(2);
        Assert.True(UIBuildDialog.IsShowing());
        Assert.False(TutorialDialog.IsActiveCheap() || UITutorialArrow.IsActive());

        game.Run("back\nwait 2");
        Assert.True(!Lesson.BuildMine.IsDue && TutorialDialog.IsActiveCheap());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_first_buff_is_explained_when_the_promotion_that_brings_it_has_ended()
    {
        using var game = Before("generalBuff", player =>
        {
            PreparedPlayers.Captain(player);
            var member = player.Context.Cards(CardTypes.Squad)[0];
            (member.FID, member.Buffs) = ("squad0001_5_25", [0]);
            player.StartUpgrade(member, TimeSpan.FromHours(1));
        });
        var pupil = Profile.SquadCards.First(card => card.FID == "squad0001_5_25");
        (MenuMode_SquadMember.SquadCardList, MenuMode_SquadMember.CurrSquadIdx) = ([pupil.IID], 0);
        MenuController.TransitionToMode(MenuModes.SquadMember);
        game.Run("wait for \"Button:FireToggle\"\nwait 2");
        Assert.False(Lessons.IsComplete("generalBuff"));

        game.Run("skip 61m\nwait 1");

        Assert.True(Lessons.IsComplete("generalBuff"));
    }

    /// <summary>And a restart under the celebration does not wait for its end.</summary>
    [Fact]
    public void An_earned_level_is_celebrated_before_the_guide_speaks()
    {
        using var game = Before("enterName_1", player =>
        {
            PreparedPlayers.Captain(player);
            player.Record.Name = new("");
            player.Holds("commodityXP", 100_000);
        });
        game.WaitUntil(() => Unasked.IsShowing(Unasked.Turn.LevelUp) || TutorialDialog.IsActiveCheap(), "a greeting");
        Assert.False(TutorialDialog.IsActiveCheap());

        ServerErrorHandler.ForceRestart();
        game.WaitUntil(() => SplashScreen.ValidInstance(), "the splash screen");

        new Novice(game).PlayUntil(() => Profile.GetName() == "Mabel", mostMoves: 16);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_restart_while_the_name_is_typed_takes_the_line_away()
    {
        using var game = Before("enterName_1", player =>
        {
            PreparedPlayers.Captain(player);
            player.Record.Name = new("");
        });
        var novice = new Novice(game);
        novice.PlayUntil(() => TextEntry.Current != null, mostMoves: 5);

        ServerErrorHandler.ForceRestart();
        game.WaitUntil(() => SplashScreen.ValidInstance(), "the splash screen");
        Assert.Null(TextEntry.Current);

        novice.PlayUntil(() => Profile.GetName() == "Mabel", mostMoves: 8);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_declines_notifications_is_not_asked_again()
    {
        using var game = Before("pushRequests");
        var novice = new Novice(game);
        novice.PlayUntil(() => novice.Diary.Exists(move => move.HasPrefix("declines")), mostMoves: 3);

        game.Restart();
        game.Run("wait 3\ntap \"Building:HQ\"");

        Assert.True(Lessons.IsComplete("pushRequests") && UIContextPanel.IsShowing());
        Assert.False(QORNotificationManager.Instance.HasGameGivenNotificationPermission());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Whoever_chooses_the_wrong_pier_is_led_to_the_right_one()
    {
        using var game = Before("playMission2_1", player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.FindByFID("commodityTutorial")!.Value = 1;
            var lesson = player.MissionStat("tut2");
            lesson.Won = lesson.TotalWon = 0;
        });
        var novice = new Novice(game);
        novice.PlayUntil(() => MenuController.GetMode() == MenuModes.IslandInspector);
        game.Run("tap \"Button: Attack\"\nwait for \"Guide\"");

        novice.PlayUntil(() => PlayedGame.MissionIsOpen, mostMoves: 10);

        Assert.Contains("-> Hand Mark", novice.Diary);
        Assert.Equal(1, LevelBuilder.Instance.Route!.CurrentRoute!.PierRawIndex);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the boat's second squad is chosen, and nobody has been given a seat in it
    public void An_empty_boat_is_manned_for_the_raid_that_the_hand_insists_on(bool secondSquad)
    {
        using var game = Before("playBootCamp_1", player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.State<ClientData>().Texts = [.. player.State<ClientData>().Texts, "squadBuilder_1:1"];
            player.Give("commodityPickSquad", 2);
            var boat = player.FindByFID("barrackSquadGull")!;
            if (secondSquad)
                boat.Value = 1;
            else
                boat.AssignedIIDs = [];
        });

        new Novice(game).PlayUntil(() => PlayedGame.MissionIsOpen, mostMoves: 16);

        Assert.Equal(4, MissionManager.Instance.SelectedSquadCards.Count);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_hand_leads_down_a_long_list_of_packs_to_the_free_one()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        PlayerPrefsHelper.WriteString("GACHA_EPI", "0;1"); // both packs on sale show what is in them
        Assert.True(TutorialDialog.DoGachaNag());

        new Novice(game).PlayUntil(() => !NotifyIcon_Gacha.GetHasFreeGachaAvailable(), mostMoves: 10);

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_map_points_at_the_carrier_once()
    {
        using var game = Before("pvpShip", RivalSteps.Stranded);
        var novice = new Novice(game);

        game.Run("""tap "Button: Map" """);
        novice.PlayUntil(() => novice.Diary.Exists(move => move.HasPrefix("->")));
        game.Run("wait 2");

        Assert.Equal(2, novice.Diary.Count);
        Assert.True(Lessons.IsComplete("pvpShip"));
        Assert.Equal((false, false), (Lesson.IsOneGiven, UITutorialArrow.IsActive()));
    }

    [Fact]
    public void The_lesson_on_the_carrier_waits_for_a_player_who_can_pay_for_her()
    {
        using var game = Before("pvpShip", player =>
        {
            RivalSteps.Stranded(player);
            player.Lose(Commodities.Gold, player.Context.Commodity(Commodities.Gold));
        });
        game.Run("tap \"Button: Map\"\nwait 3");
        Assert.False(TutorialDialog.IsActiveCheap());

        game.Edit(player => player.Give(Commodities.Gold, 4000));
        game.Run("""
            tap "Button: Home"
            tap "Button: Map"
            wait for "Guide"
            """);
    }

    [Fact]
    public void After_a_raid_on_a_ladder_the_hand_leads_to_the_lessons_island_and_not_under_the_ladders_popup()
    {
        using var game = Before("playMission4_1").OnTheMap();
        game.Inspect("ladA");
        game.Driver.Tap("Button: Attack");
        game.WinRaid();
        game.LeaveResults();
        game.OnTheMap().Driver.Wait(3);

        Assert.False(MenuMode_Archipelago.ShowsIsland);
        Assert.True(UITutorialArrow.IsDrawn);
    }

    [Fact]
    public void A_popup_at_home_leaves_the_lesson_on_the_carrier_to_the_map()
    {
        using var game = Before("pvpShip", RivalSteps.Stranded);

        MenuController.Instance.ShowAttackDialog(MetaConstsManager.MetaConsts.MissionUID_pvpBaseTest, null);
        game.Run("""
            wait for "Button: CloseDialog"
            wait 3
            tap "Button: CloseDialog"
            wait 1
            """);

        Assert.False(TutorialDialog.IsActiveCheap() || UITutorialArrow.IsActive());
        Assert.False(Lesson.IsOneGiven);
    }

    [Fact]
    public void No_reminder_is_given_under_the_popup_of_an_island()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.Captain(player);
                player.Give("commodityMedalBlue", 5000);
            },
            tutorial: true);
        game.Driver.Wait(2);
        Array.ForEach(Lessons.NagCounters, counter => counter.Count = 1000);

        MenuMode_Archipelago.ReturnTo(new Destination.Island("isle02"));
        game.Run("""
            tap "Button: Map"
            wait for "Button: CloseDialog"
            wait 3
            """);

        Assert.False(TutorialDialog.IsActiveCheap());
    }

    [Fact]
    public void The_hand_points_at_no_prize_that_the_counters_hide()
    {
        using var game = Before("playBootCamp_1", PreparedPlayers.LessonsDone);
        game.Run("""
            tap "Guide"
            wait 1
            tap "Button: Map"
            wait 3
            """);

        var island = SceneObject.All<UIPlotPVE>().Single(plot => plot.MissionUID == "boot1");
        Assert.True(UITutorialArrow.IsActive());
        Assert.Equal(Vector2.One, island.GetUIRoot()!.Host.Need<UIGrid>("Grid: CircleLarge").Scale);
    }

    [Fact]
    public void The_hand_on_the_map_leaves_a_chest_in_view_that_has_just_come_to_light()
    {
        using var game = Before("playBootCamp_1", PreparedPlayers.LessonsDone);
        game.Run("""
            tap "Guide"
            wait 1
            tap "Button: Map"
            wait 4
            """);
        var cell = SceneObject.All<ArchGridCell>()[0];
        cell.AttachChest(new MetaCard());
        var chest = SceneObject.All<UIPlotChest>().Single();
        var (map, onHand) = (MenuController.GetMap3DCamera()!, Hand().Center / UIManager.AspectCorrecUIReferenceSize.ToVector());
        var away = Vector3.Distance(map.Transform.Position, cell.Transform.Position);
        chest.Transform.Position = map.ViewportRay(new(onHand.X, 1 - onHand.Y)).At(away);
        Assert.True(Hand().Overlaps(chest.Area));

        game.Driver.Wait(2);
        Assert.True(UITutorialArrow.IsActive());
        Assert.False(Hand().Overlaps(chest.Area));

        static Rect Hand()
        {
            var hand = SceneObject.All<UITutorialArrow>()[0].Host.Need<UIImage>("Image").Get<Renderer>()!.Bounds;
            return new(new Vector2(hand.Min.X, -hand.Max.Y), hand.Size.XY);
        }
    }

    [Fact]
    public void The_map_shows_the_island_that_was_asked_for_and_not_that_of_the_lesson()
    {
        using var game = Before("playBootCamp_1", PreparedPlayers.LessonsDone);
        MenuMode_Archipelago.ReturnTo(new Destination.Island("isle01"));
        game.Run("""
            tap "Guide"
            wait 1
            tap "Button: Map"
            wait for "Button: CloseDialog"
            wait 3
            """);
        var island = SceneObject.All<UIPlotPVE>().Single(plot => plot.MissionUID == "isle01").Transform.Position;
        Assert.True(SeaMapSteps.MapMiddle.XZ.Near(island.XZ, within: 0.1f));
        Assert.False(UITutorialArrow.IsDrawn); // it would advise against the attack

        game.Run("tap \"Button: CloseDialog\"\nwait 2");
        Assert.True(SeaMapSteps.MapMiddle.XZ.Near(island.XZ, within: 0.1f));
        Assert.True(UITutorialArrow.IsActive());
    }

    [Theory]
    [InlineData("pierPVPUnlock")]
    [InlineData("upgradeTurret")]
    public void Who_asks_about_the_carrier_in_another_lesson_keeps_its_hand(string lesson)
    {
        using var game = Before(lesson, player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.FindByFID("buildingHQ_2")!.FID = "buildingHQ_3";
            PreparedPlayers.FinishTutorial(player);
            PreparedPlayers.Reopen(player, "pvpShip");
        });
        var novice = new Novice(game);
        novice.PlayUntil(() => UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap(), mostMoves: 4);
        game.LookAt(SceneObject.First<PVPCarrierUI>()!.Transform.Position);
        var repair = SceneObject.Named("Grid:PVPBuy")!.Need<UIButton>("Button:Buy");

        game.Tap(repair);
        novice.PlayUntil(() => Lessons.IsComplete("pvpShip") && !TutorialDialog.IsActiveCheap(), mostMoves: 5);
        Assert.Equal(lesson, Lesson.Current?.ID);
        game.Tap(repair);
        game.WaitUntil(() => ModalPurchasePromptDialog.FetchDialog()!.IsOpen, "the offer");
        game.Run("back\nwait 1");

        Assert.Equal(lesson, Lesson.Current?.ID);
    }

    [Fact]
    public void A_carrier_that_is_left_alone_does_not_hold_back_the_next_lesson()
    {
        using var game = Before("pvpShip", RivalSteps.Stranded);
        var novice = new Novice(game);

        // An island's popup comes first, and the lesson when that has gone.
        MenuMode_Archipelago.ReturnTo(new Destination.Island("isle02"));
        game.Run("""
            tap "Button: Map"
            wait for "Button: CloseDialog"
            wait 3
            tap "Button: CloseDialog"
            """);
        novice.PlayUntil(() => Lessons.IsComplete("pvpShip") && !TutorialDialog.IsActiveCheap(), mostMoves: 5);
        game.Run("wait for \"Arrow\"\ntap \"Button: Home\"");
        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wait 1");
        Assert.Equal((false, false), (Lesson.IsOneGiven, UITutorialArrow.IsActive()));
        Lessons.Reset("pierPVPUnlock");
        game.Run("""
            tap "Button: Map"
            wait 3
            tap "Button: Home"
            wait for "Guide"
            """);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("Button:Yes", "Button:Yes", "Thank you")]
    [InlineData("Button:Yes", "Button:No", null)]
    [InlineData("Button:No", "Button:Yes", "")]
    public void An_answer_leads_to_the_next_question_and_then_the_island_is_free(string first, string second, string? box)
    {
        using var game = Before("rateGame");

        foreach (var answer in (string[])[first, second])
        {
            game.WaitUntil(() => SceneObject.First<TutorialDialog>().Alive?.GetGMode() == TutorialDialog.GMode.OnScreen, "the question");
            game.Run($"tap \"{answer}\"\nwait 1.2");
        }

        Assert.Equal(box != null, Window.Asking);
        if (Window.Asking)
        {
            Assert.Contains(box!, Window.QuestionText, StringComparison.Ordinal);
            game.Driver.Type("More crabs");
            Assert.False(Window.Asking || TextEntry.Current != null);
        }

        game.Run("""tap "Building:HQ" """);
        Assert.True(UIContextPanel.IsShowing());
        game.Restart();
        Assert.False(TutorialDialog.IsActiveCheap());
    }

    [Theory]
    [InlineData("press \"Arrow\"\nwait 0.6\nmove to \"Drop\" in 0.5\nrelease\nwait 1")]
    [InlineData("tap \"Button: Select Barrack 1\"\nwait 2")] // nobody is left there to make room
    [InlineData("tap \"Arrow\"\nwait 3\nback\nwait 3")] // who looks at the card is not led in circles
    public void The_hint_to_drag_a_better_member_into_the_boat_ends_whatever_the_player_does(string answer)
    {
        using var game = Before("equipSquad", player => LessonSteps.Prepare(player, "equipSquad"));
        var novice = new Novice(game);

        novice.PlayUntil(() => MenuController.GetMode() == MenuModes.Squad);
        game.Run("tap \"Guide\"\nwait for \"Arrow\"");
        game.Run(answer);

        Assert.Equal(MenuModes.Squad, MenuController.GetMode());
        Assert.Equal("squad0011_2_6", Profile.FindCard(Lessons.EquipSquadNew)!.FID);
        Assert.Equal((false, false), (Lesson.IsOneGiven, UITutorialArrow.IsActive()));
    }

    [Fact]
    public void Who_has_swapped_them_before_a_raid_is_not_called_to_the_squad()
    {
        using var game = Before("equipSquad", player => LessonSteps.Prepare(player, "equipSquad"));
        game.Driver.WaitFor("Guide");
        while (TutorialDialog.IsActiveCheap())
            game.Run("tap \"Guide\"\nwait 1");
        Assert.True(Lesson.EquipSquad.IsCurrent);

        game.Edit(player =>
        {
            var seats = player.FindByFID("barrackSquadGull_1")!.AssignedIIDs!;
            seats[Array.IndexOf(seats, Lessons.EquipSquadOld)] = Lessons.EquipSquadNew!;
        });
        game.Run("wait 1");

        Assert.Equal((false, false), (Lesson.IsOneGiven, UITutorialArrow.IsActive()));
    }

    [Fact]
    public void The_weakest_of_the_lowest_rank_makes_room_for_a_better_member()
    {
        using var game = Before("equipSquad", player =>
        {
            LessonSteps.Prepare(player, "equipSquad");
            foreach (var (seat, member) in BarrackCardDefinition.Squad(player.Context).Index())
                member.FID = $"{FriendlyIDs.Base(member.FID)}_1_{5 - seat}";
            player.StartUpgrade(player.FindByFID("squad0011_2_6")!, TimeSpan.FromHours(1)); // soon too high for the boat
            player.Grant(["squad0012_2_6"]);
        });

        game.Driver.WaitFor("Guide");

        Assert.Equal(BarrackCardDefinition.Squad(Profile.Rules).Last().IID, Lessons.EquipSquadOld);
        Assert.Equal("squad0012_2_6", Profile.FindCard(Lessons.EquipSquadNew)!.FID);
    }

    [Fact]
    public void A_member_who_could_be_promoted_does_not_lead_the_hand_in_circles_before_the_raid()
    {
        using var game = PlayedGame.Start(
            LessonSteps.WithOpen("playMission4_1", LessonSteps.WithOpen("promoteSquad_1", player =>
            {
                LessonSteps.Prepare(player, "promoteSquad_1");
                player.Give(Commodities.Lessons, 3);
            })),
            tutorial: true);
        Assert.True(Lessons.IsActive("promoteSquad_1") && Lessons.IsActive("playMission4_1"));
        var novice = new Novice(game) { Fight = game.WinRaid };

        novice.PlayUntil(() => novice.Diary.Contains("fights on isle01"), mostMoves: 10);
    }

    [Fact]
    public void Who_has_raided_elsewhere_in_between_is_led_to_the_last_stage_of_the_boot_camp_before_the_squad()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.LessonsDone(player);
                player.MissionStat("boot1").BeginStage(2);
                player.Give(Commodities.Lessons, 3); // one of them on another island
            },
            tutorial: true);
        Assert.True(Lessons.IsActive("upgradeSquad_1") && Lessons.IsActive("playBootCamp_1"));
        var novice = new Novice(game) { Fight = game.WinRaid };

        novice.PlayUntil(() => novice.Diary.Contains("fights on boot1"), mostMoves: 20);

        Assert.False(Lessons.IsComplete("upgradeSquad_1"));
    }

    [Fact]
    public void Nobody_is_sent_back_to_a_member_who_was_trained_before_the_lesson()
    {
        using var game = Before("upgradeSquad_1", LessonSteps.Junior);
        Assert.True(Lessons.IsPending("upgradeSquad_1"));
        var pupil = Profile.SquadCards.First(card => card.FID == "squad0001_1_1");
        (MenuMode_SquadMember.SquadCardList, MenuMode_SquadMember.CurrSquadIdx) = ([pupil.IID], 0);
        MenuController.TransitionToMode(MenuModes.SquadMember);

        game.Run("tap \"UI Purchase Button\"");
        game.WaitUntil(() => Profile.FindCard(pupil.IID)!.FID == "squad0001_1_2", "the level");

        Assert.True(Lessons.IsComplete("upgradeSquad_1"));
    }

    [Theory]
    [InlineData("squad0001_1_1", true)]
    [InlineData("squad0002_1_1", false)] // his medals are red
    public void Who_has_spent_the_first_medals_is_told_where_the_pupil_finds_more(string member, bool isTold)
    {
        using var game = Before("upgradeSquad_1", player =>
        {
            LessonSteps.Junior(player);
            player.Give(Commodities.Lessons, 3);
            player.Holds("commodityMedalBlue", 20);
            player.Holds("commodityMedalRed", 20);
        });
        game.Driver.WaitFor("Guide");
        while (TutorialDialog.IsActiveCheap())
            game.Run("tap \"Guide\"\nwait 1");
        var card = Profile.SquadCards.First(card => card.FID == member);
        (MenuMode_SquadMember.SquadCardList, MenuMode_SquadMember.CurrSquadIdx) = ([card.IID], 0);
        MenuController.TransitionToMode(MenuModes.SquadMember);
        game.WaitForScreen(MenuModes.SquadMember);
        game.Run("wait 2");
        while (TutorialDialog.IsActiveCheap())
            game.Run("tap \"Guide\"\nwait 1");

        game.Run("tap \"UI Purchase Button\"\nwait 3");

        Assert.True(Lessons.IsComplete("upgradeSquad_1"));
        Assert.Equal(isTold, TutorialDialog.IsActiveCheap());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_cannot_pay_for_the_first_promotion_is_told_once_where_the_medals_are()
    {
        using var game = Before("promoteSquad_1", player =>
        {
            LessonSteps.Prepare(player, "promoteSquad_1");
            player.Holds("commodityMedalBlue", 10);
        });
        var pupil = Profile.SquadCards.First(card => card.FID == "squad0001_1_5");
        (MenuMode_SquadMember.SquadCardList, MenuMode_SquadMember.CurrSquadIdx) = ([pupil.IID], 0);
        MenuController.TransitionToMode(MenuModes.SquadMember);

        game.Run("tap \"UI Purchase Button\"\nwait for \"Guide\"\ntap \"Guide\"\nwait 1\ntap \"Button:Cancel\"\nwait 1");
        game.Run("tap \"UI Purchase Button\"\nwait 2");

        Assert.False(TutorialDialog.IsActiveCheap());
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("upgradeSquad_1", "squad0001_1_1", "squad0017_1_2")]
    [InlineData("upgradeSquadB_1", "squad0001_1_2", "squad0017_1_2")]
    [InlineData("promoteSquad_1", "squad0001_1_5", "squad0017_2_6")]
    [InlineData("promoteSquad_1", "squad0001_1_2", "squad0017_2_6")] // the pupil was left ashore
    [InlineData("promoteSquad_1", "squad0001_2_6", "squad0017_1_1")] // the game was closed during the ceremony
    public void Who_has_trained_somebody_that_far_is_not_held_up_by_the_lesson(string step, string first, string other)
    {
        using var game = Before(step, player =>
        {
            LessonSteps.Junior(player);
            player.FindByFID("squad0001_1_1")!.FID = first;
            player.Give("commodityMedalBlue", 200);
            player.Give(Commodities.Lessons, 3);
            player.Grant([other]);
            player.FindByFID("barrackSquadGull")!.FID = "barrackSquadGull_1";
        });

        game.WaitUntil(() => Lessons.IsComplete(step), "the end of the lesson");

        Assert.False(TutorialDialog.IsActiveCheap() || UITutorialArrow.IsActive());
    }

    [Fact]
    public void The_lesson_on_promotions_waits_for_a_boat_with_room_for_the_new_rank()
    {
        using var game = Before("promoteSquad_1", player =>
        {
            LessonSteps.Prepare(player, "promoteSquad_1");
            player.FindByFID("barrackSquadGull_1")!.FID = "barrackSquadGull";
            player.Give("commodityGold", 800);
        });

        game.Run("wait 3");
        Assert.False(TutorialDialog.IsActiveCheap() || UITutorialArrow.IsActive());
        Assert.True(Lessons.IsPending("promoteSquad_1"));

        MenuController.TransitionToMode(MenuModes.Squad);
        game.WaitForScreen(MenuModes.Squad);
        game.Run("tap \"Button: Level Up\"\nwait 1\ntap \"UI Purchase Button\"\nwait 1");
        MenuController.TransitionToMode(MenuModes.MainMenu);

        game.Driver.WaitFor("Guide");
        Assert.True(Lessons.IsActive("promoteSquad_1"));
    }

    [Theory]
    [InlineData("promoteSquad_1", "Button: Squad")]
    [InlineData("pierPVPUnlock", "")]
    [InlineData("bargesFull", "")]
    public void Who_would_rather_do_something_else_hears_of_the_lesson_once_and_then_finds_the_hand(string step, string calls)
    {
        using var game = Before(step, player => LessonSteps.Prepare(player, step));
        game.Driver.WaitFor("Guide");
        while (TutorialDialog.IsActiveCheap())
            game.Run("tap \"Guide\"\nwait 1");
        game.WaitUntil(UITutorialArrow.IsActive, "the hand", seconds: 3);

        MenuController.TransitionToMode(MenuModes.Gacha);
        game.WaitForScreen(MenuModes.Gacha);
        game.Run("wait 1");
        Assert.Equal(calls, UITutorialArrow.TrackElementName());
        MenuController.TransitionToMode(MenuModes.MainMenu);
        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wait 3");

        Assert.Equal((false, true), (TutorialDialog.IsActiveCheap(), UITutorialArrow.IsActive()));
    }

    [Fact]
    public void A_look_at_the_other_squad_does_not_end_the_lesson()
    {
        using var game = Before("promoteSquad_1", player => LessonSteps.Prepare(player, "promoteSquad_1"));
        new Novice(game).PlayUntil(() => MenuController.GetMode() == MenuModes.Squad, mostMoves: 5);

        game.Run("""
            wait for "Arrow"
            tap "Button: Select Barrack 1"
            wait 1
            tap "Button: Select Barrack 0"
            wait for "Arrow"
            """);

        Assert.True(Lesson.PromoteSquad.IsCurrent);
    }

    [Fact]
    public void A_pupil_at_the_end_of_the_bench_is_found()
    {
        using var game = Before("promoteSquad_1", player =>
        {
            LessonSteps.Prepare(player, "promoteSquad_1");
            player.Grant(["squad0009_1_1", .. Enumerable.Range(10, 20).Select(number => $"squad{number:D4}_1_5")]);
            var (pupil, other) = (player.FindByFID("squad0001_1_5")!.IID, player.FindByFID("squad0009_1_1")!.IID);
            var boat = player.Cards.First(card => card.FID.HasPrefix("barrackSquadGull"));
            boat.AssignedIIDs = [.. boat.AssignedIIDs!.Select(seat => seat == pupil ? other : seat)];
        });
        var novice = new Novice(game);

        novice.PlayUntil(() => MenuController.GetMode() == MenuModes.SquadMember, mostMoves: 5);

        Assert.Equal("squad0001_1_5", Profile.FindCard(MenuMode_SquadMember.SquadCardList[MenuMode_SquadMember.CurrSquadIdx])!.FID);
    }
}
