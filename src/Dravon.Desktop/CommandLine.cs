using Dravon.Server;

namespace Dravon.Desktop;

/// <summary>What the program was asked to do.</summary>
public sealed record CommandLine
{
    public const string Usage = """
        dravon [options]           plays the game
        dravon server [options]    runs the game's server alone; a game with the same data folder then uses it
        dravon shaders [options]   has the graphics driver compile the game's shaders; the first game runs it by itself

          --data FOLDER       where progress, settings and the log are kept
          --content FOLDER    reads the game's content straight from this folder, and installs nothing
          --script FILE       plays a driver script without a window, as a new player unless --data is given
          --window            shows the script's run in a window
          --pictures FOLDER   where a script's screenshots go (artifacts/pictures)
          --debug-commands    lets the server answer the commands that give things away
          --administrator N   takes a profile that is marked with this number for an administrator's
          --tester N          the same for a tester's
          --help              shows this
        """;

    /// <summary>Where the platform keeps a program's data for its user.</summary>
    public static string PlayerFolder => Path.Combine(
        Environment.GetFolderPath(
            Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        "Dravon");

    public bool Help { get; init; }

    public bool ServerOnly { get; init; }

    public bool ShadersOnly { get; init; }

    public bool DebugCommands { get; init; }

    /// <summary>The numbers that mark the profiles of the staff; 0 marks none.</summary>
    public int Administrator { get; init; }

    /// <inheritdoc cref="Administrator"/>
    public int Tester { get; init; }

    public string? Data { get; init; }

    /// <summary>Without it the game runs as it is shipped, from the package beside the program.</summary>
    public string? Content { get; init; }

    public string? Script { get; init; }

    public bool ScriptInWindow { get; init; }

    public string Pictures { get; init; } = Path.Combine("artifacts", "pictures");

    /// <summary>The folder that holds the game's "content" and "patches".</summary>
    public string Home { get; init; } = AppContext.BaseDirectory;

    internal string Package => Content ?? Path.Combine(Home, "content");

    public static bool TryParse(ReadOnlySpan<string> words, out CommandLine command, out string mistake)
    {
        (command, mistake) = (new(), "");
        while (words.Length > 0)
        {
            (command, var used) = words switch
            {
                ["--help" or "-h", ..] => (command with { Help = true }, 1),
                ["server", ..] => (command with { ServerOnly = true }, 1),
                ["shaders", ..] => (command with { ShadersOnly = true }, 1),
                ["--debug-commands", ..] => (command with { DebugCommands = true }, 1),
                ["--administrator", var text, ..] when int.TryParse(text, out var marker) =>
                    (command with { Administrator = marker }, 2),
                ["--tester", var text, ..] when int.TryParse(text, out var marker) =>
                    (command with { Tester = marker }, 2),
                ["--data", { Length: > 0 } folder, ..] => (command with { Data = folder }, 2),
                ["--content", { Length: > 0 } folder, ..] => (command with { Content = folder }, 2),
                ["--script", { Length: > 0 } file, ..] => (command with { Script = file }, 2),
                ["--window", ..] => (command with { ScriptInWindow = true }, 1),
                ["--pictures", { Length: > 0 } folder, ..] => (command with { Pictures = folder }, 2),
                _ => (command, 0),
            };
            if (used == 0)
            {
                mistake = $"\"{words[0]}\" is no option, or lacks its value.";
                return false;
            }

            words = words[used..];
        }

        if (!command.Help && !Directory.Exists(Path.Combine(command.Package, "app")))
            mistake = $"There is no content in {command.Package}.";
        else if (command.Script != null && !File.Exists(command.Script))
            mistake = $"There is no script {command.Script}.";
        return mistake.Length == 0;
    }

    public LoopOptions LoopOptions(string dataFolder) => new()
    {
        Content = [Package],
        ContentParts = Content == null ? AssetManager.OwnPackage : null,
        DataFolder = dataFolder,
        BeforeContent = () =>
        {
            GameTypes.Register();
            (StaffMarkers.Administrator, StaffMarkers.Tester) = (Administrator, Tester);
        },
        FirstScene = GameProgram.FirstScene,
    };

    public ServerSettings ServerSettings(string dataFolder) =>
        HomeServer.SettingsFor(dataFolder, Package) with
        {
            DebugCommands = DebugCommands,
            Staff = new(Administrator, Tester),
            PatchFolder = Content == null ? Path.Combine(Home, "patches") : null,
        };
}
