using System.Diagnostics;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>What the measurements of the server share: the game's data, a folder to work in, a seed.</summary>
sealed class Workbench : IDisposable
{
    /// <summary>A commodity without a limit, which tells how often a command has counted.</summary>
    public const string Counter = "commodityLegend";

    public static readonly string Root = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../../.."));
    public static readonly string Content = Path.Combine(Root, "content");
    public static readonly GameData Data = new(Content);

    /// <summary>In the checkout, not in a temporary folder that may lie in memory.</summary>
    public string Folder { get; } =
        Directory.CreateDirectory(Path.Combine(Root, "artifacts", "work", Path.GetRandomFileName())).FullName;

    public static ServerSettings Settings(string folder) => new(folder, Content) { DebugCommands = true };

    public static int ReportSeed()
    {
        var seed = int.TryParse(Environment.GetEnvironmentVariable("SEED"), out var given)
            ? given
            : Random.Shared.Next();
        Probe.Report("seed", seed);
        return seed;
    }

    /// <summary>Runs another measurement in a process of its own, with one of our C files between it and libc.</summary>
    public void RunPreloaded(string source, string[] measurement, params (string Name, string Value)[] settings)
    {
        var library = Path.Combine(Folder, $"{source}.so");
        Finish(new("gcc", ["-O2", "-shared", "-fPIC", Path.Combine(Root, $"bench/{source}.c"), "-o", library, "-ldl"]));

        var child = new ProcessStartInfo(Environment.ProcessPath!, measurement);
        foreach (var (name, value) in settings.Append(("LD_PRELOAD", library)))
            child.Environment[name] = value;
        Finish(child);

        static void Finish(ProcessStartInfo program)
        {
            using var process = Process.Start(program)!;
            process.WaitForExit();
            if (process.ExitCode != 0)
                throw new IOException($"{program.FileName} ended with {process.ExitCode}");
        }
    }

    public void Dispose() => Directory.Delete(Folder, recursive: true);
}
