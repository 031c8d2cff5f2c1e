using Dravon.ContentTool;
using Dravon.Desktop;
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>A headless loop, a real server and a data folder: what both kinds of game in tests stand on.</summary>
/// <remarks>Both sides go by the loop's clock, so stepping moves the server's time too.</remarks>
abstract class TestGame : IDisposable
{
    static readonly Lazy<GameData> SharedData = new(() => new GameData(Repository.Content));

    static readonly Lazy<string> SharedPatches = new(() =>
    {
        ContentBuild.Run(Repository.Content, Repository.Patches);
        return Repository.Patches;
    });

    HomeServer? server;

    /// <summary>What the server has read from its data files.</summary>
    public static GameData ServerData => SharedData.Value;

    /// <summary>The player's data folder. It outlasts a restart.</summary>
    public TempFolder Folder { get; } = new();

    /// <summary>The patch set that the server delivers from its next start on.</summary>
    public string? PatchFolder { get; set; }

    /// <summary>
    /// Whether, from the next start on, the calendar and the season ticket open by themselves once days have passed.
    /// </summary>
    public bool Greetings { get; set; }

    public LoopSession Loop { get; private set; } = null!;

    public ProfileManager Profile => ProfileManager.Instance;

    public ServerDataManager Transport => ServerDataManager.Instance;

    public GameServer Server => server!.Server!.Game;

    /// <summary>What a boot pass asks of the server, without the shell: data files, login, profile.</summary>
    /// <returns>Whether it ended logged in.</returns>
    public bool Boot()
    {
        BeginBoot();
        return FinishBoot();
    }

    public void BeginBoot()
    {
        Profile.SetBootFileGroups(["Boot1", "Boot2"]);
        Profile.ForceRestart();
        Profile.ResetBootFileGroups();
        ServerErrorHandler.RegisterServerRetryHandler();
        new SceneObject("Shell").Add<Shell>().Run(Profile.WaitForInit());
    }

    public bool FinishBoot()
    {
        bool Is(ProfileManager.LogInStatus status) => Profile.CurrentLogInStatus == status;
        Assert.True(
            Loop.StepUntil(() => Is(ProfileManager.LogInStatus.Ended) || Is(ProfileManager.LogInStatus.Failed)));
        return Is(ProfileManager.LogInStatus.Ended);
    }

    /// <summary>Steps until the callback of a command has been called.</summary>
    /// <returns>The error that the callback saw, a graceful refusal too.</returns>
    public ServerDataManager.ServerErrorType Send(Action<ServerDataManager.ServerResponseDel> request)
    {
        ServerDataManager.ServerErrorType? seen = null;
        request(_ => seen = Transport.GetErrorType());
        Assert.True(Loop.StepUntil(() => seen != null), "The command was not answered.");
        return seen!.Value;
    }

    public void Succeed(Action<ServerDataManager.ServerResponseDel> request) =>
        Assert.Equal(ServerDataManager.ServerErrorType.None, Send(request));

    /// <summary>
    /// Changes the stored profile, then has the client fetch it. Cards that it removes stay until a restart.
    /// </summary>
    public void Edit(Action<PlayerProfile> edit)
    {
        Server.Edit(Profile.GetUID(), edit);
        Succeed(Profile.RequestProfile);
    }

    /// <summary>Gives the device another island, one that no account knows. It is played after the next boot.</summary>
    public void TakeAnotherIsland() => Succeed(done => Profile.RequestCreateProfile2("", "G", done));

    /// <summary>Lets any length of time go by in one step.</summary>
    public void Pass(TimeSpan time) => Loop.Step(seconds: (float)time.TotalSeconds);

    public void StopServer()
    {
        server?.Dispose();
        server = null;
    }

    public void StartServer()
    {
        var settings = HomeServer.SettingsFor(Folder.Path, Repository.Content)
            with
        { Clock = new SteppedTime(), DebugCommands = true, PatchFolder = PatchFolder };
        server = new HomeServer(settings, SharedData.Value);
        _ = server.Server; // on a set clock nothing waits for its start
    }

    public virtual void Dispose()
    {
        Close();
        ServerDataManager.Access = null;
        Folder.Dispose();
    }

    /// <summary>Makes a stage the active mission, without asking the server.</summary>
    protected static MissionInstance ChooseStage(string missionUID, int stage = 0)
    {
        var data = MetaMissionsGlobalManager.Find(missionUID)!;
        var island = new IslandCards(data, stage, assetLOD: 1);
        return MissionManager.ActiveMissionInstance = new MissionInstance
        {
            MissionUID = missionUID,
            MissionData = data,
            StageData = data.Stages[stage],
            IsPVEMission = true,
            MissionStat = new() { Stage = stage },
            IslandCards = island,
            MissionDecks = island.BuildDecks(),
        };
    }

    /// <summary>Begins a run, with its server.</summary>
    protected void Open(DateTime time, LoopOptions? options = null)
    {
        options ??= new() { Content = [Repository.Content, Repository.Samples] };
        PatchFolder = options.ContentParts == null ? null : SharedPatches.Value;
        Loop = GameLoop.Headless(options with { DataFolder = Folder.Path, StartTime = time });
        StartServer();
        if (!Greetings)
            EventManager.AddListener("OnBootResourcesLoaded", (_, _) => WithoutGreetings(MetaConstsManager.MetaConsts));
    }

    /// <returns>The time at which the run ended.</returns>
    protected DateTime Close()
    {
        var time = Clock.UtcNow;
        Loop?.Dispose();
        StopServer();
        return time;
    }

    static void WithoutGreetings(MetaConsts tunables)
    {
        tunables.DailyLoginRewards = [];
        tunables.LiveOffers.Remove("offerClub");
    }

    sealed class Shell : Script;
}
