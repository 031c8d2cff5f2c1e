using System.Diagnostics;
using Dravon.Desktop;
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Whatever happens to the player's files ends with the old island, or with a true word and a way out.</summary>
public sealed class SafeKeepingTests
{
    const string Identity = "VUX_ExternalProduction5_UID.json", Key = "device.key", Profiles = "server/profiles.db";
    const string Bundles = "StreamingAssets/android/00_base";
    const string AnotherPlayers = "update profiles set id = 'p00000000000000f'";
    const int Gems = 4321;

    [Theory]
    [InlineData("app/resources/QuorlMinimalTextJSON.json")]
    [InlineData("server/QuorlLocalisedText_en.JSON")]
    public void Every_trouble_with_files_has_its_words_at_the_start_and_in_play(string texts)
    {
        var text = File.ReadAllText(Path.Combine(Repository.Content, texts));
        foreach (var fault in Enum.GetNames<StorageFault>())
        {
            Assert.Contains($"\"STORAGE_TITLE_{fault}\"", text);
            Assert.Contains($"\"STORAGE_BODY_{fault}\"", text);
        }
    }

    [Theory]
    [InlineData(Key, "deleted", "key to your island", "My island")]
    [InlineData(Key, "garbled", "key to your island", "My island")]
    [InlineData(Identity, "deleted", "key to your island", "My island")]
    [InlineData(Identity, "garbled", "key to your island", "My island")]
    [InlineData(Identity, "of another form", "key to your island", "My island")]
    [InlineData(Profiles, "update profiles set secret = x'00'", "key to your island", "My island")] // an older copy
    [InlineData(Key, "out of reach", Key, "Try again")]
    [InlineData(Identity, "out of reach", Identity, "Try again")]
    [InlineData(Profiles, "out of reach", "may not read or write", "Try again")]
    [InlineData(Profiles, "deleted", "not in the file with your progress", "Try again")]
    [InlineData(Profiles, "emptied", "not in the file with your progress", "Try again")]
    [InlineData(Profiles, AnotherPlayers, "not in the file with your progress", "Try again")]
    [InlineData(Profiles, "garbled", "profiles.db", "Try again")]
    [InlineData(Profiles, "update cards set json = '{\"V' where rowid = 9", "profiles.db", "Try again")]
    [InlineData(Profiles, "update states set json = '[' where name = 'record'", "profiles.db", "Try again")]
    public void A_player_is_told_the_truth_and_gets_the_old_island_back(string name, string harm, string told, string way)
    {
        using var game = PlayedGame.Start(player => player.Holds(Commodities.Gem, Gems));
        var (file, sound) = (game.Folder[name], Array.Empty<byte>());
        game.Restart(wait: false, meanwhile: () =>
        {
            sound = File.ReadAllBytes(file);
            Harm(file, harm);
        });

        game.WaitUntil(() => Window.Asking, "a word about it");
        Assert.Contains(told, Window.QuestionText);
        if (way == "Try again")
        {
            // Trying again helps only once the file is back.
            Assert.NotNull(Window.LocateAnswer("Quit"));
            game.Driver.Tap(way);
            game.WaitUntil(() => Window.Asking, "the same word again");
            Assert.Contains(told, Window.QuestionText);
            AssetManager.DeleteDirectory(file);
            File.WriteAllBytes(file, sound);
        }

        game.Driver.Tap(way);
        game.WaitForFrontEnd();
        game.Restart();
        Assert.Equal(Gems, game.Player.Commodity(Commodities.Gem));
    }

    [Theory]
    [InlineData(Profiles, "garbled")]
    [InlineData(Profiles, AnotherPlayers)]
    [InlineData(Identity, "garbled")]
    public void A_new_island_is_begun_only_when_asked_and_the_old_file_is_kept(string name, string harm)
    {
        using var game = PlayedGame.Start(player => player.Holds(Commodities.Gem, Gems));
        game.Server.KeepCopy();
        var copy = Directory.GetFiles(game.Folder["server"], "profiles.db.day-*").Single();
        game.Restart(wait: false, meanwhile: () => Harm(game.Folder[name], harm));
        var before = File.ReadAllBytes(game.Folder[name]);

        game.Run("""
            wait for "New island"
            tap "New island"
            """);
        game.WaitForFrontEnd();
        game.Restart(); // it does not ask again

        Assert.NotEqual(Gems, game.Player.Commodity(Commodities.Gem));
        var kept = File.ReadAllBytes(game.Folder[name + ".old1"]);
        Assert.True(harm == AnotherPlayers ? kept.Length == before.Length : kept.SequenceEqual(before));
        Assert.Equal(name == Profiles, File.Exists(copy + ".old1")); // for the new island's copies will go on
    }

