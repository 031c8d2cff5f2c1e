using Dravon.Server;
using Stage = Dravon.QORVessaSocialHelper.InitCallbackStage;

namespace Dravon.Game.Tests;

public sealed class GameServicesTests
{
    static QORVessaSocialHelper Services => QORVessaSocialHelper.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    static string MessageTitle => ModalGenericDialog.FetchDialog()!.Host.Need<UITextBlock>("TextBlock:Title").Text;

    [Fact]
    public void Signing_in_links_the_island_and_lists_what_was_earned_before()
    {
        using var game = OptionsScreen.Open(
            player => player.FindByFID(QuestItem.Logbook)!.Collection = ["q01", "q02", "q04"], pictures: true);
        Assert.False(Services.IsUserAuthenticated);
        game.Run("tap \"Button: GameCenterGoogle\"\nwait 0.5\nscreenshot account.png\ntap \"Button: Action\"\nwait 0.5");
        game.Run("tap \"Button:GP_Achievements\"\nwait 5\nscreenshot achievements.png");

        Assert.True(game.Profile.IsProfileSecuredAgainstCurrentSocialAccount());
        Assert.StartsWith("2 of 10 earned", HomeScreen.Find<UITextBlock>("UIRoot:GameServices", "TextBlock: Summary").Text);

        game.Run("back\ntap \"Button:GP_Leaderboards\"\nwait 1\nscreenshot record.png");
        Assert.Equal(SocialLeaderboards.GetTotalXP(), Services.Platform.BestScoreOn(SocialLeaderboards.XPLeaderboard));

        game.Run("back\ntap \"Button: GameCenterGoogle\"\nwait 0.5\ntap \"Button: Action2\"\nwait 1");
        Services.Platform.Fails = true;
        game.Run("tap \"Button:GP_Achievements\"\nwait for \"Button: Action\"");
        Assert.Equal("Not signed in", MessageTitle);

        game.Restart();
        game.Driver.Wait(5);
        Assert.False(Services.IsUserAuthenticated);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("", true, false, true)]
    [InlineData("refusal", false, false, false)]
    [InlineData("no answer", false, true, false)]
    [InlineData("no achievements", true, false, true)]
    public void Sign_ins_that_overlap_are_each_answered_once(
        string trouble, bool signedIn, bool timeout, bool automatic)
    {
        using var loop = GameLoop.Headless();
        var services = new SceneObject("Services").Add<QORVessaSocialHelper>();
        (services.Platform.Fails, services.Platform.Hangs) = (trouble == "refusal", trouble == "no answer");
        List<(bool, bool, bool)> answers = [];
        void Note(bool success, bool timedOut, string id) =>
            answers.Add((success, timedOut, services.IsUserAuthenticated));

        services.TrySilentSignIn(Note, Stage.AfterInitComplete, forceSignInPage: false);
        services.SignIn(Note, Stage.AfterInitComplete, forceSignInPage: false);
        loop.Step(5);
        services.Platform.Hangs |= trouble == "no achievements";
        loop.Step(40, seconds: 0.1f);
        loop.Step(400, seconds: 0.1f);

        Assert.Equal([(signedIn, timeout, false), (signedIn, timeout, false)], answers);
        Assert.Equal((signedIn, automatic), (services.IsUserAuthenticated, services.AppShouldAutoSignIn));
    }

    [Theory]
    [InlineData("ropes", "b")]
    [InlineData("shade", "shade")]
    [InlineData("hut", "")]
    public void Ids_are_mapped_by_the_lines_that_have_an_equals_sign(string friendlyID, string platformID)
    {
        using var loop = GameLoop.Headless();
        var services = new SceneObject("Services").Add<QORVessaSocialHelper>();

        services.SetAchievementRemaps(["ropes=a", "ropes=b=c", "shade", "hut="]);

        Assert.Equal(platformID, services.GetInternalAchievementID(friendlyID));
    }

