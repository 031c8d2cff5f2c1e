using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.Json;

namespace Dravon.Game.Tests;

public sealed class PlatformTests : IDisposable
{
    readonly LoopSession loop = GameLoop.Headless(new() { Content = [Repository.Content] });

    public void Dispose() => loop.Dispose();

    [Fact]
    public void Texts_are_remapped_and_survive_a_load_that_fails()
    {
        TextManager.Load(new Dictionary<string, string> { ["A"] = "one {0}", ["B"] = "two {0} <WHO>" });
        TextManager.SetMsgKeyRemaps(["A", "B", "C", "D", "lonely"]);
        TextManager.RegisterTokenDelegate("<WHO>", (_, key) => key);

        Assert.Throws<JsonException>(() => TextManager.Load("[1]"));
        Assert.Throws<JsonException>(() => TextManager.Load((Dictionary<string, string>?)null));

        Assert.Equal(("two 5 <WHO>", "two {0} 7"), (TextManager.Msg("A", 5), TextManager.Msg("A", ("<WHO>", 7))));
        Assert.Equal(("two {0} A", "D"), (TextManager.TokenisedMsg("A"), TextManager.Msg("C")));
    }

    [Theory]
    [InlineData("ru", "Сели на мель")]
    [InlineData("ja", "座礁しました")]
    [InlineData("fr", "Run aground")]
    public void An_error_before_the_texts_have_come_is_told_in_the_machines_language(string language, string title)
    {
        LanguageManager.SystemLanguage = language;

        TextManager.ValidateGameText("QuorlMinimalTextJSON");

        Assert.Equal(title, TextManager.Msg("LOADERR_TITLE"));
    }

    [Theory]
    [InlineData("zh-hant", "TW", "Chinese")]
    [InlineData("zh", "HK", "Cantonese")]
    [InlineData("xx", "HK", "English")]
    public void The_machines_language_finds_the_games(string language, string country, string expected)
    {
        LanguageManager.SetDefaultLanguage("English");
        LanguageManager.LoadSystemLanguageMap("""
            {"data": [null, {"systemLanguage": "zh", "languageType": "Chinese",
                             "countryCodeOverrides": ["TW:a:b", null, "HK:Cantonese"]}]}
            """);

        Assert.Equal(expected, LanguageManager.LanguageFromSystemLanguage(language, country));
    }

    [Theory]
    [InlineData("English", "1,234,567", "1,234.5", "2.68")]
    [InlineData("German", "1.234.567", "1.234,5", "2,68")]
    public void Numbers_are_written_as_the_stored_language_writes_them(
        string language, string whole, string part, string rounded)
    {
        LanguageManager.LoadLanguages($$"""{"data": {{Packaged.Load<TextFile>("server/LanguageInfo.JSON")!.Text}}}""");
        LanguageManager.SetLanguageAndStore(language);
        LanguageManager.SelectLanguage();

        Assert.Equal(whole, LanguageManager.FormatNumberForGameCulture(1234567));
        Assert.Equal(part, LanguageManager.FormatFPNumberForGameCulture(1234.5f));
        Assert.Equal(rounded, LanguageManager.FormatFPNumber2DPForGameCulture(2.675f));
    }

    [Theory]
    [InlineData(2, 1500, 3000, 2012)]
    [InlineData(8, 0, 1800, 2012)]
    [InlineData(8, 3000, 16000, 2014)]
    [InlineData(0, 0, 0, -1)]
    public void A_machine_is_rated_by_the_median_of_what_is_known(
        int processors, int megahertz, int memoryMb, int year) =>
        Assert.Equal(year, DeviceYearClass.CategorizeByYear(processors, megahertz, memoryMb));

    [Fact]
    public void Bias_bands_follow_each_other_and_stay_within_the_levels() =>
        Assert.Equal(
            [0.5f, 0.5f, 0.5f, 0.8f, 0.8f, 0.8f, 0.8f, 2, 2, 2],
            DeviceSettings.ReadBiasBands(["2|0.5", "6|0.8", "40|2"]));

    [Fact]
    public void A_finger_is_reported_one_step_late_with_the_speed_of_the_hand()
    {
        InputManager.Create();
        InputManager.UseTouches = true;
        List<string> seen = [];
        for (var step = 0; step < 7; step++)
        {
            if (step <= 4)
                Input.SimulateFinger(0, new Vector2(100 + 10 * Math.Min(step, 3), 50), down: step < 4);
            loop.Step();
            var phase = InputManager.TouchBegan(0) ? "began"
                : InputManager.TouchEnded(0) ? "ended"
                : InputManager.TouchActive(0) ? "down" : null;
            var (place, speed) = (InputManager.TouchPosition(0), InputManager.TouchVelocity(0));
            seen.Add(phase == null ? "-" : $"{phase} {place.X} {speed.X:0}");
        }

        Assert.Equal(["-", "began 100 0", "down 110 600", "down 120 600", "down 130 600", "ended 130 600", "-"], seen);
    }

