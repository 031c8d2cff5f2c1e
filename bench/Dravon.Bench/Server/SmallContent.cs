using Dravon.ContentTool;

namespace Dravon.Bench;

/// <summary>Two versions of a content of many small bundles, each with its patch set.</summary>
sealed class SmallContent
{
    public const string OldFolder = "patches-old", NewFolder = "patches-new";

    public SmallContent(string folder, int bundles = 200)
    {
        var (content, oldPatches) = (Path.Combine(folder, "content"), Path.Combine(folder, OldFolder));
        NewPatches = Path.Combine(folder, NewFolder);
        Write(edition: 0);
        OldVersion = Build();
        FileTree.Write(FileTree.Read(NewPatches), oldPatches);
        Write(edition: 1);
        NewVersion = Build();

        // Every second file differs between the editions.
        void Write(int edition) => FileTree.Write(
            Enumerable.Range(0, bundles).Select(i => KeyValuePair.Create(
                $"Assets/Set{i}/file.txt", Json.WriteUtf8(Enumerable.Range(i, 400 + i % 2 * edition).ToArray()))),
            content);

        string Build()
        {
            var version = ContentBuild.Run(content, NewPatches);
            Trees[version] = FileTree.Read(Path.Combine(NewPatches, "builds", version));
            return version;
        }
    }

    public string OldVersion { get; }

    public string NewVersion { get; }

    public string NewPatches { get; }

    /// <summary>What an installation of each version holds.</summary>
    public Dictionary<string, SortedDictionary<string, byte[]>> Trees { get; } = [];
}
