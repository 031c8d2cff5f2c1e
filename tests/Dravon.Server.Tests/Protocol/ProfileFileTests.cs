namespace Dravon.Server.Tests;

/// <summary>Others copy, replace and delete the profiles' file at any time. The player keeps one state of it whole.</summary>
public sealed class ProfileFileTests : IDisposable
{
    const string Player = "p00000000000000f", Journal = "-wal";

    readonly TempFolder folder = new();

    public void Dispose() => folder.Dispose();

    [Theory]
    [InlineData(1, "a crash", "later")]
    [InlineData(600, "a crash", "later")] // the journal has been worked into the file meanwhile
    [InlineData(1, "a crash, then the copy", "early")]
    [InlineData(600, "a crash, then the copy", "early")]
    [InlineData(1, "a crash, then the copy, played on", "early")]
    [InlineData(2, "a crash after the journal was deleted", "later")]
    [InlineData(1, "the copy in play", "later")]
    [InlineData(600, "the copy in play", "later")]
    [InlineData(1, "the copy written over it in play", "later")]
    [InlineData(600, "the copy written over it in play", "later")]
    [InlineData(1, "nothing in play", "later")]
    public void One_state_is_opened_whole(int saves, string left, string expected)
    {
        var (file, isCopyBack) = (folder["profiles.db"], left.StartsWith("a crash, then", StringComparison.Ordinal));
        using (var store = Open(file))
            Play("early", 1, store);
        File.Copy(file, folder["copy"]);
        var played = Open(file);
        Play("later", saves, played);
        if (left == "a crash, then the copy, played on")
        {
            using var copy = Open(folder["copy"]);
            Play("early", 2, copy);
        }
        else if (left == "a crash after the journal was deleted")
        {
            File.Delete(file + Journal);
            Play("later", 2, played);
        }

        if (left.StartsWith("a crash", StringComparison.Ordinal))
        {
            var crashed = folder["crashed.db"];
            File.Copy(isCopyBack ? folder["copy"] : file, crashed);
            File.Copy(file + Journal, crashed + Journal);
            played.Dispose();
            file = crashed;
        }
        else if (left == "the copy written over it in play")
        {
            File.WriteAllBytes(file, File.ReadAllBytes(folder["copy"]));
            File.SetLastWriteTimeUtc(file, new DateTime(2026, 1, 2, 0, 0, 0, DateTimeKind.Utc));
            Play("later", 1, played);
            played.Dispose();
        }
        else
        {
            File.Delete(file);
            if (left == "the copy in play")
                File.Move(folder["copy"], file);
            Play("later", 1, played);
            played.Dispose();
        }

        using (var reopened = Open(file))
            Assert.Equal(expected, reopened.Find(Player)!.Record.Name!);
        Assert.Equal(isCopyBack, File.Exists(file + ".journal1"));
        if (left.StartsWith("the copy", StringComparison.Ordinal))
        {
            using var found = Open(file + ".found1");
            Assert.Equal("early", found.Find(Player)!.Record.Name!);
        }
    }

    [Fact]
    public void Another_programs_database_counts_as_damaged()
    {
        using (var database = new Database(folder["profiles.db"], patience: TimeSpan.Zero))
            database.Execute("create table profiles (id)");

        using var store = Open(folder["profiles.db"]);
        var failure = Assert.Throws<DatabaseException>(() => store.Find(Player));
        Assert.Equal(StorageFault.Damaged, store.File.TroubleIn(failure)!.Fault);
    }

    static ProfileStore Open(string file) => new(file, TestServer.Data);

    static void Play(string name, int saves, ProfileStore store)
    {
        var profile = store.Find(Player) ?? store.Create(Player, new DateTime(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc));
        for (var i = saves; i > 0; i--)
        {
            profile.Record.Name = new MetaUTF8String(i == 1 ? name : $"{i}");
            store.Save(profile, profile.FindChanges());
        }
    }
}
