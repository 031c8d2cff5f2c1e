/*
 * Checks which local notices are scheduled when the game is minimised, when they are due and what
 * they say, and what reaches the push service. Some tests drive a whole game through its options
 * screen or an edited profile, others need only a headless loop. Where notices are scheduled the
 * order is fixed: tasks are added, the game is paused, the client's Scheduled list is read, and
 * restoring empties that list. A list must therefore be read or copied before the restore.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class NotificationTests
{
    /// <summary>
    /// Looked up at each use, so after a restart it gives the manager that is current then.
    /// </summary>
    static QORNotificationManager Manager => QORNotificationManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    [Fact]
    public void A_building_that_finishes_while_minimised_gives_its_notice_unless_its_kind_is_off()
    {
        using var game = OptionsScreen.Open(pictures: true);
        game.Run("tap \"Button: Tab Settings\"\ntap \"Button: Notifications\"\nscreenshot notifications-ask.png\nback");
        // The question was left with back, unanswered, so nothing is stored and the upgrade must
        // end without a notice.
        Assert.Equal((0, false), (game.Profile.GetProfile().PushNotifs, Manager.CanShowAskPermissionNativeDialog(1)));
        Assert.Null(NoticeOfAnUpgrade());

        game.Run("tap \"Button: Notifications\"\ntap \"Yes, please\"\nwait for \"Button: Toggle\"\nwait 0.5");
        game.Driver.Tap("Kind: BuildingAlerts/Button: Toggle");
        game.Run("wait 0.3\nscreenshot notifications.png\nback\nwait 1"); // not applied
        // Two flags, 2^30 + 2^29. The toggle tapped above leaves no trace here, because the screen
        // was left without Update.
        Assert.Equal(1610612736, game.Profile.GetProfile().PushNotifs);
        // The expected text is built before the upgrade starts, as arguments are evaluated from
        // left to right, so the level needs the + 1.
        Assert.Equal($"Town Hut has reached level {game.Player.GetHQLevel() + 1}.", NoticeOfAnUpgrade());

        game.Run("tap \"Button: Notifications\"\nwait for \"Button: Toggle\"\nwait 0.5");
        // The earlier tap was dropped, so a single tap turns the kind off here. The restart then
        // shows that the choice outlives the session.
        game.Driver.Tap("Kind: BuildingAlerts/Button: Toggle");
        game.Run("tap \"Button: Update\"\nwait 1");
        game.Restart();
        Assert.Null(NoticeOfAnUpgrade());
        Assert.Empty(game.Problems);

        // Looks 58 and 61 seconds into a 60 second upgrade: no notice may be there at the first
        // look, and whatever has come by the second is returned. The first look also requires that
        // the notice of an earlier call is gone, so a call that follows a delivered notice needs a
        // restart before it.
        string? NoticeOfAnUpgrade()
        {
            game.Edit(player => player.StartUpgrade(Owned(player, "buildingHQ_"), TimeSpan.FromSeconds(60)));
            game.Run("minimise\nskip 58s");
            Assert.Null(Window.LastNotice);
            game.Run("skip 3s\nrestore\nwait 1");
            Assert.Empty(Manager.Client.Scheduled);
            return Window.LastNotice?.Text;
        }
    }

    [Fact]
    public void Each_task_finds_its_moment_and_its_words()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Record.PushNotifs = (int)PushNotifType.Permissions;
            player.Owns(AttributeCardDefinition.Carrier);
        });
        game.Edit(player =>
        {
            player.Troops.ShieldUntil = new ServerTime(player.Now.AddSeconds(2000));
            player.StartUpgrade(player.Add("miscBarge_3_0"), TimeSpan.FromSeconds(300));
            player.StartUpgrade(
                player.FindByFID("miscPackFree") ?? player.Add("miscPackFree"), TimeSpan.FromSeconds(400));
            player.StartUpgrade(Owned(player, "squad"), TimeSpan.FromSeconds(500));
            player.StartUpgrade(Owned(player, "attributeVehBuggy_", "0"), TimeSpan.FromSeconds(600));
            player.StartUpgrade(Owned(player, "attributeTroopRunner_", "0"), TimeSpan.FromSeconds(9));
        });
        const int Hour = 3600, Day = 24 * Hour;

        // The windows of the timers set above end at the timer's full length and open two seconds
        // earlier, as the clock moves on during the edit and each pass. The shield is the
        // exception: it lasts 2000 seconds and is announced about 1110 seconds before its end.
        Expect(new PvPShieldOutNotificationTask(), 888, 890, "shield");
        Expect(new RewardBargeReadyNotificationTask(), 298, 300, "rare or better");
        Expect(new FreeGachaNotificationTask(), 398, 400, "free card pack");
        Expect(
            new FinishedSquadPromoteNotificationTask(), 498, 500,
            @"^#\d+ [\w ]+ has been promoted to [A-Z][a-z]+\.$");
        Expect(new FinishedResearchNotificationTask(default), 598, 600, @"Dune Buggy, level \d");
        Assert.Empty(
            Pass(new FinishedResearchNotificationTask(FinishedResearchNotificationTask.ResearchType.HQTroops)));
        Expect(new PushLoginRewardNotificationTask(), Day, 2 * Day + 300, " ");
        Expect(new RetentionPullNotificationTask(), 120, 7 * Day, "temple");
        Expect(new NotPlayedRecentlyNotificationTask(), Day, 3 * Day, "quiet here");
        Expect(new QuestEventNotificationTask(), 1, 30 * Day, "event");

        game.Edit(player => player.FindByFID("miscBarge_3_0")!.T = null);
        // After the edit above the same task must speak of waiting, at exactly 14,400 seconds
        // instead of about 300.
        Expect(new RewardBargeReadyNotificationTask(), 4 * Hour, 4 * Hour, "waiting");
        Tunables.PushLoginRewardRepeatHours = 0;
        Assert.Empty(Pass(new PushLoginRewardNotificationTask()));
        Assert.Empty(game.Problems);

        // Judges the first request only, and First throws if the task gave none. Both bounds are
        // included, and the words are a regular expression, so " " asks for no more than a space
        // somewhere.
        void Expect(QORNotificationTask task, int from, int until, string words)
        {
            var first = Pass(task).First();
            Assert.InRange(first.DelaySeconds, from, until);
            Assert.Matches(words, first.Subtitle);
        }

        // Gives the task a manager of its own, so that no other task's requests are in the list.
        // The list is copied before the restore, which clears it.
        LocalNotificationClient.Request[] Pass(QORNotificationTask task)
        {
            var manager = new SceneObject("Manager").Add<QORNotificationManager>();
            manager.AddTask(task);
            game.Run("wait 0.02\nminimise");
            LocalNotificationClient.Request[] scheduled = [.. manager.Client.Scheduled];
            game.Driver.Restore();
            return scheduled;
        }
    }

    [Fact]
    public void The_two_soonest_reach_the_player_whatever_another_task_does_and_the_last_comes_back()
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless();
        var manager = new SceneObject("Manager").Add<QORNotificationManager>();
        List<string> opened = [];
        manager.AddNotificationListener(notification => opened.Add(notification.Id));
        // The null list makes Schedule throw in its foreach, and the task added after it must be
        // scheduled all the same.
        manager.AddTask(new Reminders(null!));
        // Request codes follow the order of the calls: first gets 1, soon 2 and second 3. As
        // LastUsedNID ends at 3, no number goes to past, due at once, or to far, one second beyond
        // 730 days.
        manager.AddTask(
            new Reminders([("first", 100), ("soon", 50), ("second", 100), ("past", 0), ("far", 63_072_001)]));
        loop.Step();

        loop.Pause(true);
        // Sorted by time and cut to two: soon at 50 seconds, then first, which shares its 100
        // seconds with second but was asked for earlier. The later of the two is the group
        // summary.
        Assert.Equal(
            [(2, "soon", false), (1, "first", true)],
            manager.Client.Scheduled.Select(each => (each.RequestCode, each.Subtitle, each.IsGroupSummary)));
        Assert.Equal((3, 2), (Prefs.GetInt("LastUsedNID"), log.Problems.Count));

        // After 60 seconds soon is due and first is not, so the listener hears of one notice, and
        // the restore discards the other.
        new Driver(loop).Run("skip 60s\nrestore");
        Assert.Equal(["soon"], opened);
        Assert.Equal((-1, false), (Prefs.GetInt("LastUsedNID"), manager.Client.Scheduled.Any()));
    }

    /// <summary>
    /// From 23:30, 3660 seconds lead to 00:31, which is kept, but 7200 lead to 01:30, which moves
    /// to noon, 45,000 seconds away, unless the deadline of 40,000 comes before that. From 10:00,
    /// 17,999 seconds lead to 14:59:59, still inside the window, while 18,000 lead to 15:00 and so
    /// to noon of the next day, 26 hours away.
    /// </summary>
    [Theory]
    [InlineData(23.5, 3660, 1e6, 3660)]
    [InlineData(23.5, 7200, 1e6, 45_000)]
    [InlineData(23.5, 7200, 40_000, 7200)]
    [InlineData(10, 17_999, 1e6, 17_999)]
    [InlineData(10, 18_000, 1e6, 93_600)]
    public void A_reminder_is_put_off_until_lunch_if_there_is_time(double hour, int seconds, double deadline, int ideal)
    {
        // The window is in local hours, so the start is built as local time and only then
        // converted for the loop.
        var now = new DateTime(2030, 1, 15, 0, 0, 0, DateTimeKind.Local).AddHours(hour);
        using var loop = GameLoop.Headless(new() { StartTime = now.ToUniversalTime() });

        Assert.Equal(ideal, QORNotificationTask.GetIdealSecondsFromNow(seconds, 12, 14, deadline));
    }

    [Fact]
    public void Push_once_switched_on_gets_the_tags_and_the_language()
    {
        using var service = new WebEndpoint(_ => "");
        using var game = PlayedGame.Start();
        Tunables.EnableOneSignal = Tunables.SyncOneSignalLang = true;
        QORPluginSettings.Instance.PushServiceUrl = service.Url;

        game.Succeed(done => Manager.Run(Manager.RegisterNotificationFlow_Async(done)));
        Manager.TrySyncNotificationSettings();
        game.Driver.Wait(1);

        Assert.Equal(
            [new("InviteID", game.Profile.InviteID!), new("VIPMember", "1")], QOROneSignal.Client.Tags.ToList());
        // One request in all: the tags are read from the client above, and only the language goes
        // to the endpoint.
        var request = Assert.Single(service.Requests);
        Assert.StartsWith("PUT /api/v1/players/", request.Line);
        Assert.Equal(
            ("application/json", """{"app_id":"local", "language":"en"}"""), (request.MediaType, request.Body));
        Assert.Empty(game.Problems);
    }

    /// <param name="step">Of the card that the player is given if there is none.</param>
    static MetaCard Owned(PlayerProfile player, string kind, string step = "") =>
        player.Cards.FirstOrDefault(card => card.FID.StartsWith(kind, StringComparison.Ordinal))
        ?? player.Add(kind + step);

    sealed class Reminders((string Id, double Seconds)[] due) : QORNotificationTask(PushNotifType.None)
    {
        public override bool CanBeScheduled() => true;

        public override void Schedule(QORNotificationManager manager)
        {
            foreach (var (id, seconds) in due)
                manager.ScheduleLocalNotification(id, seconds, "Title", id, null, textAlreadyLocalised: true);
        }
    }
}
