using Dravon.ContentTool;
using Dravon.Desktop;

namespace Dravon.Tests;

/// <summary>The real content, from the real server, into an empty data folder.</summary>
public sealed class ShippedRoadTests : IDisposable
{
    readonly TempFolder data = new();
    readonly LoopSession loop;
    HomeServer? server;

    public ShippedRoadTests() => loop = GameLoop.Headless(
        new() { Content = [Repository.Content], ContentParts = AssetManager.OwnPackage, DataFolder = data.Path });

    public void Dispose()
    {
        loop.Dispose();
        server?.Dispose();
        ServerDataManager.Access = null;
        data.Dispose();
    }

    [Fact]
    public void Everything_arrives_and_every_template_and_scene_can_be_read_from_the_bundles()
    {
        var version = ContentBuild.Run(Repository.Content, Repository.Patches);
        var tunables = Connect(Repository.Patches);
        Assert.Empty(Packaged.List(AssetManager.InstalledFolder + "/"));
        using var log = new LogWatch();

        var versionMap = Installer.Manager.ResolvePatchVersionMap("1", tunables.AppIDPatchVersionMap);
        var installer = new Installer(tunables.CdnRootURLArray, versionMap);
        Assert.True(loop.StepUntil(() => installer.Done));

        Assert.Equal(version, Installer.InstalledVersion);
        Assert.Contains(installer.Reports, report => report is { DownloadProgress: > 0.2f and < 0.8f, ApplyProgress: > 0 });
        var files = FileTree.Read(Repository.Content, AssetManager.InstalledFolder);
        Assert.All(files, file => Assert.True(file.Value.SequenceEqual(Packaged.ReadBytes(file.Key)), file.Key));

        Assert.True(AssetManager.LoadBundle(AssetManager.CommonBundle).Loaded);
        GameAssetManager.Instance.LoadGameResources(Assert.False);
        Assert.All(Packaged.List("Assets/", ".prefab"), path => Assert.NotNull(AssetManager.LoadAsset(path).Asset));
        Assert.All(Packaged.List(extension: ".scene"), path => Assert.NotNull(Scene.ReadRoots(path)));
        Assert.Empty(log.Problems);
    }

    [Fact]
    public void Pictures_come_from_the_server_and_nothing_else_does()
    {
        var tunables = Connect(patches: null);
        Assert.Empty(tunables.AppIDPatchVersionMap);

        Assert.True(Fetch(tunables.OfferContentURL + "/starter/gems@2x.png").Alive is { Width: > 8, Wrap: Wrap.Clamp });
        Assert.NotNull(Fetch(tunables.QuestEventContentURL + "/eventBonfire.png"));
        Assert.Null(Fetch(tunables.GachaContentURL + "/..%2F..%2Fapp%2Ficon.png"));
        Assert.Null(Fetch("file://" + data.Write("no picture.png", "text")));
    }

    Texture? Fetch(string url)
    {
        var pictures = RemoteContentManager.Instance;
        bool? failed = null;
        pictures.RegisterRemoteAsset(url, RemoteContentManager.ContentType.Texture, "", url, mipMap: false);
        pictures.LoadRemoteTexture(url, error => failed = error);
        Assert.True(loop.StepUntil(() => failed != null));
        Assert.Equal(failed, pictures.GetRemoteTexture(url) == null);
        return pictures.GetRemoteTexture(url);
    }

    MetaConsts Connect(string? patches)
    {
        server = new HomeServer(HomeServer.SettingsFor(data.Path, Repository.Content) with { PatchFolder = patches });
        var profile = ProfileManager.Instance;
        profile.SetBootFileGroups(["Boot1", "Boot2"]);
        profile.ForceRestart();
        profile.ResetBootFileGroups();
        profile.Run(profile.WaitForInit());
        Assert.True(loop.StepUntil(() => profile.CurrentLogInStatus == ProfileManager.LogInStatus.Ended));
        return MetaConstsManager.MetaConsts;
    }
}
