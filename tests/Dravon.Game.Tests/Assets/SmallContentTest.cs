using Dravon.ContentTool;

namespace Dravon.Tests;

/// <summary>A test with a few files of content, their patch set, and a game that has none of them yet.</summary>
public abstract class SmallContentTest : IDisposable
{
    protected const string Crate = "Assets/Things/Crate.prefab", Barrel = "Assets/Others/Barrel.prefab";
    protected const string Paint = "Assets/Paints/Red.mat", Yard = "Assets/Scenes/Yard.scene";

    private protected readonly LogWatch Logged = new();
    private protected readonly TempFolder Folder = new();

    protected SmallContentTest()
    {
        Folder.Write("content/" + Paint, """<Material shader="QOR/SeeThrough" />""");
        Folder.Write("content/" + Crate, """<MeshRenderer material="Red" />""");
        Folder.Write("content/" + Barrel, $"""<MeshRenderer material="{Paint}" />""");
        Folder.Write("content/" + Yard,
            $"""<Scene><SceneRoot name="Yard"><Use template="{Crate}" /></SceneRoot></Scene>""");
        Loop = Begin();
    }

    protected LoopSession Loop { get; private set; }

    protected static AssetManager Manager => AssetManager.Instance;

    protected string Patches => Folder["patches"];

    public void Dispose()
    {
        Loop.Dispose();
        Logged.Dispose();
        Folder.Dispose();
    }

    /// <returns>The new version.</returns>
    protected string Build() => ContentBuild.Run(Folder["content"], Patches);

    protected SortedDictionary<string, byte[]> Built(string version) => FileTree.Read($"{Patches}/builds/{version}");

    /// <summary>Ends the run wherever it stands, and begins another with the same data folder.</summary>
    protected void Restart()
    {
        Loop.Dispose();
        Loop = Begin();
    }

    private protected Installer Install()
    {
        var installer = Installer.From(Patches);
        Assert.True(Loop.StepUntil(() => installer.Done));
        return installer;
    }

    LoopSession Begin() => GameLoop.Headless(new()
    {
        Content = [Directory.CreateDirectory(Folder["package/app"]).Parent!.FullName, Repository.Content],
        ContentParts = ["shaders"],
        DataFolder = Folder["data"],
    });
}
