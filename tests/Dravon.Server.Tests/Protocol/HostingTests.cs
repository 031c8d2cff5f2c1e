using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Dravon.Server.Tests;

public sealed class HostingTests : IDisposable
{
    readonly TempFolder folder = new();

    ServerSettings Settings => new(folder.Path, Repository.Content);

    public void Dispose() => folder.Dispose();

    [Fact]
    public void Port_and_keys_are_kept_and_only_a_taken_port_is_changed()
    {
        var first = StartAndStop();
        var second = StartAndStop();
        using var squatter = new TcpListener(IPAddress.Loopback, new Uri(first.Url).Port);
        squatter.Start();
        var third = StartAndStop();

        Assert.Equal(first.Url, second.Url);
        Assert.NotEqual(first.Url, third.Url);
        Assert.Equal(first.D3, third.D3);
        Assert.Equal(third.Url, Installation.Read(folder.Path)!.Url);
    }

    [Theory]
    [InlineData("http://127.0.0.1/")]
    [InlineData("here://127.0.0.1")]
    [InlineData("http://127.0.0.1:0/")]
    public void An_address_without_a_port_is_replaced(string url)
    {
        var access = StartAndStop();
        access.Url = url;
        Installation.Write(folder.Path, access);

        Assert.True(new Uri(StartAndStop().Url).Port > 1023);
    }

    [Fact]
    public void A_second_server_cannot_open_the_same_profiles()
    {
        using var first = new LocalServer(Settings, TestServer.Data);

        var refusal = Assert.Throws<StorageException>(() => new LocalServer(Settings, TestServer.Data));
        Assert.Equal(StorageFault.InUse, refusal.Fault);
    }

    [Fact]
    public void Requests_are_answered_one_by_one_however_they_arrive()
    {
        using var server = new LocalServer(Settings, TestServer.Data);
        using var client = new TcpClient("127.0.0.1", new Uri(server.Access.Url).Port) { NoDelay = true };
        var answers = new StreamReader(client.GetStream(), Encoding.Latin1); // a byte is a letter

        Send("GET /TC2/ HTTP/1.1\r\nHo");
        Send("st: x\r\n\r\nGET /nowhere HTTP/1.1\r\n\r\nPOST /Time/ HTTP/1.1\r\ncontent-length: 7\r\n\r\nnothing");
        Assert.Equal(server.Game.AnswerProbe().Split('|')[0], Answer("200 OK").Split('|')[0]);
        Assert.Equal("", Answer("404 Not Found"));
        Assert.NotEqual("", Answer("200 OK")); // a sealed error
        Send("GET ../secret HTTP/1.1\r\n\r\n");
        Answer("400 Bad Request");
        Assert.Null(answers.ReadLine());

        void Send(string text) => client.GetStream().Write(Encoding.ASCII.GetBytes(text));

        string Answer(string status)
        {
            Assert.Equal($"HTTP/1.1 {status}", answers.ReadLine());
            var length = int.Parse(answers.ReadLine()!.Split(' ')[1]);
            while (answers.ReadLine() != "")
            {
            }

            var body = new char[length];
            answers.ReadBlock(body);
            return new string(body);
        }
    }

    [Fact]
    public async Task An_answer_that_fails_ends_its_connection_and_not_the_program()
    {
        var (clock, cancel) = (new FailingClock(), TestContext.Current.CancellationToken);
        using var server = new LocalServer(Settings with { Clock = clock }, TestServer.Data);
        using var client = new HttpClient { BaseAddress = new(server.Access.Url) };

        clock.Fails = true;
        await Assert.ThrowsAsync<HttpRequestException>(() => client.GetStringAsync("TC2/", cancel));
        clock.Fails = false;
        Assert.NotEqual("", await client.GetStringAsync("TC2/", cancel));
    }

    [Fact]
    public void However_many_others_hold_connections_the_player_gets_through()
    {
        using var server = new LocalServer(Settings, TestServer.Data);
        var port = new Uri(server.Access.Url).Port;
        using var player = new TcpClient("127.0.0.1", port);
        AssertAnswered(player);

        var others = Enumerable.Range(0, 300).Select(_ => new TcpClient("127.0.0.1", port)).ToList();
        foreach (var other in others)
            other.GetStream().Write("POST /Time/ HTTP/1.1\r\nContent-Length: 1000000\r\n\r\n"u8);

        AssertAnswered(player);
        using var newcomer = new TcpClient("127.0.0.1", port);
        AssertAnswered(newcomer);
        Assert.True(others.Count(other => other.Client.Poll(0, SelectMode.SelectRead)) > 200); // they were sent away
        others.ForEach(other => other.Dispose());

        static void AssertAnswered(TcpClient client)
        {
            client.GetStream().Write("GET /TC2/ HTTP/1.1\r\n\r\n"u8);
            Assert.True(client.GetStream().Read(new byte[1000]) > 0);
        }
    }

    [Theory]
    [InlineData("GET / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n")]
    [InlineData("POST /Time/ HTTP/1.1\r\nContent-Length: 2000000\r\n\r\n")]
    [InlineData("POST /Time/ HTTP/1.1\r\nContent-Length: -1\r\n\r\n")]
    [InlineData("\0\0\r\n\r\n")]
    public void What_is_no_request_of_ours_ends_the_connection(string text)
    {
        using var server = new LocalServer(Settings, TestServer.Data);
        using var client = new TcpClient("127.0.0.1", new Uri(server.Access.Url).Port);

        client.GetStream().Write(Encoding.ASCII.GetBytes(text));

        Assert.StartsWith("HTTP/1.1 400", new StreamReader(client.GetStream()).ReadToEnd());
    }

    ServerAccess StartAndStop()
    {
        using var server = new LocalServer(Settings, TestServer.Data);
        return server.Access;
    }

    sealed class FailingClock : TimeProvider
    {
        public volatile bool Fails;

        public override DateTimeOffset GetUtcNow() => Fails ? throw new InvalidOperationException() : base.GetUtcNow();
    }
}
