namespace Dravon.Server.Tests;

/// <summary>
/// The real server with the game's data, in a folder of its own, without HTTP and with a clock to set.
/// </summary>
sealed class TestServer : IDisposable
{
    static readonly Lazy<GameData> SharedData = new(() => new GameData(Repository.Content));

    readonly TempFolder folder = new();

    public TestServer(bool debugCommands = true, StaffRule staff = default)
    {
        Settings = new ServerSettings(folder.Path, Repository.Content)
        {
            Clock = Clock,
            DebugCommands = debugCommands,
            Staff = staff,
        };
        Access.Url = "http://127.0.0.1:1/";
        Game = new GameServer(Settings, Access, Data);
    }

    public static GameData Data => SharedData.Value;

    public TestClock Clock { get; } = new();

    public ServerSettings Settings { get; }

    public ServerAccess Access { get; } = ServerAccess.CreateRandom();

    public GameServer Game { get; private set; }

    /// <summary>Only what was stored is there afterwards.</summary>
    public void Restart()
    {
        Game.Dispose();
        Game = new GameServer(Settings, Access, Data);
    }

    /// <summary>Sends a body as it is, with no care for sessions and nonces.</summary>
    public TestReply Send(string command, object body) => SendBytes(command, Json.WriteUtf8(body));

    public TestReply SendBytes(string command, byte[] body)
    {
        using var envelope = new Envelope(Access);
        var message = envelope.Encrypt(body);
        return Open(Game.Answer(command, message.AsSpan(^Envelope.TagLength), message.AsSpan(..^Envelope.TagLength)));
    }

    public TestReply Open(byte[] reply)
    {
        using var envelope = new Envelope(Access);
        return new TestReply(
            LZ4Ash.Unpack(envelope.Open(reply.AsSpan(^Envelope.TagLength), reply.AsSpan(..^Envelope.TagLength)))!);
    }

    public void Dispose()
    {
        Game.Dispose();
        folder.Dispose();
    }
}
