/*
 * Works out the way from the installed version to the newest in the version map, applies the
 * patches if needed and then loads the patched content. The constructor only starts the Stage
 * coroutine, so the loop must be stepped until Done before Result means anything. Meanwhile Hear
 * collects the reports, from which Paths is read.
 */
using Dravon.ContentTool;
using static Dravon.AssetManager;

namespace Dravon.Tests;

/// <summary>The boot's patch stage alone, without a splash screen or a login.</summary>
sealed class Installer
{
    static readonly string Platform = ResolveContentPlatform();

    /// <summary>Starts it in the running loop.</summary>
    public Installer(string[] roots, string[] versionMap, int retriesPerRoot = 0) =>
        Manager.Run(Stage(roots, versionMap, retriesPerRoot));

    public static AssetManager Manager => AssetManager.Instance;

    public static string InstalledVersion => Manager.ReadPatchDataVersion(Platform);

    public static string InstalledRoot => ResolveDataPathRoot() + Platform;

    public List<PatchApplyStatus> Reports { get; } = [];

    /// <summary>The update path of each attempt.</summary>
    public IEnumerable<string> Paths =>
        from report in Reports
        where report.StatusCode == PatchApplyStatusCode.VersionInfo
        select $"{report.OldVersion}:{report.NewVersion}";

    public ContentUpdateResult Result { get; private set; }

    public bool Done => Result != ContentUpdateResult.None;

    /// <summary>Takes a patch set straight from its folder.</summary>
    public static Installer From(string patches) =>
        new(["file://" + patches], File.ReadAllLines(Path.Combine(patches, ContentBuild.VersionsFile)));

    /// <summary>Whether the installed files are exactly these.</summary>
    public static bool Holds(SortedDictionary<string, byte[]> tree) =>
        Directory.Exists(InstalledRoot) && FileTree.Read(InstalledRoot) is var found
        && found.Keys.SequenceEqual(tree.Keys) && found.All(file => file.Value.SequenceEqual(tree[file.Key]));

    Steps Stage(string[] roots, string[] versionMap, int retriesPerRoot)
    {
        var (old, next) = Manager.ResolvePatchUpdatePath(InstalledVersion, "", versionMap);
        var interrupted = Manager.CheckPatchFlagFile();
        // A flag file left behind means that an earlier update broke off and the files may be a
        // mixture. Then the update starts from ZeroVersion, even if the version numbers already
        // agree.
        if (interrupted || next != InstalledVersion)
        {
            // The flag has to be on disk before the first file changes and is removed only after
            // the update has ended, so a stop in between is noticed next time.
            Manager.WritePatchFlagFile(old, next);
            yield return Manager.Run(Manager.UpdatePatches_Async(
                roots, ProjectName, Platform, interrupted ? ZeroVersion : old, next, retriesPerRoot, Hear));
            Manager.DeletePatchFlagFile();
        }

        // This also runs when there was nothing to patch, and its callback sets the Result that
        // makes Done true.
        Manager.Run(Manager.UpdatePatchContent([ContentPackage.BaseID], Platform, result => Result = result));
    }

    void Hear(PatchApplyStatus status)
    {
        // Each report is answered with leave to go on, since nobody is there to be asked.
        status.ContinuePatch = true;
        Reports.Add(status);
    }
}
