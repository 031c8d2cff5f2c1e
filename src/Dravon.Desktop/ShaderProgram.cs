using System.ComponentModel;
using System.Diagnostics;

namespace Dravon.Desktop;

/// <summary>
/// <c>dravon shaders</c>: has a driver that draws with the processor compile what the game draws, and ends. The driver
/// keeps it for every process, so the first game need not stop for it.
/// </summary>
static class ShaderProgram
{
    const int MostMs = 60_000;

    static readonly string[] Lists = ["shaders/IslandShaders", "shaders/MenuShaders", "shaders/RaidShaders"];

    /// <summary>Another process does it, on a core that nobody else wants.</summary>
    public static void RunBesideGame(CommandLine command, string data)
    {
        Shader.CompilesApart = true;
        Task.Factory.StartNew(() => Start(command, data), TaskCreationOptions.LongRunning);
    }

    public static int Run(CommandLine command)
    {
        using (var self = Process.GetCurrentProcess())
            self.PriorityClass = ProcessPriorityClass.Idle;
        using var loop = GameLoop.Headless(command.LoopOptions(command.Data ?? CommandLine.PlayerFolder) with
        {
            FirstScene = null,
            Display = Display.HiddenWindow,
        });
        Shader.CompileAll([.. Lists.Select(Packaged.Load<ShaderList>).OfType<ShaderList>()]);
        return 0;
    }

    static void Start(CommandLine command, string data)
    {
        try
        {
            using var process = Process.Start(
                Starter(command.Home), ["shaders", "--content", command.Package, "--data", data]);
            process.WaitForExit(MostMs);
        }
        catch (Win32Exception)
        {
            // Then each is compiled when it is first drawn.
        }

        Shader.CompilesApart = false;
    }

    /// <summary>Above the game's folder as players get it, and beside the rest as developers build it.</summary>
    static string Starter(string home)
    {
        var name = OperatingSystem.IsWindows() ? "dravon.exe" : "dravon";
        var above = Path.Combine(home, "..", name);
        return File.Exists(above) ? above : Path.Combine(home, name);
    }
}
