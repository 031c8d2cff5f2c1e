using System.Text.Json;

namespace Dravon.ContentTool;

/// <summary>Reads every file of content with the game's own readers. Whatever they log is a problem.</summary>
public static class ContentCheck
{
    /// <param name="only">Beginnings of paths; none for everything.</param>
    public static void Run(string folder, params string[] only)
    {
        using var loop = GameLoop.Headless(new() { Content = [folder] });
        var paths = only.Length == 0 ? Packaged.List() : [.. only.SelectMany(start => Packaged.List(start))];

        var names = NamesOf(folder);
        foreach (var path in paths)
        {
            IEnumerable<EngineObject?> read = path.EndsWith(".scene", StringComparison.Ordinal)
                ? Scene.ReadRoots(path) ?? []
                : [Packaged.Load<EngineObject>(path)];
            foreach (var mistake in read.OfType<SceneObject>().SelectMany(UITreeCheck.FindMistakes))
                Log.Error($"{path}: {mistake}");

            // A group of screens and dialogs waits for the roots of all its scenes, and finds them by their files' names.
            var sceneName = Path.GetFileNameWithoutExtension(path);
            foreach (var root in read.OfType<SceneObject>().Where(root => root.Get<MenuSceneRoot>() != null && root.Name != sceneName))
                Log.Error($"{path}: the MenuSceneRoot \"{root.Name}\" must be named \"{sceneName}\"");

            names?.FollowPaths(path);
            names?.FollowMembers(path, read.SelectMany(HoldersOfNames));
        }

        if (only.Length == 0 || only.Any(start => start.HasPrefix("server")))
        {
            WorldCheck.Run(
                Path.Combine(folder, "server"), (file, records) => names?.FollowMembers($"server/{file}", [records]));
            TextCheck.Run(folder);
        }

        if (only.Length == 0 && names != null)
            new CodeCheck(names).Follow(Path.Combine("src", "Dravon.Game"));

        // Scenes are asked for by their bare names.
        foreach (var twins in Packaged.List(extension: ".scene").GroupBy(Path.GetFileName).Where(group => group.Count() > 1))
            Log.Error($"Two scenes have one name: {string.Join(", ", twins)}");
    }

    /// <returns>Null without the server's data, or if a file of it cannot be read, which its own check tells.</returns>
    static NameCheck? NamesOf(string folder)
    {
        try
        {
            return Directory.Exists(Path.Combine(folder, "server")) ? new NameCheck(folder) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    static IEnumerable<EngineObject> HoldersOfNames(EngineObject? asset) =>
        asset is SceneObject root ? root.AllBelow<Component>() : asset is DataAsset ? [asset] : [];
}
