using System.Text;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>Rebuilds what power cuts would have left, and looks whether the game can go on from there.</summary>
static partial class CutsBench
{
    const int Commands = 2000;

    static readonly string[] Reward = [$"{Workbench.Counter}:1"];

    static int lost, broken;

    [Measurement("cuts")]
    static void Run(int cuts = 1000)
    {
        Workbench.ReportSeed();
        CutProfiles(cuts / 2);
        CutContent(cuts / 2);
        Probe.Report("lost", lost);
        Probe.Report("broken", broken);
    }

    static partial void CutContent(int cuts);

    /// <summary>
    /// Runs another measurement in a process of its own, and notes what that does to the files of one folder.
    /// </summary>
    /// <returns>The log, for <see cref="Cuts.Replay"/>.</returns>
    static string Record(Workbench bench, string measurement, string watched)
    {
        var log = Path.Combine(bench.Folder, "disk.log");
        bench.RunPreloaded("disklog", [measurement, watched], ("DISKLOG_UNDER", watched + "/"), ("DISKLOG", log));
        return log;
    }

    /// <summary>
    /// The recorded half of the profile's cuts. "answered" counts the creation and each command after it.
    /// </summary>
    [Measurement("cuts-commands")]
    static void SendCommands(string folder)
    {
        using var server = new LocalServer(Workbench.Settings(folder));
        var client = BenchClient.OverHttp(server.Access);
        client.CreateProfile();
        File.WriteAllText(folder + ".login", Json.Write(new Login(client.Profile, client.Session, client.Nonce)));

        using var answered = File.OpenHandle(Path.Combine(folder, "answered"), FileMode.Create, FileAccess.Write);
        for (var done = 1; done <= Commands; done++)
        {
            RandomAccess.Write(answered, Encoding.ASCII.GetBytes($"{done}"), 0);
            client.Send("DebugAddReward", Reward);
        }
    }

    static void CutProfiles(int cuts)
    {
        using var bench = new Workbench();
        var watched = Path.Combine(bench.Folder, "server");
        var log = Record(bench, "cuts-commands", watched);
        var login = Json.Read<Login>(File.ReadAllText(watched + ".login"));
        Probe.Report("profile_cuts", Cuts.Replay(log, Path.Combine(bench.Folder, "left"), cuts, (answered, folder) =>
        {
            try
            {
                GoOn(login, (int)answered - 1, folder);
            }
            catch (Exception e)
            {
                Console.Error.WriteLine($"Cut after {answered} answers: {e}");
                broken++;
            }
        }));
    }

    /// <summary>The client repeats the command that got no answer. It must then have counted exactly once.</summary>
    static void GoOn(Login login, int rewardsSeen, string folder)
    {
        var access = Installation.Read(folder) ?? ServerAccess.CreateRandom();
        using var server = new GameServer(Workbench.Settings(folder), access, Workbench.Data);
        if (rewardsSeen < 0)
            return;

        int Stored()
        {
            var count = 0;
            server.Edit(login.Profile, profile => count = profile.FindByFID(Workbench.Counter)!.Value);
            return count;
        }

        if (Stored() < rewardsSeen)
        {
            Console.Error.WriteLine($"Cut after {rewardsSeen} rewards: only {Stored()} are left");
            lost++;
            return;
        }

        var client = BenchClient.Direct(access, server);
        (client.Session, client.Nonce) = (login.Session, login.Nonce + rewardsSeen);
        client.Send("DebugAddReward", Reward, retry: 1);
        if (Stored() != rewardsSeen + 1)
            throw new InvalidDataException($"{Stored()} rewards after the repetition");
    }

    sealed record Login(string Profile, string Session, int Nonce);
}
