using System.Runtime.InteropServices;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>Lets the disk fill up at each write of a save and of an installation in turn, then frees it and goes on.</summary>
static unsafe class FullDiskBench
{
    const int Plenty = -1;

    static readonly string[] Reward = [$"{Workbench.Counter}:1"];

    static delegate* unmanaged<int, int> leaveRoom;
    static int writes, lost, broken, crashes;

    [Measurement("full-disk")]
    static void Run()
    {
        using var bench = new Workbench();
        bench.RunPreloaded("fulldisk", ["full-disk-writes", bench.Folder], ("FULLDISK_UNDER", $"{bench.Folder}/disk/"));
    }

    [Measurement("full-disk-writes")]
    static void FailEachWrite(string folder)
    {
        leaveRoom = (delegate* unmanaged<int, int>)NativeLibrary.GetExport(
            NativeLibrary.GetMainProgramHandle(), "fulldisk_leave_room");
        var content = new SmallContent(folder, bundles: 12);
        var oldPatches = Path.Combine(folder, SmallContent.OldFolder);

        InTurn("save", folder, Save);
        InTurn("install", folder, (data, room) => Install(content, before: null, data, room));
        InTurn("patch", folder, (data, room) => Install(content, before: oldPatches, data, room));

        Probe.Report("writes", writes);
        Probe.Report("lost", lost);
        Probe.Report("broken", broken);
        Probe.Report("crashes", crashes);
    }

    /// <param name="attempt">Gets a new folder and the writes that succeed; answers whether any has failed.</param>
    static void InTurn(string work, string folder, Func<string, int, bool> attempt)
    {
        for (var room = 0; ; room++, writes++)
        {
            var before = lost + broken + crashes;
            try
            {
                if (!attempt(Path.Combine(folder, "disk", $"{work}{room}"), room))
                    return;
            }
            catch (Exception e)
            {
                Console.Error.WriteLine(e);
                crashes++;
                if (leaveRoom(Plenty) == 0)
                    return;
            }

            if (lost + broken + crashes > before)
                Console.Error.WriteLine($"A find at write {room} of the {work}");
        }
    }

    /// <summary>From the server's first start to its end. A command that failed may count or not; one answered must.</summary>
    static bool Save(string folder, int room)
    {
        var (profile, answered, sent) = ("", 0, 0);
        leaveRoom(room);
        try
        {
            using var server = new LocalServer(Workbench.Settings(folder), Workbench.Data);
            var client = BenchClient.Direct(server.Access, server.Game);
            try
            {
                client.CreateProfile();
                for (profile = client.Profile; sent++ < 3; answered++)
                    client.Send("DebugAddReward", Reward);
            }
            catch (InvalidDataException) when (server.Game.Trouble != null)
            {
                // Refused, and the player is told why.
            }
        }
        catch (StorageException)
        {
            // The same at the start.
        }

        var failed = leaveRoom(Plenty) > 0;
        using var again = new LocalServer(Workbench.Settings(folder), Workbench.Data);
        BenchClient.Direct(again.Access, again.Game).CreateProfile();
        if (profile.Length > 0)
        {
            again.Game.Edit(profile, player =>
            {
                var stored = player.Context.Commodity(Workbench.Counter);
                lost += stored < answered ? 1 : 0;
                broken += stored > sent ? 1 : 0;
            });
        }

        return failed;
    }

    static bool Install(SmallContent content, string? before, string folder, int room)
    {
        if (before != null)
            InstallFrom(before);

        leaveRoom(room);
        var version = InstallFrom(content.NewPatches);
        var failed = leaveRoom(Plenty) > 0;
        lost += before != null && version == AssetManager.ZeroVersion ? 1 : 0;
        broken += InstallFrom(content.NewPatches) == content.NewVersion ? 0 : 1;
        return failed;

        string InstallFrom(string patches)
        {
            using var loop = GameLoop.Headless(new() { DataFolder = folder });
            var installer = Installer.From(patches);
            var ended = loop.StepUntil(() => installer.Done);
            var installed = Installer.InstalledVersion;
            broken += ended && (installed == AssetManager.ZeroVersion || Installer.Holds(content.Trees[installed])) ? 0 : 1;
            return installed;
        }
    }
}
