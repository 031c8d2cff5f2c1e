namespace Dravon.Desktop;

/// <summary><c>dravon --script</c>: the game played by the driver as fast as it goes.</summary>
static class ScriptProgram
{
    const int StepsPerShownPicture = 10;

    /// <returns>0 if the script ran to its end.</returns>
    public static int Run(CommandLine command)
    {
        string? newPlayer = null;
        Log.Line += PrintProblem;
        Log.OtherThreadLine += PrintProblem;
        try
        {
            Play(command, command.Data ?? (newPlayer = Directory.CreateTempSubdirectory("dravon-").FullName));
            Console.WriteLine($"The script has been played. Its pictures are in {Path.GetFullPath(command.Pictures)}");
            return 0;
        }
        catch (Exception e) when (e is DriverException or IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"{command.Script}: {e.Message}");
            return 1;
        }
        finally
        {
            if (newPlayer != null)
                Directory.Delete(newPlayer, recursive: true);
        }
    }

    static void Play(CommandLine command, string data)
    {
        using var folderLock = DataFolderLock.Take(data, command.Package, out var refusal)
            ?? throw new IOException(refusal);
        using var log = GameProgram.Prepare(command, data);
        var display = command.ScriptInWindow ? Display.Window : Display.Offscreen;
        using var loop = GameLoop.Headless(command.LoopOptions(data) with { Display = display });
        loop.StepsPerPicture = command.ScriptInWindow ? StepsPerShownPicture : 0;
        using var server = new HomeServer(command.ServerSettings(data) with { Clock = new SteppedTime() });
        new Driver(loop, Directory.CreateDirectory(command.Pictures).FullName).Run(File.ReadAllText(command.Script!));
    }

    static void PrintProblem(string text, string stack, LogKind kind)
    {
        if (kind != LogKind.Info)
            Console.Error.WriteLine(stack.Length == 0 ? text : $"{text}\n{stack}");
    }
}
