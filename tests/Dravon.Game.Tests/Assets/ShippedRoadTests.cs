using Dravon.ContentTool;
using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Tests;

/// <summary>The real content from the real server.</summary>
public class ShippedRoadTests
{
    static LoopOptions Shipped => new() { Content = [Repository.Content], ContentParts = AssetManager.OwnPackage };

    [Fact]
    public void With_only_its_own_package_and_an_empty_folder_the_game_installs_everything_and_runs()
    {
        var version = ContentBuild.Run(Repository.Content, Repository.Patches);
        using var game = new PlayedGame(options: Shipped);
        Assert.Empty(Packaged.List(AssetManager.InstalledFolder + "/"));

        game.WaitForFrontEnd();

        Assert.Equal(version, Installer.InstalledVersion);
        Assert.False(Installer.Manager.CheckPatchFlagFile());
        var files = FileTree.Read(Repository.Content, AssetManager.InstalledFolder);
        Assert.All(files, file => Assert.True(file.Value.SequenceEqual(Packaged.ReadBytes(file.Key)), file.Key));
        Assert.All(Packaged.List("Assets/", ".prefab"), path => Assert.NotNull(AssetManager.LoadAsset(path).Asset));
        Assert.All(Packaged.List(extension: ".scene"), path => Assert.NotNull(Scene.ReadRoots(path)));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_tour_is_played_from_bundles_and_nothing_in_use_is_destroyed()
    {
        using var game = new PlayedGame(tutorial: true, options: Shipped);
        var watch = LossWatch.Begin();

        game.Run(File.ReadAllText(Path.Combine(Repository.Root, "tools", "tour.txt")));

        Assert.True(watch.Losses.Count == 0, string.Join('\n', watch.Losses));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Nor_is_anything_in_use_destroyed_wherever_a_monkey_goes()
    {
        using var game = new PlayedGame(PreparedPlayers.Captain, options: Shipped);
        var (watch, monkey) = (LossWatch.Begin(), new Monkey(game, seed: 2));
        game.WaitForFrontEnd();

        monkey.Play(actions: 300);

        Assert.True(monkey.GoesHome(), monkey.Whereabouts);
        Assert.True(watch.Losses.Count == 0, string.Join('\n', watch.Losses));
        Assert.Empty(monkey.Faults);
    }

    [Fact]
    public void Pictures_come_from_the_server_and_nothing_else_does()
    {
        using var game = new ConnectedGame();
        var (tunables, pictures) = (MetaConstsManager.MetaConsts, RemoteContentManager.Instance);
        Assert.Empty(tunables.AppIDPatchVersionMap); // this server has no patch set

        Assert.True(Fetch(tunables.OfferContentURL + "/starter/gems@2x.png").Alive is { Width: > 8, Wrap: Wrap.Clamp });
        Assert.NotNull(Fetch(tunables.QuestEventContentURL + "/eventBonfire.png"));
        Assert.Null(Fetch(tunables.GachaContentURL + "/..%2F..%2Fapp%2Ficon.png"));
        Assert.Null(Fetch("file://" + game.Folder.Write("no picture.png", "text")));

        Texture? Fetch(string url)
        {
            bool? failed = null;
            pictures.RegisterRemoteAsset(url, RemoteContentManager.ContentType.Texture, "", url, mipMap: false);
            pictures.LoadRemoteTexture(url, error => failed = error);
            Assert.True(game.Loop.StepUntil(() => failed != null));
            Assert.Equal(failed, pictures.GetRemoteTexture(url) == null);
            return pictures.GetRemoteTexture(url);
        }
    }
}
