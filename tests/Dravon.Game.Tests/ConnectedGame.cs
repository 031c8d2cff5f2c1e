using Dravon.Desktop;
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>
/// The client's real services, logged in to a real server over HTTP: headless, without scenes or shell.
/// </summary>
/// <remarks>Both sides go by the loop's clock, so stepping moves the server's time too.</remarks>
sealed class ConnectedGame : IDisposable
{
    static readonly Lazy<GameData> SharedData = new(() => new GameData(Repository.Content));

    HomeServer? server;

    /// <param name="boot">False leaves the first <see cref="Boot"/> to the test.</param>
    public ConnectedGame(bool boot = true)
    {
        Open(new TestClock().Now);
        if (boot)
            Assert.True(Boot(), Transport.GetErrorString());
    }

    /// <summary>The player's data folder. It outlasts a restart.</summary>
    public TempFolder Folder { get; } = new();

    public LoopSession Loop { get; private set; } = null!;

    public ProfileManager Profile => ProfileManager.Instance;

    public ServerDataManager Transport => ServerDataManager.Instance;

    public GameServer Server => server!.Server!.Game;

    /// <summary>One boot pass as the shell runs it: data files, login, profile.</summary>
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

    /// <summary>Fetches the files that the front end needs beyond the boot's.</summary>
    public void FetchPostBoot() => Succeed(done =>
        Profile.Run(Profile.GetServerFileGroup("PostBoot").RequestFiles_Async(null, done)));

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
            with { Clock = new LoopClock(), DebugCommands = true };
        server = new HomeServer(settings, SharedData.Value);
        Assert.NotNull(server.Server);
    }

    /// <summary>Ends client and server, and starts both again with the same files.</summary>
    public void Restart(TimeSpan away = default, bool boot = true)
    {
        var back = Clock.UtcNow + away;
        Loop.Dispose();
        StopServer();
        Open(back);
        if (boot)
            Assert.True(Boot(), Transport.GetErrorString());
    }

    public void Dispose()
    {
        Loop.Dispose();
        StopServer();
        ServerDataManager.Access = null;
        Folder.Dispose();
    }

    void Open(DateTime time)
    {
        Loop = GameLoop.Headless(
            new() { Content = [Repository.Content, Repository.Samples], DataFolder = Folder.Path, StartTime = time });
        StartServer();
    }

    sealed class Shell : Script;

    sealed class LoopClock : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => new(Clock.UtcNow.Ticks, TimeSpan.Zero);
    }
}
