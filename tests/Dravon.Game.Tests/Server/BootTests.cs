/*
 * Starts the client again and again against a test server and checks what lasts from one boot to
 * the next: the profile, the cached data files, a running upgrade and the identity file. Most
 * tests let ConnectedGame boot, change something on disk or in the game, boot or restart once more
 * and then compare ids, cards or file contents. Those with boot: false use only the transport's
 * file methods.
 */
using System.Text;
using static Dravon.ServerDataManager;

namespace Dravon.Game.Tests;

public sealed class BootTests
{
    const string IdentityFile = "VUX_ExternalProduction5_UID.json";

    [Fact]
    public void A_first_start_makes_a_profile_and_a_second_logs_into_it_without_a_download()
    {
        using var log = new LogWatch();
        using var game = new ConnectedGame();
        game.FetchPostBoot();
        game.Succeed(done => game.Profile.RequestProfileRename("Zoë", done));
        var (id, cards) = (game.Profile.GetUID(), game.Profile.GetCards().Count);
        // Noted before the restart: a file that is written again gets a new time, so equal lists
        // afterwards show that the cache was only read.
        var written = CacheTimes(game);

        game.Restart(TimeSpan.FromHours(1));

        Assert.Equal(
            (id, cards, "Zoë"), (game.Profile.GetUID(), game.Profile.GetCards().Count, game.Profile.GetName()));
        // These are two different counts: 33 files are listed for the boot and loaded by it, while
        // 39 is the number of cache files that lay in the folder before the restart.
        Assert.Equal((33, 33), (game.Profile.BootFileCount(), game.Transport.LoadedDataFiles));
        Assert.Equal(39, written.Count);
        Assert.Equal(written, CacheTimes(game));
        Assert.True(game.Profile.SafeToRequest());
        Assert.Empty(log.Problems);
    }

    [Fact]
    public void An_upgrade_started_before_a_restart_ends_on_time_on_both_sides_without_a_request()
    {
        using var game = new ConnectedGame();
        // The IID is kept because the FID changes with the level, from buildingHQ_1 to
        // buildingHQ_2. The card is looked up anew each time, since a restart brings new cards.
        var hq = game.Profile.GetCards().Single(card => card.FID == "buildingHQ_1").IID;
        MetaCard Headquarters() => ProfileManager.FindIntIDInList(game.Profile.GetCards(), hq)!;
        game.Succeed(done => game.Profile.RequestLevelUp(hq, 1, immediate: false, done));
        game.Restart();

        // Stops half a second before the end, where the old level must still stand. The 40 steps
        // then cross the end.
        game.Pass(Headquarters().LevelUpTime!.SpanToServer() - TimeSpan.FromSeconds(0.5));
        var version = ProfileManager.CardsVersion;
        Assert.Equal("buildingHQ_1", Headquarters().FID);
        game.Loop.Step(40);

        // The client's own result is kept as JSON. One new cards version and an empty queue show
        // that it finished the upgrade alone; after the restart the card comes from the server and
        // must read the same.
        var onDevice = WireJson.Write(Headquarters());
        Assert.Equal(("buildingHQ_2", version + 1, 0),
            (Headquarters().FID, ProfileManager.CardsVersion, game.Transport.RequestsInQueue));
        game.Restart();
        Assert.Equal(onDevice, WireJson.Write(Headquarters()));
    }

    [Fact]
    public void A_damaged_cache_file_is_fetched_again_and_a_loader_that_fails_fails_the_boot()
    {
        using var game = new ConnectedGame();
        // The text is not valid JSON, so the boot passes only if the file is replaced.
        game.Folder.Write("VIP.JSON", "sixteen letters.");
        Assert.True(game.Boot());

        // Adds a loader whose callback reads the file as a number. That throws, and the error has
        // to come out as a failed boot with MalformedData instead of being swallowed.
        game.Profile.AddServerFileGroup(
            "Boot2", [new(() => 1, () => game.Transport.RequestDataFile("VIP.JSON", Fail))]);

        Assert.False(game.Boot());
        Assert.Equal(ServerErrorType.MalformedData, game.Transport.GetErrorType());

        static void Fail(string text) => Json.Read<int>(text);
    }

