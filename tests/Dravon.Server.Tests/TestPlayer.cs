namespace Dravon.Server.Tests;

/// <summary>A new player who is logged in to a <see cref="TestServer"/> and sends commands as a client would.</summary>
sealed class TestPlayer : IDisposable
{
    readonly bool ownsServer;

    /// <param name="server">One that other players use too; without it the player gets a server of their own.</param>
    public TestPlayer(TestServer? server = null, string account = "")
    {
        ownsServer = server == null;
        Server = server ?? new TestServer();
        var answer = Server.Send("CreateProfile", new { sessionID = "NewUser", strs = LoginTexts(account) }).Lists;
        (ID, SessionID, Secret, Nonce) = (answer.Strs![0], answer.Strs[1], answer.Strs[2], answer.Ints![0]);
        Edit(profile => profile.Seed(1));
    }

    public TestServer Server { get; }

    public TestClock Clock => Server.Clock;

    public string ID { get; }

    public string Secret { get; }

    public string SessionID { get; private set; }

    public int Nonce { get; private set; }

    /// <summary>Copies of the stored cards. Timers are settled by the next command, not by looking.</summary>
    public List<MetaCard> Cards => Read(profile => profile.Cards.Select(card => new MetaCard(card)).ToList());

    public static string[] LoginTexts(string account) => ["G_WW4301", "", "test", "GB", account, "G"];

    /// <summary>A copy of the first stored card of this definition.</summary>
    public MetaCard Card(string friendlyID) => Cards.First(card => card.FID == friendlyID);

    public int Amount(string commodity) => Read(profile => profile.FindByFID(commodity)?.Value ?? 0);

    /// <summary>Sets the stored profile up for a test.</summary>
    public void Edit(Action<PlayerProfile> edit) => Server.Game.Edit(ID, edit);

    public T Read<T>(Func<PlayerProfile, T> read)
    {
        T result = default!;
        Edit(profile => result = read(profile));
        return result;
    }

    public TestReply Send(string command, string[]? strs = null, int[]? ints = null, MetaID[]? ids = null)
    {
        var reply = Server.Send(command, new { nonce = Nonce, sessionID = SessionID, strs, ints, UIDs = ids });
        if (reply.Nonce is { } next && !command.EndsWith('Q'))
            Nonce = next;
        return reply;
    }

    public TestReply LogIn(string account = "")
    {
        var reply = Server.Send("LogIn", new { sessionID = ID, strs = LoginTexts(account), UIDs = new[] { Secret } });
        if (reply.Error == null)
            (SessionID, Nonce) = (reply.Lists.Strs![0], reply.Lists.Ints![0]);
        return reply;
    }

    public void Dispose()
    {
        if (ownsServer)
            Server.Dispose();
    }
}
