using System.Runtime.InteropServices;

namespace Dravon.Desktop;

/// <summary><c>dravon</c>: the game in its window, with its server beside it.</summary>
public static class GameProgram
{
    public const string FirstScene = "Boot";

    /// <summary>The desktop logs out; the player presses Ctrl+C in the terminal, or closes it.</summary>
    static readonly PosixSignal[] Endings = [PosixSignal.SIGTERM, PosixSignal.SIGINT, PosixSignal.SIGHUP];

    /// <param name="firstPictureShown">Runs before the server starts, and may end the game there.</param>
    /// <returns>The exit code, once the player has quit.</returns>
    public static int Run(CommandLine command, Action? firstPictureShown = null)
    {
        DriverAhead.Load();
        var data = command.Data ?? CommandLine.PlayerFolder;
        using var folderLock = DataFolderLock.Take(data, command.Package, out var refusal);
        if (folderLock == null)
        {
            Window.Apologise(refusal);
            return 1;
        }

        using var log = Prepare(command, data);
        HomeServer? server = null;
        PosixSignalRegistration[] endings = [];

        // Until the first level stands, the player waits for every core.
        void CompileShaders(Component? source, EventArgs? args)
        {
            EventManager.RemoveListener("OnLevelLoadFinalised", CompileShaders);
            ShaderProgram.RunBesideGame(command, data);
        }

        try
        {
            return GameLoop.Run(command.LoopOptions(data) with
            {
                FirstPictureShown = () =>
                {
                    firstPictureShown?.Invoke();
                    endings = [.. Endings.Select(signal => PosixSignalRegistration.Create(signal, QuitInOrder))];
                    if (Window.QuitAsked)
                        return;

                    server = new HomeServer(command.ServerSettings(data));
                    if (Shader.DriverIsNew)
                        EventManager.AddListener("OnLevelLoadFinalised", CompileShaders);
                },
            });
        }
        finally
        {
            server?.Dispose();
            foreach (var ending in endings)
                ending.Dispose();
        }
    }

    /// <summary>What every run of the game needs before its loop begins.</summary>
    internal static LogFile Prepare(CommandLine command, string data)
    {
        Machine.Developer = command.Content != null;
        return new LogFile(data);
    }

    /// <summary>Ends the game as the close button does, with the last edits sent.</summary>
    static void QuitInOrder(PosixSignalContext signal)
    {
        signal.Cancel = !Window.QuitAsked; // a game that hangs does not survive being asked twice
        Window.Quit();
    }
}
