namespace Dravon.Server;

/// <summary>The server's own reading of its data files: all that is the same for every player. It never changes.</summary>
public sealed partial class GameData
{
    /// <exception cref="IOException">A file is missing.</exception>
    /// <exception cref="System.Text.Json.JsonException">A file cannot be read.</exception>
    public GameData(string contentFolder)
    {
        Folder = Path.Combine(contentFolder, "server");
        Starter = Json.Read<StarterProfile>(Text("StarterProfile.JSON"));
    }

    public string Folder { get; }

    public StarterProfile Starter { get; }

    string Text(string file) => File.ReadAllText(Path.Combine(Folder, file));
}
