using Dravon.Desktop;
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>The whole game as the program starts it, without a window, touched as a player would touch it.</summary>
/// <example>
/// <code>
/// using var game = PlayedGame.Start(player => player.Holds("commodityGem", 25));
/// game.Run("""tap "Button: Map" """);
/// </code>
/// </example>
sealed class PlayedGame : TestGame
{
    const int MostSecondsToAgree = 15;

    readonly LogWatch log = new();
    readonly LoopOptions options;
    readonly bool tutorial;

    /// <summary>Opens the game without taking a step. Most tests want <see cref="Start"/>.</summary>
    /// <param name="prepare">Changes the new player's stored profile before the game sees it.</param>
    /// <param name="pictures">Gives it a device, so that screenshots land in artifacts/pictures.</param>
    /// <param name="tutorial">False counts every step of the tutorial as done.</param>
    /// <param name="options">Other content or another picture size.</param>
    public PlayedGame(
        Action<PlayerProfile>? prepare = null, bool pictures = false, bool tutorial = false,
        LoopOptions? options = null)
    {
        this.tutorial = tutorial;
        this.options = (options ?? new() { Content = [Repository.Content, Repository.Samples] })
            with
        { FirstScene = GameProgram.FirstScene, Display = pictures ? Display.Offscreen : Display.None };

        var time = new TestClock().Now;
        Guarded(() => Launch(prepare == null ? time : CreatePlayer(time, prepare)));
    }

    /// <summary>Raised with the problems of each game that is over.</summary>
    public static event Action<IReadOnlyList<string>>? Ended;

    /// <summary>The menus have the screen, and nothing but a guide covers them.</summary>
    public static bool FrontEndIsOpen =>
        MenuController.CachedInstance != null && MenuController.MenuRunning
        && (!MenuController.Instance.ResourceBusy() || TutorialDialog.IsActiveCheap() || Unasked.IsShowing(Unasked.Turn.LevelUp))
        && TransitionManager.ScreenIsClear && !GameFlowController.ForceRestart;

    public static bool MissionIsOpen => LevelController.IsLevelPlaying() && TransitionManager.ScreenIsClear;

    public Driver Driver { get; private set; } = null!;

    /// <summary>The warnings and errors of client and server since the start.</summary>
    public IReadOnlyList<string> Problems => log.Problems;

    /// <summary>The profile as the client has it.</summary>
    public RuleContext Player => Profile.Rules;

    /// <summary>Boots the game up to its first screen. The arguments are those of the constructor.</summary>
    public static PlayedGame Start(
        Action<PlayerProfile>? prepare = null, bool pictures = false, bool tutorial = false,
        LoopOptions? options = null)
    {
        var game = new PlayedGame(prepare, pictures, tutorial, options);
        game.Guarded(game.WaitForPlay);
        return game;
    }

    /// <summary>The shipped content in pictures of that size.</summary>
    public static LoopOptions Sized(int width, int height) =>
        new() { Content = [Repository.Content], PictureSize = (width, height) };

    /// <summary>The player's first building whose id begins so.</summary>
    public MetaCard Building(string kind) =>
        Player.Cards(CardTypes.Building).First(card => card.FID.HasPrefix(kind));

    /// <summary>Plays a script of the driver.</summary>
    public void Run(string script) => Driver.Run(script);

    /// <summary>Steps until it is so. A failure tells what the log and the open dialog say.</summary>
    public void WaitUntil(Func<bool> done, string what, float seconds = 60)
    {
        if (!Loop.StepUntil(done, (int)(seconds * Clock.Rate)))
            Assert.Fail(
                $"Waited in vain for {what}. {Window.QuestionText}\n{string.Join('\n', Problems.Distinct().Take(10))}");
    }

    public void WaitForFrontEnd() => WaitUntil(() => FrontEndIsOpen, "the front end");

    public void WaitForMission() => WaitUntil(() => MissionIsOpen, "the mission");

    /// <summary>Has the server start a mission that is open to the player, and leaves the front end for it.</summary>
    /// <param name="wait">False returns as soon as the level begins to load.</param>
    public MissionInstance StartMission(string missionUID = "tut1", bool wait = true)
    {
        var missions = MissionManager.Instance;
        Ask(done => missions.RequestStartMission(missionUID, done));
        Ask(done => missions.RequestProceedMission(missionUID, done));
        var mission = MissionManager.ActiveMissionInstance!;

        MenuController.SetMode(MenuController.MenuModes.Exit);
        WaitUntil(() => GameFlowController.Instance.GameFlowStage == "MainGame", "the mission's stage");
        if (wait)
            WaitForMission();
        return mission;

        void Ask(Action<ServerDataManager.ServerResponseDel> request)
        {
            var answer = new ServerWait();
            request(answer.Done);
            WaitUntil(() => !answer.Holds, "the server's answer");
            Assert.False(answer.Failed || answer.Refused, $"{missionUID} was not started. {Problems.LastOrDefault()}");
        }
    }

