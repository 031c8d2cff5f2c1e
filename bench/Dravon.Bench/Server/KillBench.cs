using System.Diagnostics;
using Dravon.Server;
using static Dravon.Cards.MetaMessageResponseID;

namespace Dravon.Bench;

/// <summary>
/// Kills servers while their clients play, and looks whether every answered command counts exactly once.
/// </summary>
sealed partial class KillBench(string folder, Random chance)
{
    const int Players = 8, PlayedGames = 2, SecondsToEnd = 4;
    const string Mission = "isle01";

    static int kills, answered, lost, doubled, broken;

    BenchClient? client;
    int commands, rewards, starts, wins, saved;
    bool unanswered;

    [Measurement("kill")]
    static void Run(int seconds = 50)
    {
        using var bench = new Workbench();
        var seed = Workbench.ReportSeed();
        var clock = Stopwatch.StartNew();
        var players = Enumerable.Range(0, Players)
            .Select(i => new KillBench(Path.Combine(bench.Folder, $"{i}"), new Random(seed + i)))
            .Select(player => new Thread(() => player.Play(() => clock.Elapsed.TotalSeconds < seconds - SecondsToEnd)))
            .ToList();
        players.ForEach(player => player.Start());
        var played = Games.RunSideBySide(
            PlayedGames, seed, _ => ["kill-game", $"{seconds}"], ("GALLIUM_NOOP", "1"), ("GALLIUM_THREAD", "0"));
        players.ForEach(player => player.Join());

        Probe.Report("kills", kills + played["kills"].Sum());
        Probe.Report("answered", answered);
        Probe.Report("lost", lost + played["lost"].Sum());
        Probe.Report("doubled", doubled);
        Probe.Report("broken", broken + played["errors"].Sum());
    }

    void Play(Func<bool> goOn)
    {
        try
        {
            while (goOn())
                LiveOnce();
        }
        catch (Exception e)
        {
            Console.Error.WriteLine($"{folder}, command {commands}: {e}");
            Interlocked.Increment(ref broken);
        }
    }

    void LiveOnce()
    {
        string[] arguments = ["server", "--data", folder, "--content", Workbench.Content, "--debug-commands"];
        var program = Path.Combine(AppContext.BaseDirectory, "dravon");
        using var server = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true })!;
        try
        {
            for (var line = ""; !line.Contains("listening");)
                line = server.StandardOutput.ReadLine() ?? throw new IOException("The server ended.");

            Connect();
            if (unanswered)
                SendNext(retry: 1);
            Check();

            var playing = Task.Factory.StartNew(PlayUntilKilled, TaskCreationOptions.LongRunning);
            server.WaitForExit(chance.Next(10, 151));
            server.Kill();
            playing.Wait();
            Interlocked.Increment(ref kills);
        }
        finally
        {
            server.Kill();
            server.WaitForExit();
        }
    }

    void Connect()
    {
        var old = client;
        client = BenchClient.OverHttp(Installation.Read(Path.Combine(folder, "server"))!);
        if (old != null)
        {
            (client.Session, client.Nonce) = (old.Session, old.Nonce);
            return;
        }

        client.CreateProfile();
        client.Send("DebugAddReward", ["commodityTutorial:4"]); // opens a mission that can be played again and again
    }

    void PlayUntilKilled()
    {
        try
        {
            while (true)
                SendNext(retry: 0);
        }
        catch (Exception e) when (e is HttpRequestException or IOException or System.Net.Sockets.SocketException)
        {
            unanswered = true;
        }
    }

    void SendNext(int retry)
    {
        switch (commands % 5)
        {
            case 0:
                client!.Send("StartMission", [Mission, ""], retry: retry);
                starts++;
                break;
            case 1:
                client!.Send(
                    "EndMission3", [Json.Write(new MetaEndMissionData { W = true, H = 100 }), ""], retry: retry);
                wins++;
                break;
            case 2:
                client!.Send("SetClientData2Q", [$"{commands}"], retry: retry);
                saved = commands;
                break;
            default:
                client!.Send("DebugAddReward", [$"{Workbench.Counter}:1"], retry: retry);
                rewards++;
                break;
        }

        commands++;
        unanswered = false;
        Interlocked.Increment(ref answered);
    }

    void Check()
    {
        var profile = client!.Send("Profile").ToLookup(line => line.Kind);
        var cards = profile[ResponseCards].Single().Record<MetaCard[]>().Select(PackedCard.Unpack);
        var mission =
            profile[ResponseMetaMissionStats].Select(line => line.Record<MetaMissionStat>()).SingleOrDefault();
        var texts = client.Send("GetClientData2Q")[^1].Lists().Strs;

        Compare("rewards", ref rewards, cards.Single(card => card.FID == Workbench.Counter).Value);
        Compare("starts", ref starts, mission?.TotalPlayed ?? 0);
        Compare("wins", ref wins, mission?.TotalWon ?? 0);
        Compare("client data", ref saved, texts is [var text] ? int.Parse(text) : 0);
    }

    void Compare(string what, ref int expected, int stored)
    {
        if (stored == expected)
            return;

        Console.Error.WriteLine($"{folder}, command {commands}: {what} {stored}, not {expected}");
        Interlocked.Increment(ref stored < expected ? ref lost : ref doubled);
        expected = stored;
    }
}
