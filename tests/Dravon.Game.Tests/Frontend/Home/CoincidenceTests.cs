using Dravon.Server;
using static Dravon.Game.Tests.RivalSteps;

namespace Dravon.Game.Tests;

/// <summary>What shows itself without being asked, when the player is busy or something else is just coming up.</summary>
public sealed class CoincidenceTests
{
    [Fact]
    public void A_barges_prizes_are_revealed_alone_although_its_reply_also_ends_an_upgrade_and_a_training()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            AddBarge(player, "2_1", 0, "squad0014_1_1:2");
        });
        game.LookAtHarbour();
        game.EndWithNextReply("buildingGoldVault", "squad0001");

        game.Driver.Tap("Barge:Pvp:0");
        Assert.Equal(3, game.TapThroughReveal()); // a member, and medals for each double
        game.WaitUntil(
            () => game.Player.Cards(CardTypes.Building).All(card => card.Rewards is not [_, ..]),
            "the upgrade's own reward");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void An_offers_goods_are_revealed_although_an_upgrade_ends_with_them()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.Driver.Tap("Button: Offer");
        game.Driver.Wait(2);
        game.Order("Button: Buy");
        game.EndWithNextReply("buildingGoldVault");
        game.Driver.Tap("Button: Action");
        Assert.Equal(3, game.TapThroughReveal());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void What_a_mine_gave_a_moment_before_is_not_taken_for_a_find()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.Driver.Skip(TimeSpan.FromHours(1.5));
        game.Driver.Wait(1);
        game.Transport.Enabled = false; // the server takes its time
        var mine = game.Building("buildingGoldMine");
        game.Profile.RequestCollectCommodity([mine.IID]);
        game.Driver.Tap("Button:Ashore");
        game.Transport.Enabled = true;
        Assert.Equal(1, game.TapThroughReveal());
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(30)]
    public void The_days_gift_is_offered_once_and_alone_to_a_player_who_leaves_at_once_for_an_island(int steps)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Add(DailyGiftRule.Calendar).Value = 4;
            player.Record.DEPRECATED_RainDay = 3;
        });
        game.Greetings = true;
        game.Restart(away: TimeSpan.FromDays(2), wait: false);
        game.WaitUntil(() => MenuController.GetMode() == MenuModes.MainMenu, "home");
        game.Loop.Step(steps);
        ChatWindow.ShowOnMap("isle01"); // as its news do

        game.Driver.WaitFor("Button: Claim");
        game.Run("wait 3\ntap \"Button: Claim\"");
        game.TapThroughReveal();
        game.Answer("Button: Close"); // of the bonus game
        game.Driver.WaitFor("Button: BattleLog");
        Assert.Equal(MenuModes.Archipelago, MenuController.GetMode());
        Assert.False(ModalMissionPopupDialog.IsAsking);
        game.Run("back\nwait 2");
        Assert.True(ModalMissionPopupDialog.IsAsking);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_days_gift_waits_for_cards_that_are_revealed_on_the_way_home()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Add(DailyGiftRule.Calendar).Value = 4;
            player.Record.DEPRECATED_RainDay = 3;
        });
        game.Greetings = true;
        game.Restart(away: TimeSpan.FromDays(2), wait: false);
        game.Driver.WaitFor("Button: Claim");
        game.Run("wait 2\ntap \"Button: Claim\"");
        game.TapThroughReveal();
        game.Answer("Button: Close"); // of the bonus game
        game.Run("wait 1\ntap \"Button: Squad\"");
        game.WaitForScreen(MenuModes.Squad);
        game.Run("skip 25h");
        ModalCardRewardDialog.InvokeAsync_Generic([new() { FID = Commodities.Gem, Value = 1 }], null);
        game.Loop.Step(15); // they open while the screens change
        MenuController.TransitionToMode(MenuModes.MainMenu);
        game.WaitUntil(() => MenuController.GetMode() == MenuModes.MainMenu, "home");
        game.Run("wait 3");
        Assert.False(game.Driver.Sees("Button: Claim"));

        game.TapThroughReveal();
        game.Driver.WaitFor("Button: Claim");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_finished_headquarters_leaves_the_build_menu_open_and_brings_it_up_to_date()
    {
        const string Post = "PanelBuild : buildingGuardStump_0";
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.LessonsDone(player);
                PreparedPlayers.FinishTutorial(player);
                player.Owns("buildingHQ_2", upgradeLeft: TimeSpan.FromSeconds(20));
            },
            tutorial: true);
        game.Driver.WaitFor("Building:HQ");
        game.Run("wait 2\ntap \"Button:Build\"\nwait 1.5");
        Assert.True(HomeScreen.Find<UITextBlock>(Post, "TextBlock:Message").GetIsVisibleInHierarchy());
        var before = Panels();

        game.WaitUntil(() => game.Player.FindCard("buildingHQ_3") != null, "the headquarters");
        game.Run("wait 3");
        Assert.False(HomeScreen.Find<UITextBlock>(Post, "TextBlock:Message").GetIsVisibleInHierarchy());
        var (now, badge) = (Panels(), Badge());
        game.Run("back\nwait 1\ntap \"Button:Build\"\nwait 1.5");
        Assert.Equal((Panels(), Badge()), (now, badge));
        Assert.NotEqual(before, now);
        game.Run($"tap \"{Post}\"\nwait for \"Button:OK\"");
        Assert.Empty(game.Problems);

        static string Panels() => string.Join(' ', SceneObject.All<UIBuildPanel>(inactive: false)
            .OrderBy(panel => UIUtility.CalculateRenderRect(panel.GetUIButton()!, false).X).Select(panel => panel.Def!.FriendlyID));

        static string Badge() =>
            UIBuildDialog.GetDefenceButton()!.Host.Need("Grid:NotificationIcon").Below<UITextBlock>()!.Text;
    }

    [Fact]
    public void An_upgrade_that_waited_for_the_headquarters_is_offered_as_soon_as_that_is_finished()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Owns("buildingHQ_2", upgradeLeft: TimeSpan.FromSeconds(15)).Holds(Commodities.Gold, 2500);
            player.Cards.First(card => card.FID.HasPrefix("buildingGoldVault")).FID = "buildingGoldVault_2";
        });
        var vault = game.Player.FindCard("buildingGoldVault_2")!;
        UIContextPanel.ShowUpgrade(HomeScreen.Cell(game, vault.IID));
        game.Run("wait 1");
        Assert.True(UIUpgradeDialog.IsShowing() && !game.Driver.Sees("Button:Upgrade"));

        game.WaitUntil(() => game.Player.FindCard("buildingHQ_3") != null, "the headquarters");
        game.Run("wait 0.5\ntap \"Button:Upgrade\"\nwait 1");
        Assert.True(game.Player.FindCard(vault.IID)!.UnderConstruction());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_has_declined_to_pay_for_an_upgrade_is_asked_again_as_often_as_he_likes()
    {
        using var game = HomeScreen.Open(PreparedPlayers.Captain);
        UIContextPanel.ShowUpgrade(HomeScreen.Cell(game, game.Building("buildingHQ").IID));
        for (var time = 0; time < 4; time++)
            game.Run("wait for \"Button:Immediate\"\ntap \"Button:Immediate\"\nwait for \"Button: Purchase\"\nback\nwait 1");

        Assert.True(UIUpgradeDialog.IsShowing());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void An_order_that_waits_for_a_builder_goes_on_as_soon_as_one_has_finished()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Owns("buildingHQ_2", upgradeLeft: TimeSpan.FromHours(1)).Holds(Commodities.Gold, 2500);
            player.StartUpgrade(player.Cards.First(card => card.FID.HasPrefix("buildingGoldMine")), TimeSpan.FromSeconds(20));
        });
        game.Run("wait 1\ntap \"Building:GoldVault\"\nwait 0.8\ntap \"Button:Upgrade\"\nwait 0.6\ntap \"Button:Upgrade\"\nwait 1");
        Assert.True(UIBuildersDialog.IsShowing());

        game.WaitUntil(() => !UIBuildersDialog.IsShowing(), "the mine");
        game.Run("wait 1\ntap \"Button:Info\"\nwait 1");
        Assert.True(game.Player.FindCard("buildingGoldVault_1")!.UnderConstruction());
        Assert.Equal("Level 1", Level());

        game.WaitUntil(() => game.Player.FindCard("buildingGoldVault_2") != null, "the vault", seconds: 4000);
        game.Run("wait 0.5");
        Assert.Equal("Level 2", Level());
        Assert.Empty(game.Problems);

        static string Level() => HomeScreen.Find<UITextBlock>("DialogInfo", "TextBlock:Level").Text;
    }

    [Fact]
    public void The_gems_that_make_up_for_lacking_goods_follow_what_the_player_still_has()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Holds(Commodities.Gold, 100);
        });
        var gems = game.Player.Commodity(Commodities.Gem);
        game.Run("wait 1\ntap \"Building:GoldVault\"\nwait 0.8\ntap \"Button:Upgrade\"\nwait 0.8\ntap \"Button:Upgrade\"\nwait 0.8");
        var before = Price();
        game.Edit(player => player.Holds(Commodities.Gold, 0)); // raiders have come while the machine slept
        game.Run("wait 0.2");
        var price = Price();
        game.Run("tap \"Button: Purchase\"\nwait 1");

        Assert.True(price > before);
        Assert.Equal(gems - price, game.Player.Commodity(Commodities.Gem));
        Assert.Empty(game.Problems);

        static int Price() => int.Parse(HomeScreen.Find<UITextBlock>("UIRoot:PurchaseResourceDialog", "TextBlock: Value").Text);
    }

    [Fact]
    public void The_guide_waits_until_a_reveal_is_over_before_he_speaks_of_the_new_headquarters()
    {
        using var game = StartWithLessonDueIn(seconds: 15);
        game.Driver.WaitFor("Building:HQ");
        game.Run("wait 2");
        ModalCardRewardDialog.InvokeAsync_Generic([new() { FID = Commodities.Gem, Value = 1 }], null);
        game.WaitUntil(() => game.Player.FindCard("buildingHQ_3") != null, "the headquarters");
        game.Run("wait 4");
        Assert.True(ModalCardRewardDialog.IsActive() && !TutorialDialog.IsActiveCheap());

        game.TapThroughReveal();
        game.Driver.WaitFor("Guide");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_lesson_about_the_island_waits_for_a_player_who_closes_the_shop_on_another_screen()
    {
        using var game = StartWithLessonDueIn(seconds: 10);
        game.OpenPacks();
        game.WaitUntil(() => game.Player.FindCard("buildingHQ_3") != null, "the headquarters");
        game.OpenShop();
        game.Run("back\nwait 2");
        Assert.False(TutorialDialog.IsActiveCheap());

        game.Driver.Tap("Button: Home");
        game.Driver.WaitFor("Guide");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_level_that_a_lessons_building_brings_is_celebrated_before_the_next_lesson_begins()
    {
        using var game = StartWithLessonDueIn(seconds: 10);
        MenuMode_Helpers.GetHeroXPProgress(out _, out _, out var required, out _);
        game.Edit(player => player.Holds(Commodities.XP, required - 1));
        game.WaitUntil(
            () => TutorialDialog.IsActiveCheap() || SceneObject.First<ModalLevelUpAnimationDialog>() != null,
            "the level or the lesson");
        Assert.False(TutorialDialog.IsActiveCheap());
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(MenuModes.MainMenu)]
    [InlineData(MenuModes.Options)]
    public void A_level_that_is_gained_during_a_clip_is_celebrated_after_it(MenuModes screen)
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        if (screen != MenuModes.MainMenu)
            MenuController.TransitionToMode(screen);
        game.WaitForScreen(screen);
        game.Driver.Wait(1);
        MenuController.Instance.PlayUIAdMovie(MenuMode_Helpers.AdZoneIDXP, done => done(false), _ => { });
        game.WaitUntil(() => Window.Asking, "the clip");
        game.Server.Edit(game.Profile.GetUID(), player => player.Holds(Commodities.XP, 9000));
        game.Profile.RequestProfile();
        game.Driver.Wait(VideoAdClient.ClipSeconds - 1);
        game.Driver.Yes(); // or the clip's only button, which skips it, would take that for itself
        Assert.False(UIRoot.IsModalActive());

        game.Driver.Tap(TextManager.Msg("NATIVE_Close"));
        game.WaitUntil(() => SceneObject.First<ModalLevelUpAnimationDialog>() != null, "the level-up", seconds: 5);
        Assert.True(MenuController.IsFreeForInput);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_level_that_is_gained_on_the_map_is_celebrated_after_a_raid_that_was_given_up()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        MenuController.TransitionToMode(MenuModes.Archipelago);
        game.WaitForScreen(MenuModes.Archipelago);
        game.Edit(player => player.Holds(Commodities.XP, 9000));
        game.Driver.Wait(1);

        game.StartMission("isle01");
        LevelController.QuitGame();
        game.LeaveResults();
        MenuController.TransitionToMode(MenuModes.MainMenu);

        game.WaitUntil(() => SceneObject.First<ModalLevelUpAnimationDialog>() != null, "the level-up", seconds: 15);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_skills_open_once_after_a_level_up_and_not_again_on_coming_home()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.Edit(player => player.Holds(Commodities.XP, 9000));
        game.Driver.WaitFor("Button: Continue");
        game.Driver.Wait(2);
        game.Driver.Tap("Button: Continue");
        game.WaitForScreen(MenuModes.Attributes);

        game.Driver.Wait(1);
        game.Driver.Tap("Button: Close");
        game.WaitForScreen(MenuModes.MainMenu);
        game.Driver.Wait(2);
        Assert.Equal(MenuModes.MainMenu, MenuController.GetMode());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void What_fell_due_while_the_game_lay_minimised_comes_once_and_one_by_one()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.Run("wait 1\nminimise\nskip 2d");
        game.Server.Edit(game.Profile.GetUID(), player =>
            player.Holds(Commodities.LandDeed, 1).Holds(Commodities.XP, 9000));
        game.Run("restore");
        game.Profile.RequestProfile();

        List<string> seen = [""];
        for (var step = 1; step <= 20 * Clock.Rate; step++)
        {
            game.Loop.Step();
            if (string.Join('+', Shows()) is var now && now != seen[^1])
                seen.Add(now);
            if (step % 120 != 0)
                continue;

            if (seen[^1] is "level" or "raids")
                game.Driver.Back();
            else if (seen[^1] == "skills" && MenuController.IsFreeForInput)
                game.Driver.Tap("Button: Close");
        }

        Assert.Equal(["raids", "level", "skills", "land"], seen.Where(shown => shown.Length > 0));
        Assert.Empty(game.Problems);

        static IEnumerable<string> Shows()
        {
            if (ModalPVPBattleLogRoundupDialog.FetchDialog().Alive is { Showing: true })
                yield return "raids";
            if (ModalLevelUpAnimationDialog.FetchDialog().Alive is { Showing: true })
                yield return "level";
            if (MenuController.GetMode() == MenuModes.Attributes)
                yield return "skills";
            if (UIGame.CachedInstance.Alive is { Mode: UIGame.InputMode.Locked })
                yield return "land";
        }
    }

    /// <summary>The guide has something to say as soon as the headquarters is finished.</summary>
    static PlayedGame StartWithLessonDueIn(int seconds) => PlayedGame.Start(
        player =>
        {
            PreparedPlayers.LessonsDone(player);
            PreparedPlayers.FinishTutorial(player);
            var lessons = player.State<ClientData>();
            lessons.Texts = [.. lessons.Texts.Where(step => step != "pierPVPUnlock:1")];
            player.Owns("buildingHQ_2", upgradeLeft: TimeSpan.FromSeconds(seconds));
        },
        tutorial: true);
}
