using System.Buffers.Binary;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Dravon.ContentTool;

/// <summary>
/// Finds which files a file names, without loading it. That decides only how long bundles stay open: the engine
/// reads a file that was overlooked all the same, and keeps it for as long as it is needed.
/// </summary>
sealed partial class ContentReferences
{
    const int ModelJsonLengthAt = 12, ModelJsonAt = 20;

    readonly Dictionary<string, string[]> named;

    public ContentReferences(SortedDictionary<string, byte[]> files)
    {
        var byText = files.Keys
            .SelectMany(path => TextsFor(path).Select(text => (text, path)))
            .ToLookup(pair => pair.text, pair => pair.path, StringComparer.OrdinalIgnoreCase);
        named = files.ToDictionary(
            file => file.Key,
            file => WordsIn(file.Key, file.Value).SelectMany(word => byText[word]).Distinct().ToArray());
    }

    /// <summary>All that the file needs, however indirectly; each comes after those that it needs.</summary>
    public List<string> AllOf(string path)
    {
        var (seen, ordered) = (new HashSet<string> { path }, new List<string>());
        Visit(path);
        return ordered;

        void Visit(string file)
        {
            foreach (var next in named[file].Where(seen.Add))
            {
                Visit(next);
                ordered.Add(next);
            }
        }
    }

    // Scenes are loaded by code, never by other files.
    static string[] TextsFor(string path) => Path.GetExtension(path) == ".scene"
        ? []
        : [path, Path.ChangeExtension(path, null), Path.GetFileNameWithoutExtension(path)];

    static IEnumerable<string> WordsIn(string path, byte[] bytes) => Path.GetExtension(path) switch
    {
        ".glb" => MaterialsOf(path, bytes),
        ".scene" or ".prefab" or ".asset" or ".mat" or ".controller" or ".clip" => AttributeValue()
            .Matches(Encoding.UTF8.GetString(bytes))
            .Where(match => match.Groups["name"].Value != "name")
            .Select(match => match.Groups["value"].Value)
            .SelectMany(value => value.Split([',', ';', ' ', '#']).Append(value)),
        _ => [],
    };

    static List<string> MaterialsOf(string path, byte[] model)
    {
        try
        {
            var length = BinaryPrimitives.ReadInt32LittleEndian(model.AsSpan(ModelJsonLengthAt));
            using var json = JsonDocument.Parse(model.AsMemory(ModelJsonAt, length));
            return json.RootElement.TryGetProperty("materials", out var materials)
                ? [.. materials.EnumerateArray().Select(NameOf)]
                : [];
        }
        catch (Exception e) when (e is JsonException or ArgumentException or InvalidOperationException)
        {
            Log.Error($"{path} is no model: {e.Message}");
            return [];
        }

        static string NameOf(JsonElement material) => material.TryGetProperty("name", out var name) ? $"{name}" : "";
    }

    [GeneratedRegex("""(?<name>\w+)="(?<value>[^"]+)["]""")]
    private static partial Regex AttributeValue();
}
