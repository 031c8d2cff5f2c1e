/*
 * Checks the strips around home: the highlight and locks of the bottom buttons, the back button,
 * the counters, the experience and the notification badges. Most tests open home with a prepared
 * player, change that player with Edit or a profile request, let game time run and then read the
 * scene or a badge class. The waits belong to the checks, since highlights and counters move over
 * time and some of them are read half way. Tests about what is remembered restart the game and
 * read the badge again.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class StripTests
{
    /// <summary>
    /// Takes the rendered width at this moment, so a call made while the highlight is still moving
    /// gives a width in between.
    /// </summary>
    static float Width(string button) => HomeScreen.Find<UIButton>("UIRoot:BottomStrip", button).RenderSize.Width;

    [Theory]
    [InlineData("back")]
    [InlineData("tap \"Button: Home\"")]
    public void A_locked_button_explains_itself_and_the_highlight_comes_back(string close)
    {
        using var game = HomeScreen.Open();

        game.Run("""
            tap "Button: Squad"
            wait 0.5
            """);
        Assert.Contains("2", HomeScreen.Find<UITextBlock>("UIRoot:NewLockedArea", "TextBlock: Unlock").Text);
        // The highlighted button is twice as wide as a plain one, give or take 2. With Home at 100
        // wide, Squad may measure from 198 to 202. The plain button is the measure, so the check
        // does not depend on the size of the window.
        Assert.Equal(2 * Width("Button: Home"), Width("Button: Squad"), 2f);

        // The explanation is closed 0.2 seconds after the tap, either by the back key or by
        // tapping Home. Both ways have to end with the highlight on Home.
        game.Run($"""
            tap "Button: Leaderboards"
            wait 0.2
            {close}
            wait for "Building:HQ"
            wait 0.5
            """);
        Assert.Equal(2 * Width("Button: Leaderboards"), Width("Button: Home"), 2f);
        Assert.Equal((int)Layers.User_QORUI, ModalBottomStripDialog.GetUIRoot()!.Layer); // the next dialog darkens it
        // Compares with the menu's own answer, so the check holds whether or not the map is open
        // to this player.
        Assert.Equal(MenuController.HasMode(MenuModes.Archipelago), game.Driver.Sees("Button: Map"));
    }

    [Fact]
    public void A_screen_that_is_unlocked_while_its_lock_is_explained_opens()
    {
        using var game = HomeScreen.Open(player => player.Owns("buildingHQ_1", upgradeLeft: TimeSpan.FromSeconds(10)));
        game.Run("""
            tap "Button: Squad"
            wait for "UIRoot:NewLockedArea"
            """);

        // What comes over the page is answered first.
        ModalQuitDialog.InvokeAsync();
        // Twelve seconds outlast the 10 that the headquarters still needed, so the squad is
        // unlocked while both the explanation and the quit question are up.
        game.Run("wait 12");
        // The request is accepted although the mode stays MainMenu. The change of screen is put
        // off until the quit question has been answered with No.
        Assert.True(SquadBuilderHelper.ShowSquadBuilder());
        Assert.Equal(MenuModes.MainMenu, MenuController.GetMode());
        game.Run("""tap "Button: No" """);

        game.WaitForScreen(MenuModes.Squad);
        Assert.False(ModalNewLockedAreaDialog.IsVisible());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_highlight_that_is_called_back_half_way_leaves_the_strip_alive()
    {
        using var game = HomeScreen.Open();

        ModalBottomStripDialog.HighlightMode(MenuModes.Squad);
        // Three frames start the move towards Squad without finishing it, so the next call has to
        // turn it round on the way.
        game.Loop.Step(3);
        ModalBottomStripDialog.HighlightMode(MenuModes.MainMenu);
        game.Run("wait 0.5");

        Assert.Equal(2 * Width("Button: Squad"), Width("Button: Home"), 2f);
        // A strip that had stuck would still show the right widths, so a tap on another button
        // shows that it also answers.
        game.Run("""
            tap "Button: Gacha"
            wait for "UIRoot:NewLockedArea"
            """);
    }

    [Fact]
    public void After_a_screen_without_the_strip_its_highlight_does_not_come_from_another_button()
    {
        using var game = HomeScreen.Open();

        ModalBottomStripDialog.Disable();
        game.Loop.Step();
        ModalBottomStripDialog.Enable();
        ModalBottomStripDialog.HighlightMode(MenuModes.Squad);
        // Two frames leave no time for a highlight to travel, so Squad must have its full width at
        // once after the strip returns.
        game.Loop.Step(2);

        Assert.Equal(2 * Width("Button: Home"), Width("Button: Squad"), 2f);
    }

    [Fact]
    public void A_counter_that_is_held_while_the_screen_changes_does_not_stay_pressed()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        var counter = SceneObject.Named("PF_Currency:commodityGold")!;
        // The place is taken before the press, because the press changes the counter's scale.
        var place = UILocator.Locate(counter.Need<UIButton>("Button:ToolTip"))!.Value.Center;

        // Press takes fractions of the window while the locator gives pixels, hence the division.
        // A centre at 512 in a window 1024 wide becomes 0.5.
        game.Driver.Press(place.X / Window.Width, place.Y / Window.Height);
        Assert.NotEqual(Vector2.One, counter.Get<UIElement>()!.Scale);
        // The finger is lifted 0.2 seconds after the way back has begun, so the release falls into
        // the change of screens. The scale must still return to one.
        game.Run("back\nwait 0.2\nrelease");
        game.WaitForScreen(MenuModes.MainMenu);

        Assert.Equal(Vector2.One, counter.Get<UIElement>()!.Scale);
    }

    [Fact]
    public void A_counter_leaves_out_what_a_mine_does_not_dig_while_it_is_upgraded()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player); // with two such mines
            // With an hour left the upgrade cannot finish during the test, so this mine is still
            // idle when the message is read.
            player.Owns("buildingGoldMine_4", upgradeLeft: TimeSpan.FromHours(1));
        });

        game.Tap(SceneObject.Named("PF_Currency:commodityGold")!.Need<UIButton>("Button:ToolTip"));
        game.Driver.WaitFor("UIRoot:ToolTip");

        Assert.Contains(
            "dig 1,042 an hour", SceneObject.First<ModalToolTipDialog>()!.Host.Need<UITextBlock>("TextBlock: Message").Text);
    }

    [Fact]
    public void Back_buttons_stack_and_the_back_key_presses_the_newest()
    {
        using var game = HomeScreen.Open();
        List<string> pressed = [];
        // A press does not take a button off the stack; HideBackButton does. The first back
        // therefore reaches "second", the one made while buttons are disabled reaches nobody, and
        // after one Hide the tap reaches "first". With the stack empty, back asks whether to quit.
        ModalTopStripDialog.ShowBackButton(_ => pressed.Add("first"));
        ModalTopStripDialog.ShowBackButton(_ => pressed.Add("second"), 40, 200);

        game.Run("back");
        ModalTopStripDialog.DisableBackButton(true);
        game.Run("back");
        ModalTopStripDialog.DisableBackButton(false);
        ModalTopStripDialog.HideBackButton();
        game.Run("""tap "Button: Back" """);
        ModalTopStripDialog.HideBackButton();
        game.Run("""
            back
            wait for "UIRoot:QuitDialog"
            """);

        Assert.Equal(["second", "first"], pressed);
    }

    /// <summary>
    /// The first level costs 30, so 29 buys nothing. Of 135, 30 and then 100 are spent, which leads
    /// to level 3 with 5 left towards the next 210.
    /// </summary>
    [Theory]
    [InlineData(29, 1, "29/30")]
    [InlineData(135, 3, "5/210")]
    public void Experience_is_spent_on_all_the_levels_it_pays_for(int xp, int level, string rest)
    {
        using var game = HomeScreen.Open();
        List<(int, int)> risen = [];
        EventManager.AddListener("OnLevelUp", (_, args) =>
            risen.Add((((LevelUpEventArgs)args!).Level, ((LevelUpEventArgs)args).TargetLevel)));

        game.Edit(player => player.Holds("commodityXP", xp));
        // No dialog is due at level 1, so the test just waits long enough for a wrong one to
        // appear. Otherwise the level-up has to be confirmed first.
        game.Run(level == 1 ? "wait 4" : "tap \"Button: Continue\"\nwait 3");

        // Two levels gained together are told in one event, from 1 to 3, and not in two.
        Assert.Equal(level == 1 ? [] : [(1, level)], risen);
        Assert.Equal(level, game.Profile.GetHeroXPLevel());
        Assert.Equal($"{level}", HomeScreen.Find<UITextBlock>("Grid:XP", "TextBlock: Level").Text);
        Assert.Equal(rest, HomeScreen.Find<UITextBlock>("Grid:XP", "TextBlock:Amount").Text);
    }

    [Fact]
    public void At_the_top_level_experience_is_counted_without_a_goal()
    {
        using var game = HomeScreen.Open(player =>
            player.Owns("heroHero_1_60", instead: "heroHero_1_1").Holds("commodityXP", 70));

        // Below the top the text has the form "29/30". Here there is no next level, so the amount
        // stands alone.
        Assert.Equal("70", HomeScreen.Find<UITextBlock>("Grid:XP", "TextBlock:Amount").Text);
        game.EnterOptions();
        Assert.Equal("70", OptionsScreen.Text("XP"));
    }

    [Fact]
    public void A_level_up_waits_for_the_dialog_and_happens_once_even_if_its_first_try_is_lost()
    {
        using var game = PlayedGame.Start(pictures: true);
        var risen = 0;
        EventManager.AddListener("OnLevelUp", (_, _) => risen++);
        // The back key puts a dialog over home before the experience arrives. While it is open the
        // level stays at 1, although 200 would pay for two levels.
        game.Run("wait 1\nback\nwait 0.5");
        game.Edit(player => player.Holds("commodityXP", 200));
        game.Run("wait 1");
        Assert.Equal(1, game.Profile.GetHeroXPLevel());

        // The server has to stop before the dialog is closed, since closing it sets off the
        // level-up. That first request is then lost and the game offers to try again.
        game.StopServer();
        game.Run("back\nwait 1\nscreenshot level-up-waiting.png");
        game.WaitUntil(() => Window.Asking, "the offer to try again");
        game.StartServer();
        game.Run("""
            tap "Try again"
            tap "Button: Continue"
            wait 3
            screenshot level-up-done.png
            """);

        // 200 less 30 and 100 leaves 70. A retry that was counted twice would show in the number
        // of events or in this rest.
        Assert.Equal((1, 3, 70), (risen, game.Profile.GetHeroXPLevel(), game.Profile.CachedXP));
    }

    [Fact]
    public void Gold_counts_up_in_a_second_and_drops_as_soon_as_it_is_spent()
    {
        using var game = HomeScreen.Open();
        var bar = HomeScreen.Find<UIImage>("PF_Currency:commodityGold", "Image:Fill");
        Assert.Equal("1,000", HomeScreen.Counter("Gold"));
        var fill = bar.FillAmount;

        game.Edit(player => player.Holds("commodityGold", 3000));
        game.Run("wait 0.4");
        // After 0.4 of the second an even count from 1,000 to 3,000 stands at 1,800, or 1.8 times
        // the first fill. The wide range allows for an uneven pace but excludes a bar that has not
        // moved or has already arrived.
        Assert.InRange(bar.FillAmount, fill * 1.5f, fill * 2.5f);
        game.Run("wait 0.7");
        Assert.Equal("3,000", HomeScreen.Counter("Gold"));

        // The spending is pushed on the game's own profile without an edit of the player, and the
        // counter must show 3,000 less 250.
        game.Profile.PushLaggedCommodity([new("commodityGold", 250)]);
        game.Run("wait 1.1");
        Assert.Equal("2,750", HomeScreen.Counter("Gold"));
    }

    [Fact]
    public void The_badge_of_the_packs_counts_the_free_one_only_while_it_can_be_opened()
    {
        using var game = HomeScreen.Open(PreparedPlayers.LessonsDone);
        NotifyIcon_Gacha.Sync();
        Assert.Equal(1, NotifyIcon_Gacha.GetNotifyCount());

        // Opening the free pack takes it out of the count at once; eight hours later it is on
        // offer again.
        game.Succeed(done => game.Profile.RequestPullFreeGacha("miscPackFree", done));
        Assert.Equal(0, NotifyIcon_Gacha.GetNotifyCount());

        game.Run("skip 8h\nwait 1");
        Assert.True(NotifyIcon_Gacha.GetHasFreeGachaAvailable());
    }

    [Fact]
    public void The_squad_badge_counts_new_members_before_those_ready_to_rise_and_survives_a_restart()
    {
        using var game = HomeScreen.Open(player => player
            .Owns("squad0001_1_5", instead: "squad0001_1_1").Holds("commodityMedalBlue", 500)
            .Holds("commodityMedalRed", 500));
        Assert.Equal(0, Badge().Item1); // the new rank would keep the boat ashore
        game.Edit(player => player.Owns("barrackSquadGull_1", instead: "barrackSquadGull"));
        Assert.Equal((1, NotifyIcon_Squad.NotifyType.Promote), Badge());
        // The same member drops out of the count without blue medals and returns with them, so the
        // badge follows what can be paid now.
        game.Edit(player => player.Holds("commodityMedalBlue", 0));
        Assert.Equal(0, Badge().Item1);
        game.Edit(player => player.Holds("commodityMedalBlue", 500));
        Assert.Equal(1, Badge().Item1);
        // The upgrade is not immediate, yet the member leaves the count as soon as it has been
        // accepted.
        game.Succeed(done =>
            game.Profile.RequestLevelUpSpecific(game.Profile.FindCard("squad0001_1_5")!.IID, [], immediate: false, done));
        Assert.Equal(0, Badge().Item1);

        NotifyIcon_Squad.AddNewCard(game.Profile.FindCard("squad0002_1_1"));
        NotifyIcon_Squad.AddNewCard(game.Profile.FindCard("squad0003_1_1"));
        NotifyIcon_Squad.AddNewCard(new MetaCard { FID = "squad0031_1_1" }); // not owned
        Assert.Equal((2, NotifyIcon_Squad.NotifyType.New), Badge());

        // Spoils one of the two stored entries before the restart. The unreadable one must be
        // passed over without taking the other with it, which leaves a count of 1.
        PlayerPrefsHelper.WriteString("UI_SquadNotify_v2_NewCardFID_0", "not base64!");
        game.Restart();
        Assert.Equal((1, NotifyIcon_Squad.NotifyType.New), Badge());

        // GetNotifyCount has to stand first in the tuple: its parts are evaluated from left to
        // right, and the call sets the type that the second part returns.
        static (int, NotifyIcon_Squad.NotifyType) Badge() => (NotifyIcon_Squad.GetNotifyCount(out var type), type);
    }

    [Fact]
    public void The_maps_badge_shows_while_the_days_stars_can_be_cashed()
    {
        using var game = HomeScreen.Open();
        Assert.Equal(0, NotifyIcon_Archipelago.GetNotifyCount());

        game.Edit(player =>
        {
            // The stars are dated with the player's present day, because the badge looks at what
            // was won today. The card is added if the player has none yet.
            var stars = player.FindByFID("commodityStar") ?? player.Add("commodityStar");
            (stars.EventTS, stars.ValueEvent) = (new ServerTime(player.Now.Date), 10);
        });
        game.Run("wait 2");
        Assert.Equal(1, NotifyIcon_Archipelago.GetNotifyCount());

        game.Succeed(done => game.Profile.RequestDailyStar(done));
        game.Run("wait 2");
        Assert.Equal(0, NotifyIcon_Archipelago.GetNotifyCount());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-3)] // the machine has set its clock right
    public void A_change_of_league_is_news_until_it_has_been_seen(int clockMovedByHours)
    {
        using var game = HomeScreen.Open(player => player.Holds(Commodities.Trophy, 429));
        Assert.False(NotifyIcon_Leaderboards.GetHasNewLeague());

        // The clock moves before the trophies do, so in the second case the change of league
        // happens at an earlier hour than the last look at it.
        game.Driver.AdjustClock(TimeSpan.FromHours(clockMovedByHours));
        game.Edit(player => player.Holds(Commodities.Trophy, 430));
        game.Run("wait 11");
        Assert.True(NotifyIcon_Leaderboards.GetHasNewLeague());
        // One trophy, from 429 to 430, crosses the limit. The league last seen stays at 3 until
        // Sync marks the new one as seen, and that ends the news.
        Assert.Equal(3, NotifyIcon_Leaderboards.GetLastSeenLeague());

        NotifyIcon_Leaderboards.Sync();
        Assert.False(NotifyIcon_Leaderboards.GetHasNewLeague());
    }

    [Fact]
    public void A_league_won_while_the_game_is_closed_is_news()
    {
        using var game = HomeScreen.Open(player => player.Holds(Commodities.Trophy, 429));
        Assert.False(NotifyIcon_Leaderboards.GetHasNewLeague());

        // Edits the player at the server and restarts at once, so the news must come from
        // comparing the loaded league with the one remembered.
        game.Server.Edit(game.Profile.GetUID(), player => player.Holds(Commodities.Trophy, 430));
        game.Restart();
        Assert.True(NotifyIcon_Leaderboards.GetHasNewLeague());
    }
}
