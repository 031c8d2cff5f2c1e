using System.Diagnostics;
using Dravon.ContentTool;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>The first install of the whole content, from the real server into an empty folder.</summary>
static class InstallBench
{
    /// <summary>By the clock: the steps come no faster than a monitor would allow.</summary>
    [Measurement("install")]
    static void Run()
    {
        using var bench = new Workbench();
        var version = ContentBuild.Run(Workbench.Content, Repository.Patches);
        var settings = Workbench.Settings(bench.Folder + "/server") with { PatchFolder = Repository.Patches };
        using var server = new LocalServer(settings, Workbench.Data);
        using var loop = GameLoop.Headless(new() { DataFolder = bench.Folder });

        var clock = Stopwatch.StartNew();
        var installer = new Installer([server.Access.Url + "cdn"], [$"{AssetManager.ZeroVersion}:{version}"]);
        while (!installer.Done)
        {
            var next = clock.Elapsed + TimeSpan.FromSeconds(1.0 / Clock.Rate);
            loop.Step();
            if (next - clock.Elapsed is { Ticks: > 0 } rest)
                Thread.Sleep(rest);
        }

        Probe.Report("install_ms", clock.Elapsed.TotalMilliseconds);
        Probe.Report("download_mb", installer.Reports.Max(report => report.TotalDownloadSize) / 1e6);
        Probe.Report("installed_mb", FileTree.Read(Installer.InstalledRoot).Sum(file => file.Value.Length) / 1e6);
    }
}
