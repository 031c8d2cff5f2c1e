using Dravon.Tests;

namespace Dravon.Bench;

static partial class CutsBench
{
    static partial void CutContent(int cuts)
    {
        using var bench = new Workbench();
        var content = new SmallContent(bench.Folder);
        var watched = Path.Combine(bench.Folder, "data");
        var log = Record(bench, "cuts-content", watched);
        var (torn, repaired) = (0, 0);
        Probe.Report("content_cuts", Cuts.Replay(log, Path.Combine(bench.Folder, "left"), cuts, Check, root: watched));
        Probe.Report("torn", torn);
        Probe.Report("repaired", repaired);

        void Check(long _, string folder)
        {
            using var loop = GameLoop.Headless(new() { DataFolder = folder });
            var version = Installer.InstalledVersion;
            var whole = version == AssetManager.ZeroVersion || Installer.Holds(content.Trees[version]);
            if (Installer.Manager.CheckPatchFlagFile())
                repaired++;

            var installer = Installer.From(content.NewPatches);
            if (whole && loop.StepUntil(() => installer.Done) && Installer.Holds(content.Trees[content.NewVersion]))
                return;

            Console.Error.WriteLine($"Cut at version {version}: {(whole ? "not repaired" : "a mixture")}");
            torn++;
        }
    }

    /// <summary>The recorded half of the content's cuts: an install, then a patch.</summary>
    [Measurement("cuts-content")]
    static void InstallAndPatch(string folder)
    {
        foreach (var patches in new[] { SmallContent.OldFolder, SmallContent.NewFolder })
        {
            using var loop = GameLoop.Headless(new() { DataFolder = folder });
            var installer = Installer.From(Path.Combine(Path.GetDirectoryName(folder)!, patches));
            loop.StepUntil(() => installer.Done);
        }
    }
}
