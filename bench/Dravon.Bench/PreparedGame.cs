using Dravon.Desktop;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>The whole game without a display, on the home island of a prepared player.</summary>
sealed class PreparedGame : IDisposable
{
    readonly Workbench bench = new();
    readonly HomeServer server;

    public PreparedGame(Action<PlayerProfile> prepare)
    {
        GameTypes.Register();
        Loop = GameLoop.Headless(new()
        {
            Content = [Workbench.Content],
            DataFolder = bench.Folder,
            FirstScene = GameProgram.FirstScene,
        });
        server = new HomeServer(HomeServer.SettingsFor(bench.Folder, Workbench.Content) with { Clock = new SteppedTime() });
        _ = server.Server; // on a set clock nothing waits for its start
        Driver = new Driver(Loop);
        EventManager.AddListener("OnBeginBootFlow", (_, _) => TutorialEventManager.Instance.DebugNewTutorial = false);
        Driver.WaitFor("Building:HQ", seconds: 120);
        server.Server!.Game.Edit(ProfileManager.Instance.GetUID(), prepare);
        ServerErrorHandler.ForceRestart();
        Driver.WaitUntil(() => !GameFlowController.ForceRestart, "the restart");
        Driver.WaitFor("Building:GoldMine", seconds: 120);
    }

    public LoopSession Loop { get; }

    public Driver Driver { get; }

    public void Dispose()
    {
        server.Dispose();
        Loop.Dispose();
        bench.Dispose();
    }
}
