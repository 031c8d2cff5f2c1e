using System.Collections.Concurrent;
using System.Text.RegularExpressions;
using static Dravon.AnalyticsDataManager;

namespace Dravon.Game.Tests;

public sealed class AnalyticsTests : IDisposable
{
    readonly ConcurrentQueue<(EventMask Kind, string Values)> logged = [];
    readonly ConnectedGame game = new();

    public AnalyticsTests() => Log.OtherThreadLine += Note;

    static AnalyticsDataManager Analytics => AnalyticsDataManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public void Dispose()
    {
        Log.OtherThreadLine -= Note;
        game.Dispose();
    }

    [Theory]
    [InlineData(-1, 0, "")] // as shipped
    [InlineData(0, 0, "0 20 20 20 32 15")]
    [InlineData(1 << 20, 0, "0 32 15")]
    [InlineData(0, 101, "32")] // everybody is sampled
    public void The_masks_choose_what_reaches_the_servers_log(long inhibited, float throttle, string kinds)
    {
        Tunables.EventInhibitMask = inhibited;
        (Tunables.EventThrottle, Tunables.EventThrottleMask) = (throttle, 1L << 32);
        StartSession();

        foreach (var point in (string[])["uiDialog_Shop", "uiDialog_Shop", "InGame_Point", "InGame_Point"])
            Analytics.SetGamePoint(point, null, 0, 0, null);
        Analytics.SA_VisitShop();
        Analytics.MarmiteTest(lovedIt: true, null);

        Assert.Equal(kinds, string.Join(' ', Logged().Select(each => (int)each.Kind)));
    }

    [Fact]
    public void A_pause_begins_a_new_session_unless_a_store_has_caused_it()
    {
        (Tunables.EventInhibitMask, Tunables.FeedbackLen) = (0, 4);
        StartSession();
        foreach (var inStore in (bool[])[false, true])
        {
            Analytics.IgnoreSessionEnd(inStore);
            new Driver(game.Loop).Run("minimise\nrestore\nwait 0.1");
        }

        Analytics.SetMissionValue("msnend", "Won");
        Analytics.SetMissionValue("squad", (string[])["a", "", "b"]);
        Assert.Matches(
            """^{"msnend":"Won","squad":"a,b","sysVol":""",
            Analytics.GetMissionValues(EventMask.PlayerCompletesMission));
        Analytics.MarmiteTest(lovedIt: false, "Too many gulls");

        var events = Logged();
        Assert.Equal(3, events.Length);
        Assert.All(events[..2], start => Assert.Matches("\"gmlg\":\"English\",\"bscst\":[1-9]", start.Values));
        Assert.Equal("""{"loviind":false,"lmsind":"Won","fb":"Too "}""", events[2].Values);
    }

    [Fact]
    public void A_mission_is_logged_with_its_own_command()
    {
        Tunables.EventInhibitMask = 1;
        StartSession();

        game.Succeed(done => MissionManager.Instance.RequestStartMission("tut1", done));

        Assert.Equal(EventMask.PlayerStartsMission, Assert.Single(Logged()).Kind);
    }

    [Fact]
    public void The_service_hears_of_goods_and_permissions_when_they_change()
    {
        StartSession();
        List<string> heard = [];
        QORAmplitude.EventLogged += (name, values) => heard.Add($"{name} {values!.Keys.Last()}");
        QORAmplitude.UserPropertySet += (name, value, _) => heard.Add($"{name}={value}");

        Analytics.LogFirstLaunch();
        Assert.Equal(11, heard.Count(line => line.StartsWith("current_", StringComparison.Ordinal)));
        heard.Clear();
        game.Edit(player => player.Holds(Commodities.Gem, 77));
        Analytics.LogSignUp("boot", new Dictionary<string, object> { ["gems"] = 5 });
        Analytics.Log("clash", new Dictionary<string, object> { ["session_time"] = 1 });
        var allowed = PushNotifType.Permissions | PushNotifType.BuildingAlerts | PushNotifType.RBaseAlerts;
        foreach (var flags in (PushNotifType[])[allowed, allowed, PushNotifType.GamePermission])
            Analytics.UpdateNotifyFlags((int)flags);

        Assert.Equal(
            [
                "current_gems=77", "sign_up gems_added",
                "notif_allowed=Misc,PromotionAlerts,BattleAlerts,ResearchAlerts,RewardAlerts,EventAlerts",
                "notif_allowed=",
            ],
            heard);
    }

    void StartSession() => game.Succeed(done => Analytics.Run(Analytics.PlayerProfileChanged_Async(done)));

    (EventMask Kind, string Values)[] Logged()
    {
        game.Succeed(game.Profile.RequestProfile);
        Assert.True(game.Loop.StepUntil(() => game.Transport.RequestsInQueue == 0));
        return [.. logged];
    }

    void Note(string text, string stack, LogKind kind)
    {
        if (Regex.Match(text, @"analytics of \w+ at \S+: (\d+) (.*)") is { Success: true, Groups: var parts })
            logged.Enqueue(((EventMask)int.Parse(parts[1].Value), parts[2].Value));
    }
}