    [Fact]
    public void An_alert_answers_before_anything_is_loaded_and_may_open_the_next()
    {
        List<string> answers = [];
        NativeDialog.MessageBox2(
            "test", "Title", "Text", NativeDialog.IconType.Alert, "Retry", "Leave", AskAgain, answers.Add);

        new Driver(loop).Run("""
            tap "Retry"
            back  # the cautious answer
            """);

        Assert.Equal(["Retry", "No"], answers);

        void AskAgain(string caption)
        {
            answers.Add(caption);
            NativeDialog.MessageBox2(
                "test", "Title", "Sure?", NativeDialog.IconType.Alert, "Yes", "No", answers.Add, answers.Add);
        }
    }

    [Theory]
    [InlineData(false, "tap \"ADVERT_Skip\"", false)]
    [InlineData(false, "wait 6", true)] // the player has not yet closed the thanks
    [InlineData(true, "", false)]
    public void Only_a_video_that_was_watched_to_its_end_counts(bool fails, string script, bool watched)
    {
        bool? outcome = null;
        TextManager.Create();
        QORAdManager.OnVideoFinished = finished => outcome = finished;
        QORAdManager.Instance.Initialize(QORAdNetworks.VessaAds, "player");
        QORAdManager.Instance.Get<VideoAdClient>()!.Fails = fails;

        Assert.True(QORAdManager.Instance.ShowVideoAd(""));
        new Driver(loop).Run(script);

        Assert.Equal(watched, outcome);
    }

    [Theory]
    [InlineData(true, "wait 6", false)]
    [InlineData(false, "wait 6\ntap \"NATIVE_Close\"", true)]
    [InlineData(false, "tap \"ADVERT_Skip\"", false)]
    public void No_video_begins_over_an_error_and_one_that_comes_later_waits_for_its_end(
        bool before, string script, bool watched)
    {
        bool? outcome = null;
        string? answer = null;
        TextManager.Create();
        QORAdManager.OnVideoFinished = finished => outcome = finished;
        QORAdManager.Instance.Initialize(QORAdNetworks.VessaAds, "player");
        if (!before)
            QORAdManager.Instance.ShowVideoAd("");

        Window.Ask("Error", "Try again?", ["Yes"], caption => answer = caption);
        if (before)
            QORAdManager.Instance.ShowVideoAd("");
        new Driver(loop).Run($"{script}\ntap \"Yes\"\nwait 0.1");

        Assert.Equal(("Yes", watched), (answer, outcome));
    }

    [Fact]
    public void The_remote_log_sends_the_lines_of_a_chosen_player_that_pass_its_filter()
    {
        using var collector = new UdpClient(new IPEndPoint(IPAddress.Loopback, 0));
        collector.Client.ReceiveTimeout = 5000;
        var log = QORRemoteLog.Instance;
        log.Run(log.InitStatic(new()
        {
            RlogIp = "127.0.0.1",
            RlogPort = ((IPEndPoint)collector.Client.LocalEndPoint!).Port,
            RlogIds = ["chosen"],
            RlogExclude = ["private"],
            RlogFlags = (int)QORRemoteLog.RemoteFlags.LogConsole,
        }));

        log.Run(log.InitDynamic(new("other", 0)));
        Log.Warn("of somebody else");
        log.Run(log.InitDynamic(new("chosen", 0.9f)));
        Log.Warn("a private matter");
        Log.Warn("low tide");

        IPEndPoint? sender = null;
        Assert.Matches(
            @"^<132>1 \S+Z chosen Android\.\S+ - - - \e\[33;1m\|Warning\|VessaConsole\|   1 low tide$",
            Encoding.UTF8.GetString(collector.Receive(ref sender)));
    }

    [Fact]
    public void Push_that_was_off_at_its_first_start_stays_off()
    {
        QOROneSignal.Init(autoRegister: true, enabled: false, null);
        QOROneSignal.Init(autoRegister: true, enabled: true, null);
        string? id = null;

        QOROneSignal.IdsAvailable((player, _) => id = player);

        Assert.Equal((false, ""), (QOROneSignal.IsEnabled, id));
    }

    [Fact]
    public void The_average_frame_rate_leaves_out_rare_rates()
    {
        foreach (var (rate, frames) in new[] { (30.5f, 100), (60.5f, 50), (20.5f, 2) })
        {
            loop.Step(1, 1 / rate);
            for (var i = 0; i < frames; i++)
                QORAnalyticsManager.UpdateAverageFPS();
        }

        Assert.Equal((40, 40), (QORAnalyticsManager.AverageFPS, QORAnalyticsManager.AverageFPS));
    }
}
