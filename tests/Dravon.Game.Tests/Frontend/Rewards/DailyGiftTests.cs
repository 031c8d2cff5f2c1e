using Dravon.Server;
using static Dravon.Game.Tests.ShopPlay;

namespace Dravon.Game.Tests;

public sealed class DailyGiftTests
{
    static PlayedGame Start(int calendarDay, bool pictures = false) => PlayedGame.Start(player =>
    {
        PreparedPlayers.LessonsDone(player);
        player.Add(DailyGiftRule.Calendar).Value = calendarDay;
        player.Record.DEPRECATED_RainDay = 3;
    }, pictures);

    static void ComeBack(PlayedGame game)
    {
        game.Greetings = true;
        game.Restart(away: TimeSpan.FromDays(2), wait: false);
        game.Driver.WaitFor("Button: Claim");
        game.Driver.Wait(1.5f);
    }

    static void Play(PlayedGame game)
    {
        game.Driver.WaitFor("Button: Play");
        game.Driver.Wait(0.5f);
        game.Driver.Tap("Button: Play");
        game.WaitUntil(() => CashSwipe.Instance.Mode == CashSwipe.SwipeMode.Initial, "the count-down");
    }

    [Fact]
    public void After_a_skipped_day_the_calendar_pays_the_bonus_game_is_played_and_both_wait_again()
    {
        using var game = Start(calendarDay: 7, pictures: true);
        ComeBack(game);
        var gold = game.Player.Commodity(Commodities.Gold);
        game.Driver.Screenshot("calendar.png");
        game.Driver.Tap("Button: Claim");
        Assert.Equal(1, game.TapThroughReveal());
        Assert.Equal(gold + 5000, game.Player.Commodity(Commodities.Gold));

        game.Driver.WaitFor("Button: Play");
        game.Driver.Wait(0.5f);
        game.Driver.Screenshot("press-offered.png");
        game.Driver.Tap("Button: Play");
        game.Driver.Wait(0.8f);
        game.Driver.Screenshot("press-counting.png");
        game.Driver.Wait(3);
        game.Driver.Drag(new Vector2(0.5f, 0.25f), new Vector2(0.5f, 0.55f), seconds: 0.15f);
        game.Driver.Back();
        game.Driver.Wait(12);
        game.Driver.Screenshot("press-paused.png");
        Assert.Equal(10, CashSwipe.Instance.GetCountDownTime());
        game.Driver.Tap("Button: Resume");
        game.Loop.TurnAway(true);
        game.Driver.Wait(12);
        game.Loop.TurnAway(false);
        Assert.Equal(10, CashSwipe.Instance.GetCountDownTime());
        game.Driver.Tap("Button: Resume");
        game.Profile.DebugRequestAddReward(["commodityGold:70"]);
        for (var swipe = 0; CashSwipe.Instance.Mode != CashSwipe.SwipeMode.TimeUp; swipe++)
        {
            game.Driver.Drag(new Vector2(0.5f, 0.25f), new Vector2(0.5f, 0.55f), seconds: 0.15f);
            game.Driver.Wait(0.15f);
            if (swipe == 3)
                game.Pass(TimeSpan.FromSeconds(10)); // the machine sleeps
            if (swipe == 18)
                game.Driver.Screenshot("press-running.png");
        }

        game.EndWithNextReply("buildingGoldVault");
        var cash = CashSwipe.Instance.GetCashCollected();
        game.WaitUntil(() => CashSwipe.Instance.Mode == CashSwipe.SwipeMode.AllOver, "the prize");
        Assert.Equal(cash, CashSwipe.Instance.Won.Find(card => card.FID == Commodities.Gold)?.Value);
        game.TapThroughReveal();
        Assert.InRange(cash, 800, 2500);
        Assert.Equal(gold + 5000 + 70 + cash, game.Player.Commodity(Commodities.Gold));

        game.Driver.Tap("Button:Calendar");
        game.Driver.Wait(1.5f);
        game.Driver.Screenshot("calendar-waiting.png");
        Assert.False(game.Driver.Sees("Button: Claim"));
        game.Driver.Back();
        game.Driver.Wait(1);
        Assert.False(game.Driver.Sees("Button: Play"));
        Assert.Equal([3], DailyLoginManager.Instance.GetCompletedRewards().Select(day => day.Day));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_back_key_claims_a_pack_and_a_declined_bonus_game_stays_on_offer()
    {
        using var game = Start(calendarDay: 3);
        ComeBack(game);
        game.Driver.Back();
        Assert.Equal(1, game.TapThroughReveal());
        game.Driver.WaitFor("Button: Play");
        game.Driver.Wait(0.5f);
        game.Driver.Tap("Button: Close");

        game.Driver.Tap("Button:Calendar");
        game.Driver.Wait(0.5f);
        game.Driver.Tap("Button: Close");
        Play(game);

        // Somebody who swipes the wrong way has printed nothing, and may do it over.
        game.Driver.Drag(new Vector2(0.5f, 0.55f), new Vector2(0.5f, 0.25f), seconds: 0.15f);
        game.WaitUntil(() => CashSwipe.Instance.Mode == CashSwipe.SwipeMode.TimeUp, "the end");
        Play(game);
        while (CashSwipe.Instance.Mode != CashSwipe.SwipeMode.TimeUp)
        {
            game.Driver.Drag(new Vector2(0.5f, 0.25f), new Vector2(0.5f, 0.65f), seconds: 0.7f);
            game.Driver.Wait(0.5f);
        }

        Assert.InRange(CashSwipe.Instance.GetCashCollected(), 600, 1500); // a slow hand gets a fair share of the 2500
        Assert.Equal(4, ModalDailyLoginDialog.GetNextDay());
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_bonus_game_whose_result_is_lost_pays_nothing_and_is_offered_again(bool serverIsGone)
    {
        using var game = Start(calendarDay: 2);
        ComeBack(game);
        game.Driver.Tap("Button: Claim");
        game.TapThroughReveal();
        Play(game);
        var gold = game.Player.Commodity(Commodities.Gold);
        game.Driver.Press(0.5f, 0.25f);
        while (CashSwipe.Instance.Mode != CashSwipe.SwipeMode.TimeUp)
            game.Run("move to 0.5 0.55 in 0.15\nmove to 0.5 0.25 in 0.15"); // only the first stroke counts
        game.Driver.Release();
        Assert.InRange(CashSwipe.Instance.GetCashCollected(), 1, 300);

        game.FailNextCommand(serverIsGone, () => { });

        Assert.Equal(gold, game.Player.Commodity(Commodities.Gold));
        game.Driver.Tap("Button:Calendar");
        game.Driver.Wait(0.5f);
        game.Driver.Tap("Button: Close");
        Play(game);
    }

    [Fact]
    public void In_a_wide_window_the_bonus_game_takes_swipes_at_its_sides_too()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, options: PlayedGame.Sized(1280, 720));
        ModalCashSwipeDialog.InvokeAsync(onComplete: null);
        game.Driver.WaitFor("Button: Play");
        game.Driver.Tap(0.1f, 0.4f);
        Play(game);
        game.Driver.Wait(4);

        game.Driver.Drag(new Vector2(0.1f, 0.25f), new Vector2(0.1f, 0.6f), seconds: 0.15f);

        Assert.False(PauseManager.Instance.GamePaused);
    }