    [Theory]
    [InlineData(3)]
    [InlineData(9)] // in the middle of the login
    [InlineData(12)]
    public void A_boot_that_was_abandoned_does_not_disturb_the_next(int steps)
    {
        using var game = new ConnectedGame();
        using var log = new LogWatch();
        game.BeginBoot();
        // Leaves the first boot hanging after so many steps; the next one begins while answers to
        // the old one may still come.
        game.Loop.Step(steps);

        Assert.True(game.Boot());

        game.Succeed(game.Profile.RequestServerTime);
        Assert.Empty(log.Problems);
    }

    [Fact]
    public void A_file_name_cannot_lead_out_of_the_data_folder()
    {
        using var game = new ConnectedGame(boot: false);
        game.Profile.ClearCards();

        // The name starts like a normal one, but its ".." parts climb out of the folder. It has to
        // be refused by an exception.
        Assert.Throws<InvalidDataException>(() => game.Transport.SaveDataFile("Text_/../../x.JSON", [1]));
    }

    [Fact]
    public void The_identity_is_locked_at_rest_and_can_be_backed_up()
    {
        using var game = new ConnectedGame(boot: false);
        game.Profile.ClearCards();
        // Nothing has been backed up yet, so there is nothing to restore. After the backup, the
        // deleted file must come back with the same id and secret.
        Assert.False(game.Transport.RestoreUIDFile());
        game.Transport.SaveUID("p000000000000001", "hidden");
        game.Transport.BackupUIDFile();

        Assert.True(game.Transport.DeleteUIDFile());
        Assert.True(game.Transport.RestoreUIDFile());
        game.Transport.LoadUID(out var id, out var secret);

        Assert.Equal(("p000000000000001", "hidden"), (id.ID, secret.ID));
        // Latin1 turns each byte into one character, so a binary file can be searched for the
        // plain secret.
        Assert.DoesNotContain("hidden", File.ReadAllText(game.Folder[IdentityFile], Encoding.Latin1));
    }

    /// <summary>
    /// ID and SECRET are replaced by the real values. Only the first row has both, so the game
    /// keeps that profile and leaves the file as it is. The others lack the secret, have an id of
    /// the wrong form or are no JSON: a new profile is made and the old text moves to ".old1".
    /// </summary>
    [Theory]
    [InlineData("""{"u":"ID","s":"SECRET"}""", true)]
    [InlineData("""{"u":"ID"}""", false)]
    [InlineData("""{"u":"Morag","s":"SECRET"}""", false)]
    [InlineData("torn", false)]
    public void An_identity_that_cannot_be_read_is_kept_beside_the_new_one(string content, bool readable)
    {
        using var game = new ConnectedGame();
        game.Transport.LoadUID(out var id, out var secret);
        content = content.Replace("ID", id).Replace("SECRET", secret);
        var file = game.Folder.Write(IdentityFile, content);

        Assert.True(game.Boot());

        Assert.Equal(readable, game.Profile.GetUID() == id);
        Assert.Equal(content, File.ReadAllText(readable ? file : file + ".old1"));
    }

    [Fact]
    public void A_new_profile_never_overwrites_the_identity_of_another()
    {
        using var game = new ConnectedGame();
        var first = File.ReadAllBytes(game.Folder[IdentityFile]);

        // Saves a different id over an existing identity; the earlier file must survive byte for
        // byte under ".old1".
        game.Transport.SaveUID("p000000000000002", "other");

        Assert.Equal(first, File.ReadAllBytes(game.Folder[IdentityFile + ".old1"]));
    }

    /// <summary>
    /// Sorted by name because the system promises no order of files, and the lists are compared
    /// item by item.
    /// </summary>
    static List<(string, DateTime)> CacheTimes(ConnectedGame game) =>
    [
        .. Directory.GetFiles(game.Folder.Path, "*.JSON").Order()
            .Select(file => (file, File.GetLastWriteTimeUtc(file))),
    ];
}