    [Fact]
    public void Another_account_gets_an_island_of_its_own_and_the_first_gets_its_island_back()
    {
        using var game = PlayedGame.Start();
        game.WaitUntil(game.Profile.IsProfileSecured, "the automatic sign-in");
        var first = game.Profile.GetUID();

        SwitchTo("other");
        Assert.NotEqual(first, game.Profile.GetUID());
        SwitchTo("local");
        Assert.Equal(first, game.Profile.GetUID());
        Assert.All(game.Problems, problem => Assert.Contains("is kept as", problem));

        void SwitchTo(string account)
        {
            Services.SignOut();
            Services.Platform.AccountID = account;
            Services.SignIn(null, Stage.AfterInitComplete, forceSignInPage: false);
            Answer(game, "Action");
            game.WaitUntil(() => !MenuController.IsOnAScreen, "the restart");
            game.Run("wait for \"Button: Squad\"");
        }
    }

    [Theory]
    [InlineData("Action Action", true)]
    [InlineData("Action Action2 Action", false)]
    [InlineData("Close Close", false)]
    public void An_unlinked_island_gives_way_to_the_accounts_only_after_two_yeses(string taps, bool replaced)
    {
        using var game = PlayedGame.Start();
        game.WaitUntil(game.Profile.IsProfileSecured, "the automatic sign-in");
        var linked = game.Profile.GetUID();
        game.TakeAnotherIsland();
        AnswerAfterRestart(taps);
        Assert.Equal(replaced, game.Profile.GetUID() == linked);

        if (!replaced)
            AnswerAfterRestart("Action Action"); // the next start asks again, and leads to the same island
        Assert.Equal(linked, game.Profile.GetUID());
        Assert.All(game.Problems, problem => Assert.Contains("is kept as", problem));

        void AnswerAfterRestart(string taps)
        {
            game.Restart();
            foreach (var button in taps.Split(' '))
                Answer(game, button);
            game.Run("wait 2\nwait for \"Button: Squad\"");
        }
    }

    [Fact]
    public void An_unlinked_player_is_reminded_after_a_purchase_and_signs_in()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        Services.AppShouldAutoSignIn = false;
        game.Restart();
        Tunables.SavePopupsEnabled = Tunables.SavePopupAfterPurchase = Tunables.SavePopupAfterLevelUp = true;

        EventManager.BroadcastEvent("OnShopPurchase");
        game.Driver.Wait(3.5f);
        Assert.False(UIRoot.IsModalActive());
        game.Run("wait 1\nback\nwait 1");
        Assert.Equal("Secure your island", MessageTitle);

        EventManager.BroadcastEvent("OnLevelUp", null, new LevelUpEventArgs(4, 5, menuModeChanging: false));
        game.Driver.Wait(5);
        Assert.False(UIRoot.IsModalActive()); // not twice a day, except for a purchase
        EventManager.BroadcastEvent("OnShopPurchase");
        Answer(game, "Action");
        game.WaitUntil(game.Profile.IsProfileSecured, "the link");

        EventManager.BroadcastEvent("OnShopPurchase");
        game.Driver.Wait(5);
        Assert.False(UIRoot.IsModalActive());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_reminder_comes_at_the_listed_levels_and_then_at_every_so_many()
    {
        using var game = new ConnectedGame();
        (Tunables.SavePopupAtLevelUps, Tunables.SavePopupLevelIncrement) = ([5, 10], 5);
        static IEnumerable<int> Levels() =>
            Enumerable.Range(2, 20).Where(level => ProfileSavedChecker.RemindsBetween(level - 1, level));

        Assert.Equal([5, 10, 15, 20], Levels());
        Assert.Equal(
            (true, false), (ProfileSavedChecker.RemindsBetween(4, 7), ProfileSavedChecker.RemindsBetween(4, 8)));
        Tunables.SavePopupLevelIncrement = 0;
        Assert.Equal([5, 10], Levels());
        Tunables.SavePopupAtLevelUps = [];
        Assert.Empty(Levels());
    }

    static void Answer(PlayedGame game, string button) =>
        game.Run($"wait for \"Button: Action\"\nwait 0.5\ntap \"Button: {button}\"");
}