    [Fact]
    public void A_restart_ends_the_pause_of_the_bonus_game()
    {
        using var game = Start(calendarDay: 2);
        ComeBack(game);
        game.Driver.Tap("Button: Claim");
        game.TapThroughReveal();
        Play(game);
        game.Driver.Back();
        Assert.True(PauseManager.Instance.GamePaused);
        var brains = SceneObject.All<AIBrain>(inactive: false);
        Assert.NotEmpty(brains);
        Assert.All(brains, brain => Assert.False(brain.Enabled));

        game.Greetings = false;
        ServerErrorHandler.ForceRestart();
        game.WaitUntil(() => GameFlowController.Instance.FlowStageCount("Boot") == 2, "the second boot");
        game.WaitForFrontEnd();
        Assert.False(PauseManager.Instance.GamePaused);
    }

    [Fact]
    public void The_temple_gives_its_gift_on_the_day_after_the_first()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.Restart(away: TimeSpan.FromDays(1));
        var gems = game.Gems;
        game.Driver.Wait(2);
        for (var drag = 0; drag < 6 && !game.Driver.Sees("Button:Reward"); drag++)
        {
            game.Driver.Drag(new Vector2(0.25f, 0.55f), new Vector2(0.7f, 0.55f), seconds: 0.6f);
            game.Driver.Wait(0.6f);
        }

        game.Driver.Screenshot("temple.png");
        game.Driver.Tap("Button:Reward");

        Assert.Equal(2, game.TapThroughReveal());
        Assert.Equal(gems + 10, game.Gems);
        Assert.False(game.Driver.Sees("Button:Reward"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void What_is_washed_ashore_is_collected_at_home_and_the_next_find_is_on_its_way()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        var gold = game.Player.Commodity(Commodities.Gold);
        game.Driver.Tap("Button:Ashore");
        Assert.Contains("tide", Shown("TextBlock: Message"));
        game.Driver.Back();

        game.Driver.Skip(TimeSpan.FromHours(1));
        game.Driver.Wait(0.5f);
        game.Driver.Tap("Button:Ashore");
        Assert.Equal(1, game.TapThroughReveal());
        Assert.Equal(gold + 1000, game.Player.Commodity(Commodities.Gold)); // at Town Hut 2
        Assert.Equal(1, ConstantRewardManager.Instance.GetRewardTimeRemaining(1).Hours);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(9, 0)]
    [InlineData(12, 5)]
    public void The_calendar_keeps_one_row_behind_the_next_day(int nextDay, int first) =>
        Assert.Equal(first, ModalDailyLoginDialog.FirstDayShown(nextDay));

    [Theory]
    [InlineData("7|250|3|20", 7, 250, 20)]
    [InlineData("7", 7, 100, 10)]
    [InlineData("x|5|0|20", 0, 5, 0)]
    public void A_stored_result_is_read_as_far_as_it_goes(string result, int day, int cash, int note)
    {
        var played = DailyLoginDisplay.Of(result);
        Assert.Equal((day, cash, note), (played.Day, played.CashRewarded(), played.Denomination));
    }
}
