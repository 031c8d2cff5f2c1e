using Dravon.Desktop;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>The game as it is shipped, with a player who does the same round of things again and again.</summary>
sealed class SoakGame : IDisposable
{
    /// <summary>As few as a slow machine shows.</summary>
    const int StepsPerPicture = 4;

    static readonly string[] Missions = ["isle01", "isle04", "isle08", "isle12"];

    static readonly string[] Sights = ["Building:HQ", "Placement:Palm", "Pier:1"];

    static readonly LevelController.LevelExitReason[] Endings =
    [
        LevelController.LevelExitReason.GameQuit, LevelController.LevelExitReason.MissionComplete,
        LevelController.LevelExitReason.MissionFail_timeOut,
    ];

    readonly HomeServer server;
    readonly Driver driver;
    readonly Random chance;
    readonly string mission;
    readonly int seed;
    int errors, raids;

    public SoakGame(string folder, int seed)
    {
        (this.seed, chance, mission) = (seed, new Random(seed), Missions[(uint)seed % Missions.Length]);
        Log.Line += Count;
        Log.OtherThreadLine += Count;

        var command = new CommandLine { Home = Workbench.Root };
        Loop = GameLoop.Headless(command.LoopOptions(folder) with { Display = Display.Offscreen });
        Loop.StepsPerPicture = StepsPerPicture;
        server = new HomeServer(
            command.ServerSettings(folder) with { Clock = new SteppedTime(), PatchFolder = Repository.Patches });
        driver = new Driver(Loop, Repository.Pictures);
        EventManager.AddListener("OnBeginBootFlow", (_, _) => TutorialEventManager.Instance.DebugNewTutorial = false);
        WaitForHome();
        PreparePlayer();
        EnterMission();
    }

    public LoopSession Loop { get; }

    /// <summary>The warnings and errors of client and server.</summary>
    public int Errors => errors;

    /// <summary>Begins and ends at the start of the mission, where the picture is always the same.</summary>
    public void PlayRound()
    {
        Raid();
        WaitForHome();
        OpenDialogs();
        LookAround();
        EnterMission();
    }

    public void Dispose()
    {
        Loop.Dispose();
        server.Dispose();
    }

    void WaitForHome()
    {
        // A raid ends on the map.
        driver.WaitFor("Button: Home", seconds: 120);
        driver.Wait(3);
        driver.Tap("Button: Home");
        driver.Wait(3);
        if (!driver.Sees("Button: Continue"))
            return;

        // The raids have added up to a level, which may lead on to the skills.
        driver.Tap("Button: Continue");
        WaitForHome();
    }

    void OpenDialogs() => driver.Run("""
        tap "PF_Currency:commodityGold"
        wait 1
        back
        wait 0.5
        back
        wait for "Button: Quit"
        wait 1
        back
        wait for "Button: Quit" to close
        """);

    void LookAround()
    {
        for (var move = 0; move < 4; move++)
        {
            driver.Drag(AnyPoint(), AnyPoint());
            driver.Wheel(chance.Next(-8, 9));
            driver.Twist(chance.Next(-60, 61));
            driver.Wait(1);
            foreach (var thing in Sights.Where(driver.Sees))
            {
                driver.Tap(thing);
                driver.Wait(1);
            }
        }

        Vector2 AnyPoint() => new(0.2f + chance.NextSingle() * 0.6f, 0.25f + chance.NextSingle() * 0.5f);
    }

    /// <summary>A player who has won the mission, so that each round plays its last stage again.</summary>
    void PreparePlayer()
    {
        server.Server!.Game.Edit(ProfileManager.Instance.GetUID(), player =>
        {
            PreparedPlayers.Explorer(player);
            var stat = player.MissionStat(mission);
            stat.BeginStage(player.Data.Missions.Find(mission)!.Stages.Count - 1);
            stat.Won = 1;
        });
        ServerErrorHandler.ForceRestart();
        driver.WaitUntil(() => !GameFlowController.ForceRestart, "the restart");
        WaitForHome();
    }

    void EnterMission()
    {
        MissionManager.Instance.StartCoroutine(MissionManager.Instance.EDITOR_TryStartStandaloneMission(mission));
        driver.WaitUntil(() => MissionManager.ActiveMissionInstance != null, "the server's answer");
        MenuController.SetMode(MenuController.MenuModes.Exit);
        driver.WaitUntil(LevelController.IsLevelPlaying, "the mission");
        driver.Wait(2);
    }

    /// <summary>Has the buildings on the route fall, and leaves at the headquarters in each way by turns.</summary>
    void Raid()
    {
        while (NextFight().Alive is { BuildingSubType: not BuildingCardDefinition.BuildingSubTypeHomeBase } building)
        {
            building.SetHealth(0, 0);
            driver.WaitUntil(() => building.Destroyed || LevelController.LevelExiting, "the building's fall");
        }

        LevelController.EndLevel(Endings[raids++ % Endings.Length]);
        driver.WaitUntil(LeaveResults, "the end of the mission");

        BuildingController? NextFight()
        {
            driver.WaitUntil(
                () => CameraManager.Instance.IsSettledInShooterMode(1) || LevelController.LevelExiting, "a fight");
            return LevelController.LevelExiting ? null : DravonGameController.Instance.GetActiveBuilding(true);
        }

        static bool LeaveResults()
        {
            if (LevelController.LevelExiting && LevelController.Instance.ExitResponseValid)
                LevelController.SetMode(LevelController.Mode.Exit);
            return !LevelController.LevelRunning;
        }
    }

    void Count(string text, string stack, LogKind kind)
    {
        if (kind != LogKind.Info && Interlocked.Increment(ref errors) <= 10)
            Console.Error.WriteLine($"SEED={seed}: {text}\n{stack}".TrimEnd());
    }
}
