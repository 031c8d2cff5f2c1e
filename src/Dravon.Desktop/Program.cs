using System.Globalization;
using Dravon.Desktop;

CallersConsole.Join();

CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
// The runtime asks for this one too, and ends the program if the system names a language that it does not know.
CultureInfo.CurrentUICulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;

if (!CommandLine.TryParse(args, out var command, out var mistake))
{
    Console.Error.WriteLine($"{mistake}\n\n{CommandLine.Usage}");
    return 2;
}

if (command.Help)
{
    Console.WriteLine(CommandLine.Usage);
    return 0;
}

return command.ServerOnly ? ServerProgram.Run(command.ServerSettings(command.Data ?? CommandLine.PlayerFolder))
    : command.ShadersOnly ? ShaderProgram.Run(command)
    : command.Script != null ? ScriptProgram.Run(command)
    : GameProgram.Run(command);
