namespace Dravon.Bench;

static partial class CutsBench
{
    /// <summary>Every cut is examined. A whole next start syncs hundreds of files, so only some get one.</summary>
    const int CutsPerRepair = 16;

    static partial void CutContent(int cuts)
    {
        using var bench = new Workbench();
        var content = new SmallContent(bench.Folder);
        var watched = Path.Combine(bench.Folder, "data");
        var log = Record(bench, "cuts-content", watched);
        var (seen, torn, repaired) = (0, 0, 0);
        Probe.Report("content_cuts", Cuts.Replay(log, Path.Combine(bench.Folder, "left"), cuts, Check, root: watched));
        Probe.Report("torn", torn);
        Probe.Report("repaired", repaired);

        void Check(long _, string folder)
        {
            using var loop = GameLoop.Headless(new() { DataFolder = folder });
            var version = Installer.InstalledVersion;
            if (version != AssetManager.ZeroVersion && !Installer.Holds(content.Trees[version]))
            {
                Console.Error.WriteLine($"Cut {seen}: version {version} is a mixture");
                torn++;
            }

            if (seen++ % CutsPerRepair != 0)
                return;

            var installer = Installer.From(content.NewPatches);
            if (loop.StepUntil(() => installer.Done) && Installer.Holds(content.Trees[content.NewVersion]))
            {
                repaired++;
                return;
            }

            Console.Error.WriteLine($"Cut {seen}: the next start did not repair version {version}");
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
