using System.Globalization;
using Dravon.Desktop;

CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;

var data = Option("--data")
    ?? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "Dravon");
var content = Option("--content") ?? Path.Combine(AppContext.BaseDirectory, "content");
var server = HomeServer.SettingsFor(data, content) with { DebugCommands = args.Contains("--debug-commands") };

return args is ["server", ..] ? ServerProgram.Run(server) : 0;

string? Option(string name) => args.SkipWhile(word => word != name).Skip(1).FirstOrDefault();
