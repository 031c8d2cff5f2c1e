using static Dravon.AssetManager;

namespace Dravon.Tests;

public class PatchTests : SmallContentTest
{
    const string Noise = "content/Assets/Things/noise.bin";

    readonly byte[] noise = new byte[100_000];

    public PatchTests()
    {
        System.Security.Cryptography.RandomNumberGenerator.Fill(noise);
        File.WriteAllBytes(Folder[Noise], noise);
    }

    [Theory]
    [InlineData("12", "5", "", "5:7")] // the delta wins, wherever it stands
    [InlineData("12", "6", "", "0:7")]
    [InlineData("12", "5", "8", "0:8")]
    [InlineData("99", "5", "", "0:9")]
    [InlineData("13", "5", "", ":")]
    public void The_update_path_follows_the_version_map(string app, string installed, string filter, string path)
    {
        string?[] map = ["nonsense", null, "12|nonsense", "12|0:7", "12|5:7", "12|0:8", "13|4:7", "*|0:9"];

        var (old, next) = Manager.ResolvePatchUpdatePath(installed, filter, Manager.ResolvePatchVersionMap(app, map));

        Assert.Equal(path, $"{old}:{next}");
    }

    [Fact]
    public void A_new_version_arrives_as_a_small_patch()
    {
        var (first, second) = InstallAndChange();

        var installer = Install();

        Assert.Equal([$"{first}:{second}"], installer.Paths);
        Assert.InRange(installer.Reports.Max(report => report.TotalDownloadSize), 1, noise.Length / 40);
        Assert.True(Installer.Holds(Built(second)));
        Assert.False(AssetExists(Barrel));
        Assert.Equal(noise, LoadAsset("Assets/Things/noise.bin").GetAsset<TextFile>()!.Bytes);
        Assert.Empty(Install().Reports);
        Assert.Empty(Logged.Problems);
    }

    [Fact]
    public void An_update_while_the_game_runs_reaches_also_what_is_in_use()
    {
        WriteHolder(Paint);
        Build();
        Install();
        GameAssetManager.Instance.LoadGameResources();
        var crate = LoadAsset(Crate);

        const string Added = "Assets/Things/Added.prefab", Blue = "Assets/Paints/Blue.mat";
        Folder.Write("content/" + Added, "<Object />");
        Folder.Write("content/" + Crate, """<Object name="New" />""");
        Folder.Write("content/" + Blue, """<Material shader="QOR/SeeThrough" />""");
        WriteHolder(Blue);
        Build();
        Install();

        Assert.Equal("New", crate.Asset!.Name);
        Assert.NotNull(LoadAsset(Added).Asset);
        Assert.NotNull(GameResourceHolder.Instance.GetReferencedMaterial("Blue"));
        Assert.True(crate.UnloadAsset() && crate.Asset == null);
        Assert.Empty(Logged.Problems);

        void WriteHolder(string material) => Folder.Write(
            "content/" + GameAssetManager.GameResourcesPath, $"""<GameResourceHolder materialReferences="{material}" />""");
    }

    [Fact]
    public void A_repair_also_replaces_the_damaged_file_that_is_open()
    {
        Build();
        Install();
        var bundle = Manager.FindAssetInfo(Barrel)!.BundlePath;
        var file = $"{Installer.InstalledRoot}/00_base/{bundle}";
        var bytes = File.ReadAllBytes(file);
        bytes[^1] ^= 1;
        File.WriteAllBytes(file, bytes);
        LoadBundle(bundle);

        Manager.WritePatchFlagFile(ZeroVersion, "");
        Install();

        Assert.NotNull(LoadAsset(Barrel).Asset);
    }

    [Fact]
    public void A_damaged_patch_file_leaves_the_old_content_until_a_full_install_has_worked()
    {
        var (first, second) = InstallAndChange();
        foreach (var file in Directory.GetFiles(Patches, "001.qor", SearchOption.AllDirectories))
            Flip(file);

        var installer = Installer.From(Patches);
        Assert.True(Loop.StepUntil(() => installer.Reports is [.., { FailedAttempts: 2 }]));
        Assert.True(Installer.Holds(Built(first)));

        Flip($"{Patches}/Tolvek/android/--------_{second}/00/001.qor");
        Assert.True(Loop.StepUntil(() => installer.Done));
        Assert.Equal([$"{first}:{second}", $":{second}", $":{second}"], installer.Paths);
        Assert.True(Installer.Holds(Built(second)));

        static void Flip(string file)
        {
            var bytes = File.ReadAllBytes(file);
            bytes[bytes.Length / 2] ^= 1;
            File.WriteAllBytes(file, bytes);
        }
    }

    [Fact]
    public void An_old_file_that_is_missing_leads_to_a_full_install_and_not_to_a_full_disk()
    {
        var (_, second) = InstallAndChange();
        Directory.Delete(Installer.InstalledRoot + "/00_base/Folders", recursive: true);

        Assert.Equal(PatchApplyStatusCode.Complete, Install().Reports[^1].StatusCode);
        Assert.True(Installer.Holds(Built(second)));
    }

    [Fact]
    public void An_install_that_is_cut_off_at_any_step_is_made_good_by_the_next_start()
    {
        var version = Build();
        var finished = false;
        for (var steps = 0; !finished; steps++)
        {
            var cutOff = Installer.From(Patches);
            finished = Loop.StepUntil(() => cutOff.Done, most: steps);
            Restart();
            Assert.Equal(!finished, Manager.CheckPatchFlagFile());

            Install();
            Assert.True(Installer.Holds(Built(version)));
            CleanDataFolder();
        }
    }

    [Fact]
    public void Roots_take_turns_until_one_answers_and_none_may_be_another_machine()
    {
        var version = Build();
        string[] roots = ["http://cdn.invalid", "file:///nowhere", "file://" + Patches];

        var installer = new Installer(roots, [$"0:{version}"], retriesPerRoot: 2);

        Assert.True(Loop.StepUntil(() => installer.Done));
        Assert.Equal(5, installer.Paths.Count());
        Assert.Equal(2, Manager.GetPatchLog().Count(line => line.Contains("only from this machine")));
        Assert.Equal(version, Installer.InstalledVersion);
    }

    [Fact]
    public void Without_an_update_path_the_content_stays_and_without_content_that_is_an_error()
    {
        Assert.Equal(ContentUpdateResult.ErrorFile, WithoutPath());
        var version = Build();
        Install();

        Assert.Equal(ContentUpdateResult.SuccessComplete, WithoutPath());
        Assert.True(Installer.Holds(Built(version)));

        ContentUpdateResult WithoutPath()
        {
            var installer = new Installer(["file://" + Patches], []);
            Loop.StepUntil(() => installer.Done);
            return installer.Result;
        }
    }

    (string First, string Second) InstallAndChange()
    {
        var first = Build();
        Install();
        Restart();
        noise[50_000]++;
        File.WriteAllBytes(Folder[Noise], noise);
        File.Delete(Folder["content/" + Barrel]);
        Folder.Write("content/Assets/Things/Added.txt", "new");
        return (first, Build());
    }
}