    [Theory]
    [InlineData("garbled")]
    [InlineData("deleted")]
    public void A_lost_island_goes_on_from_its_newest_copy(string harm)
    {
        using var game = PlayedGame.Start(player => player.Holds(Commodities.Gem, Gems), pictures: true);
        for (var day = 0; day < 5; day++)
        {
            game.Server.KeepCopy();
            game.Restart(TimeSpan.FromDays(1));
        }

        var copies = Directory.GetFiles(game.Folder["server"], "profiles.db.day-*").Order().ToList();
        Assert.Equal(3, copies.Count);
        game.Restart(wait: false, meanwhile: () =>
        {
            Harm(game.Folder[Profiles], harm);
            Harm(copies[^1], "cut off");
        });
        game.Run($"""
            wait for "Use copy"
            screenshot saved-game-{harm}.png
            tap "Use copy"
            """);
        game.WaitForFrontEnd();

        Assert.Equal(Gems, game.Player.Commodity(Commodities.Gem));
    }

    [Theory]
    [InlineData("Folders/assets.models.buildings.bundle", "cut off")]
    [InlineData("Folders/assets.models.buildings.bundle", "deleted")]
    [InlineData("Folders/assets.models.buildings.bundle", "another's")]
    [InlineData("Folders/assets.models.buildings.bundle", "of another version")]
    [InlineData("Common/CommonComponents", "garbled")]
    [InlineData("contentinfo.txt", "garbled")]
    public void Damaged_content_is_installed_again(string name, string harm)
    {
        using var game = new PlayedGame(options: InstallationTests.Shipped);
        game.WaitForFrontEnd();
        var file = game.Folder[$"{Bundles}/{name}"];
        var sound = File.ReadAllBytes(file);

        game.Restart(wait: false, meanwhile: () => Harm(file, harm));
        game.Driver.Tap("Repair");
        game.WaitForFrontEnd();

        Assert.Equal(sound, File.ReadAllBytes(file));
        game.Driver.WaitFor("Building:HQ");
    }

    [Fact]
    public void Files_in_the_place_of_contents_folders_make_way()
    {
        using var game = new PlayedGame(options: InstallationTests.Shipped);
        game.WaitForFrontEnd();

        game.Restart(meanwhile: () =>
        {
            AssetManager.DeleteDirectory(game.Folder["StreamingAssets"]);
            game.Folder.Write("StreamingAssets", "mine");
            game.Folder.Write("PatchWork", "mine too");
        });

        Assert.Equal("mine", File.ReadAllText(game.Folder["StreamingAssets.old1"]));
        Assert.Equal("mine too", File.ReadAllText(game.Folder["PatchWork.old1"]));
    }

    [Fact]
    public void A_folder_that_is_deleted_under_a_running_game_costs_no_progress()
    {
        using var game = new PlayedGame(PreparedPlayers.Captain, options: InstallationTests.Shipped);
        game.WaitForFrontEnd();

        Directory.Delete(game.Folder.Path, recursive: true);
        game.Succeed(done => game.Profile.RequestProfileRename("Morag", done));
        game.Run("""
            tap "Button: Map"
            tap "Repair"
            tap "My island"
            wait for "Button: Map"
            tap "Button: Map"
            wait for "Plot:ladA"
            """);
        game.Restart();

        Assert.Equal("Morag", game.Profile.GetName());
    }

    [Fact]
    public void A_separate_server_without_the_island_is_named()
    {
        using var game = PlayedGame.Start(player => player.Holds(Commodities.Gem, Gems));
        var (file, sound, separate) = (game.Folder[Profiles], Array.Empty<byte>(), default(LocalServer));
        game.Restart(wait: false, meanwhile: () =>
        {
            sound = File.ReadAllBytes(file);
            File.Delete(file);
            separate = StartSeparateServer(game);
        });

        game.WaitUntil(() => Window.Asking, "a word about it");
        Assert.Contains("stop the server that was started separately", Window.QuestionText);
        Assert.Null(Window.LocateAnswer("New island"));
        separate!.Dispose();
        File.WriteAllBytes(file, sound);
        game.Driver.Tap("Try again");
        game.WaitForFrontEnd();

        Assert.Equal(Gems, game.Player.Commodity(Commodities.Gem));
    }

    [Fact]
    public void Another_program_that_holds_the_saved_game_is_told_from_a_server()
    {
        using var game = PlayedGame.Start(player => player.Holds(Commodities.Gem, Gems));
        Database? other = null;
        game.Restart(wait: false, meanwhile: () =>
        {
            other = new Database(game.Folder[Profiles], patience: TimeSpan.Zero);
            other.RunScript("begin immediate");
        });

        game.WaitUntil(() => Window.Asking, "a word about it");
        Assert.Contains("Another program is using the file with your progress", Window.QuestionText);
        other!.Dispose();
        game.Driver.Tap("Try again");
        game.WaitForFrontEnd();

        Assert.Equal(Gems, game.Player.Commodity(Commodities.Gem));
    }

