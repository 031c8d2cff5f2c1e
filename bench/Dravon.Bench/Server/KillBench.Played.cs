using System.Diagnostics;

namespace Dravon.Bench;

// The same for whole games: their raids, errands and screens go on while the server keeps vanishing.
sealed partial class KillBench
{
    /// <summary>What the client says of it, and must. A repeated line has been judged when it first came.</summary>
    static readonly string[] Expected =
        ["Network error", "Error : ", "Retry", "Restart", "Connection refused", "the last line came"];

    [Measurement("kill-game")]
    static void PlayOne(int seconds = 50)
    {
        var clock = Stopwatch.StartNew();
        GameTypes.Register();
        var seed = Workbench.ReportSeed();
        using var play = new SoakGame(seed);
        var game = play.Game;
        var (kills, lost) = (0, 0);
        do
        {
            var server = new SceneObject(nameof(UnreliableServer)).Add<UnreliableServer>();
            (server.Game, server.Chance) = (game, new Random(seed + kills));
            play.PlayRound();
            server.Calm = true;
            game.WaitUntil(() => game.Transport.RequestsInQueue == 0, "the last answer");
            EngineObject.DestroyNow(server.Host);
            kills += server.Kills;

            if (game.FindDisagreement() is not { } difference)
                continue;

            lost++;
            Console.Error.WriteLine($"SEED={seed}, after {kills} kills: {difference}");
        }
        while (clock.Elapsed.TotalSeconds < seconds - SecondsToEnd);

        Probe.Report("kills", kills);
        Probe.Report("lost", lost);
        Probe.Report("errors", Games.Tell(
            $"SEED={seed}", [.. play.Errors.Where(error => !Array.Exists(Expected, error.Contains))]));
    }
}
