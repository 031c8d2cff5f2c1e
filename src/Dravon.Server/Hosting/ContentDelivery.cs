using System.Text.RegularExpressions;

namespace Dravon.Server;

/// <summary>
/// The files that clients fetch by their URLs: the patch set, pictures of offers and events, help pages.
/// </summary>
sealed partial class ContentDelivery(ServerSettings settings)
{
    const string VersionsFile = "versions.txt", LargePicture = "@2x";

    /// <summary>The update paths of the patch set as they stand in the tunables; none without a patch set.</summary>
    public string[] VersionMap() => FileAt(settings.PatchFolder, VersionsFile) is { } file
        ? [.. File.ReadLines(file).Select(path => "*|" + path)]
        : [];

    /// <param name="steps">Of the URL's path, from the patch set's root.</param>
    /// <returns>Null if there is no such file.</returns>
    public string? PatchFile(string[] steps) =>
        steps is [.., var name] && name.EndsWith(".qor", StringComparison.Ordinal)
            ? FileAt(settings.PatchFolder, steps)
            : null;

    /// <summary>A picture that was drawn only once serves screens of both definitions.</summary>
    public string? Picture(string[] steps)
    {
        var folder = Path.Combine(settings.ContentFolder, "server", "pictures");
        return FileAt(folder, steps) ?? FileAt(folder, [.. steps.Select(step => step.Replace(LargePicture, ""))]);
    }

    public string? Page(string name) => FileAt(Path.Combine(settings.ContentFolder, "server", "pages"), name);

    // The steps come from outside. One that cannot begin with a dot or hold a separator cannot leave the folder.
    static string? FileAt(string? folder, params string[] steps) =>
        folder != null && Array.TrueForAll(steps, PlainName().IsMatch) && Path.Combine([folder, .. steps]) is var file
        && File.Exists(file)
            ? file
            : null;

    [GeneratedRegex(@"^[\w-][\w.@-]*\z")]
    private static partial Regex PlainName();
}