    [Theory]
    [InlineData("Try again")]
    [InlineData("Restart")]
    public void When_a_separate_server_dies_the_game_starts_its_own(string button)
    {
        using var game = PlayedGame.Start(player => player.Holds(Commodities.Gem, Gems));
        LocalServer? separate = null;
        game.Restart(meanwhile: () => separate = StartSeparateServer(game));
        separate!.Dispose();
        using var folder = new TempFolder();
        using var others = StartOnPortOf(separate, folder.Path);

        game.Profile.RequestProfile(_ => { });
        game.WaitUntil(() => Window.LocateAnswer(button) != null, "the question");
        game.Driver.Tap(button);
        game.WaitForFrontEnd();

        game.Succeed(game.Profile.RequestProfile);
        Assert.Equal(Gems, game.Player.Commodity(Commodities.Gem));
    }

    [Theory]
    [InlineData("running", "en_US.UTF-8", "Dravon is already running.")]
    [InlineData("running", "de_DE.UTF-8", "Dravon läuft schon.")]
    [InlineData("a file", "tr_TR.UTF-8", "it cannot write there")]
    [InlineData("no display", "%%%%", "Dravon needs a screen")]
    public void A_start_that_cannot_be_ends_with_one_plain_sentence(string obstacle, string locale, string sentence)
    {
        using var folder = new TempFolder();
        File.WriteAllText(folder["a file"], "");
        using var held = obstacle == "running" ? File.Open(folder["running.lock"], FileMode.Create) : null;
        var data = obstacle == "a file" ? folder["a file"] : folder.Path;
        var program = Path.Combine(AppContext.BaseDirectory, "dravon");

        using var run = Process.Start(new ProcessStartInfo(program, ["--data", data, "--content", Repository.Content])
        {
            RedirectStandardError = true,
            Environment =
            {
                ["SDL_VIDEO_DRIVER"] = "x11", ["DISPLAY"] = ":4711", ["WAYLAND_DISPLAY"] = null,
                ["LC_ALL"] = locale, ["LANG"] = "ja_JP.UTF-8", ["LANGUAGE"] = null,
            },
        })!;
        var said = run.StandardError.ReadToEnd();
        run.WaitForExit();

        Assert.Equal(1, run.ExitCode);
        Assert.Contains(sentence, said);
        Assert.DoesNotContain("   at ", said);
    }

    static LocalServer StartSeparateServer(PlayedGame game) =>
        new(HomeServer.SettingsFor(game.Folder.Path, Repository.Content) with { Clock = new SteppedTime() });

    /// <summary>The server of another player, who was given the port as soon as it was free.</summary>
    static LocalServer StartOnPortOf(LocalServer ended, string folder)
    {
        var access = ServerAccess.CreateRandom();
        access.Url = ended.Access.Url;
        Installation.Write(folder, access);
        return new LocalServer(new ServerSettings(folder, Repository.Content), TestGame.ServerData);
    }

    static void Harm(string file, string harm)
    {
        var bytes = File.ReadAllBytes(file);
        switch (harm)
        {
            case "deleted":
                File.Delete(file);
                break;
            case "emptied":
                File.WriteAllBytes(file, []);
                break;
            case "of another form":
                File.WriteAllText(file, """{"u":"Morag","s":"1"}""");
                break;
            case "another's":
                File.Copy(Directory.GetFiles(Path.GetDirectoryName(file)!).First(other => other != file), file, true);
                break;
            case "of another version":
                var package = Path.GetDirectoryName(Path.GetDirectoryName(file))!;
                var paths = AssetManager.LoadDeployedContentPackage(package)!.AssetList.AssetInfo
                    .Where(info => file.EndsWith(info.BundlePath, StringComparison.Ordinal))
                    .Select(info => info.DestinationPath);
                File.WriteAllBytes(file, BundleFile.Pack([.. paths.Select(path => (path, bytes[..9]))]));
                break;
            case "garbled":
                File.WriteAllBytes(file, Array.ConvertAll(bytes, value => (byte)(value ^ 0x55)));
                break;
            case "cut off":
                File.WriteAllBytes(file, bytes[..(bytes.Length / 2)]);
                break;
            case "out of reach": // no rights would stop the administrator, who may be running this
                File.Delete(file);
                Directory.CreateDirectory(file);
                break;
            default:
                using (var database = new Database(file, patience: TimeSpan.Zero))
                {
                    database.Execute(harm);
                    Assert.Equal([1], database.Read("select changes()", row => row.Number(0)));
                }

                break;
        }
    }
}
