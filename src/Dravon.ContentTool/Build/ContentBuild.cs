using System.Security.Cryptography;
using System.Text;

namespace Dravon.ContentTool;

/// <summary>
/// Makes the patch set that the server delivers: a full install of the content, and deltas from the last builds.
/// </summary>
public static class ContentBuild
{
    /// <summary>Lists the update paths, one "old:new" a line. It is written last.</summary>
    public const string VersionsFile = "versions.txt";

    const int EarlierBuildsKept = 2, VersionLength = 8;

    /// <summary>Does nothing if the content is that of the last build, and packs only what has changed.</summary>
    /// <returns>The content's version, which follows from its bytes.</returns>
    public static string Run(string contentFolder, string output)
    {
        var files = FileTree.Read(contentFolder, AssetManager.InstalledFolder);
        var version = VersionOf(files);
        var versionsFile = Path.Combine(output, VersionsFile);
        var known = File.Exists(versionsFile) ? File.ReadAllLines(versionsFile) : [];
        if (known.FirstOrDefault() == $"{AssetManager.ZeroVersion}:{version}")
            return version;

        var builds = Directory.CreateDirectory(Path.Combine(output, "builds"));
        File.Delete(versionsFile);
        var tree = PackageBuilder.Build(files, version, NewestChange(contentFolder));
        var earlier = known.SelectMany(line => line.Split(':').Reverse())
            .Where(name => name != version && Directory.Exists(Path.Combine(builds.FullName, name)))
            .Distinct().Take(EarlierBuildsKept).ToList();
        foreach (var build in builds.GetDirectories().Where(build => !earlier.Contains(build.Name)))
            build.Delete(recursive: true);
        FileTree.Write(tree, Path.Combine(builds.FullName, version));

        AssetManager.DeleteDirectory(Path.Combine(output, AssetManager.ProjectName));
        var packer = new PatchPacker(output);
        packer.Write("", version, PatchWriter.Between([], tree));
        foreach (var old in earlier)
            packer.Write(old, version, PatchWriter.Between(FileTree.Read(Path.Combine(builds.FullName, old)), tree));
        packer.ForgetUnused();

        var paths = earlier.Prepend(AssetManager.ZeroVersion).Select(old => $"{old}:{version}\n");
        SafeFile.Write(versionsFile, Encoding.ASCII.GetBytes(string.Concat(paths)));
        return version;
    }

    static string VersionOf(SortedDictionary<string, byte[]> files)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData([PackageBuilder.Format]);
        foreach (var (path, bytes) in files)
        {
            hash.AppendData(Encoding.UTF8.GetBytes($"{path}:{bytes.Length}"));
            hash.AppendData(bytes);
        }

        return Convert.ToHexStringLower(hash.GetHashAndReset())[..VersionLength];
    }

    static DateTime NewestChange(string contentFolder) =>
        new DirectoryInfo(Path.Combine(contentFolder, AssetManager.InstalledFolder))
            .EnumerateFileSystemInfos("*", SearchOption.AllDirectories)
            .Max(entry => entry.LastWriteTimeUtc);
}