    /// <summary>Lets landing and travel pass, until the camera rests on a building that is to be beaten.</summary>
    public BuildingController WaitForFight()
    {
        var combat = DravonGameController.Instance;
        WaitUntil(
            () => combat.GetMode() == DravonGameController.GameMode.SectionPlay
                && combat.GetActiveBuilding(nullIfDestroyed: true).Alive?.IsBuildingDead() == false
                && CameraManager.Instance.IsSettledInShooterMode(1),
            "the next fight");
        return combat.GetActiveBuilding(nullIfDestroyed: true)!;
    }

    /// <summary>Takes all health of the next building, as one great hit would.</summary>
    public BuildingController WinFight()
    {
        var building = WaitForFight();
        building.DoApplyDamage(new HitInfo { Damage = building.GetCurrentHealth() }, false, spawnHitFX: false);
        return building;
    }

    /// <summary>Passes over the screen of results, as soon as the server has settled the mission.</summary>
    /// <param name="untilReveal">Stops where the prizes are revealed, instead of passing over them too.</param>
    public void LeaveResults(bool untilReveal = false) => WaitUntil(() =>
    {
        if (LevelController.LevelExiting && LevelController.Instance.ExitResponseValid)
            LevelController.SetMode(LevelController.Mode.Exit);
        if (untilReveal)
            return ModalCardRewardDialog.IsActive();

        ModalCardRewardDialog.ForceDismissDialog();
        return FrontEndIsOpen;
    }, "the front end");

    /// <summary>Compares what the player owns here with what the server holds and the counters on the screen show.</summary>
    /// <remarks>Commands under way, and counters that still run, get some seconds to end.</remarks>
    /// <returns>What differs; null if all agree.</returns>
    public string? FindDisagreement()
    {
        string? difference = null;
        for (var second = 0; second < MostSecondsToAgree; second++)
        {
            // The client ends a timer by itself, the server not before it is spoken to.
            Profile.RequestServerTime();
            Driver.Wait(1);
            difference = Transport.RequestsInQueue > 0 ? $"{Transport.RequestsInQueue} commands wait" : Compare();
            if (difference == null)
                return null;
        }

        return difference;
    }

    /// <summary>Ends client and server, and starts both again with the same files.</summary>
    /// <param name="meanwhile">Runs while neither is there.</param>
    public void Restart(TimeSpan away = default, bool wait = true, Action? meanwhile = null)
    {
        var stepsPerPicture = Loop.StepsPerPicture;
        var time = Close() + away;
        meanwhile?.Invoke();
        Launch(time);
        Loop.StepsPerPicture = stepsPerPicture;
        if (wait)
            WaitForPlay();
    }

    public override void Dispose()
    {
        base.Dispose();
        log.Dispose();
        Ended?.Invoke(Problems);
    }

    string? Compare()
    {
        var (stored, counted) = (new List<string>(), new List<string>());
        Server.Edit(Profile.GetUID(), player =>
        {
            stored = Belongings(player.Context);
            counted = [.. Counters().Select(counter => Shown(
                counter, MenuMode_Helpers.FormatNumber(player.Context.Commodity(counter.CommodityType))))];
        });
        var seen = Belongings(Player);
        var shown = Counters().Select(counter => Shown(counter, counter.Host.Need<UITextBlock>("TextBlock:Amount").Text));
        string[] here = [.. seen.Except(stored), .. shown.Except(counted)];
        string[] there = [.. stored.Except(seen), .. counted.Except(shown)];
        return here.Length + there.Length == 0
            ? null
            : $"The player sees {string.Join(", ", here)}, the server holds {string.Join(", ", there)}";

        static List<string> Belongings(RuleContext player) =>
        [
            .. from card in player.Owned
               where !card.IsFakeCard()
               select $"{card.IID} {WireJson.Write(card)}",
            WireJson.Write(player.Profile),
        ];

        static IEnumerable<UICommodity> Counters() => SceneObject.All<UICommodity>(inactive: false).Where(
            counter => !counter.HideIfNoBuildings && counter.CommodityType != "commodityPVPShield");

        static string Shown(UICommodity counter, string text) => $"\"{text}\" on the counter {counter.CommodityType}";
    }

    /// <summary>The tutorial's first mission comes before the front end.</summary>
    /// <remarks>Passes over the news of raids that a long absence brings.</remarks>
    void WaitForPlay() => WaitUntil(() =>
    {
        if (MenuController.IsOnAScreen)
            ModalPVPBattleLogRoundupDialog.ForceDismissDialog();
        return FrontEndIsOpen || MissionIsOpen;
    }, "the end of the boot");

    void Launch(DateTime time)
    {
        Open(time, options);
        Driver = new Driver(Loop, Repository.Pictures);
        if (!tutorial)
            EventManager.AddListener(
                "OnBeginBootFlow", (_, _) => TutorialEventManager.Instance.DebugNewTutorial = false);
    }

    /// <summary>A profile comes to be at its first login, which needs no scene.</summary>
    DateTime CreatePlayer(DateTime time, Action<PlayerProfile> prepare)
    {
        Open(time);
        Assert.True(Boot(), Transport.GetErrorString());
        Server.Edit(Profile.GetUID(), prepare);
        return Close();
    }

    /// <summary>A start that fails must not leave its loop running for the tests that follow.</summary>
    void Guarded(Action start)
    {
        try
        {
            start();
        }
        catch
        {
            Dispose();
            throw;
        }
    }
}
