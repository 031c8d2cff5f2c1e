using Dravon.ContentTool;
using static Dravon.AssetManager.ContentUpdateResult;

namespace Dravon.Tests;

public class PackageTests : SmallContentTest
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_package_of_the_application_is_installed_once_and_again_when_it_is_newer(bool compressed)
    {
        Ship(year: 2025, compressed);
        Assert.Equal([SuccessStartingInstall, SuccessComplete], Update());
        Assert.Equal(1, Manager.NormalisedContentProgress);

        Restart();
        Assert.Equal([SuccessComplete], Update());
        Assert.NotNull(AssetManager.LoadAsset(Crate).Asset);

        Ship(year: 2026, compressed);
        Restart();
        Assert.Equal([SuccessStartingInstall, SuccessComplete], Update());
        Assert.Empty(Logged.Problems);
    }

    [Fact]
    public void A_failed_install_is_reported_and_not_recorded()
    {
        Assert.Equal([SuccessStartingInstall, ErrorGeneric], Update());

        Ship(year: 2025, compressed: false);
        Directory.Delete(Folder["package/android/00_base/Scenes"], recursive: true);

        Assert.Equal([SuccessStartingInstall, ErrorFile], Update());
        Assert.False(File.Exists(Folder["data/installedcontent.txt"]));
    }

    [Fact]
    public void Only_expansion_files_of_other_builds_are_deleted()
    {
        var old = Folder.Write($"data/obb/main.1.{ProjectGlobals.ApplicationID}.obb", "");
        Assert.False(DownloadObb.IsDownloadComplete());
        Assert.False(DownloadObb.DownloadObb_Async().MoveNext()); // this release has none

        Folder.Write($"data/obb/main.{GlobalVersion.Version}.{ProjectGlobals.ApplicationID}.obb", "");
        DownloadObb.CheckDownload();

        Assert.True(DownloadObb.IsDownloadComplete() && !File.Exists(old));
    }

    void Ship(int year, bool compressed)
    {
        var root = Folder["package/android"];
        var files = FileTree.Read(Folder["content"]);
        FileTree.Write(PackageBuilder.Build(files, "1", new DateTime(year, 1, 1, 0, 0, 0, DateTimeKind.Utc)), root);
        if (!compressed)
            return;

        foreach (var bundle in Directory.GetFiles(root, "*.bundle", SearchOption.AllDirectories))
            AssetCompressor.CompressFile(bundle, bundle);
        var package = AssetManager.LoadDeployedContentPackage(root + "/00_base")!;
        package.CompressPlatforms = ["Android"];
        File.WriteAllText(root + "/00_base/contentinfo.txt", Json.Write(package));
    }

    List<AssetManager.ContentUpdateResult> Update()
    {
        var results = new List<AssetManager.ContentUpdateResult>();
        Manager.Run(Manager.UpdateContent(["00_base|"], ["no folder"], "", results.Add));
        Assert.True(Loop.StepUntil(() => results is [.., not SuccessStartingInstall]));
        return results;
    }
}
