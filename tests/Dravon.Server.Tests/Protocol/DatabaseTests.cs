namespace Dravon.Server.Tests;

public sealed class DatabaseTests : IDisposable
{
    readonly TempFolder folder = new();

    public void Dispose() => folder.Dispose();

    [Fact]
    public void Values_come_back_as_they_were()
    {
        string?[] texts = [null, "", "a\0b", "Ä €", new('x', 5000)];
        byte[][] blobs = [[], [0, 255]];
        using var database = new Database(folder["ä.db"], TimeSpan.Zero);
        database.RunScript("create table kept (text text, number integer not null, bytes blob not null)");

        foreach (var text in texts)
            database.Execute("insert into kept values ($1, $2, $3)", text, int.MinValue, blobs[0]);
        database.Execute("update kept set bytes = $1 where text = $2", blobs[1], "Ä €");

        var rows = database.Read("select * from kept", row => (row.TextOrNull(0), row.Number(1), row.Bytes(2)));
        Assert.Equal(texts, rows.Select(row => row.Item1));
        Assert.All(rows, row => Assert.Equal(int.MinValue, row.Item2));
        Assert.All(rows, row => Assert.Equal(row.Item1 == "Ä €" ? blobs[1] : blobs[0], row.Item3));
    }

    [Fact]
    public void A_statement_that_failed_can_be_run_again()
    {
        using var database = new Database(folder["kept.db"], TimeSpan.Zero);
        database.RunScript("create table kept (id text primary key)");
        database.Execute("insert into kept values ($1)", "a");

        Assert.Throws<DatabaseException>(() => database.Execute("insert into kept values ($1)", "a"));

        database.Execute("insert into kept values ($1)", "b");
        Assert.Equal(["a", "b"], database.Read("select id from kept order by id", row => row.Text(0)));
        Assert.Throws<DatabaseException>(() => database.RunScript("select 1; select nothing; delete from kept"));
        Assert.Equal([2], database.Read("select count(*) from kept", row => row.Number(0)));
    }
}
