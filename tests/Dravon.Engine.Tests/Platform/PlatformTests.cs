/*
 * Runs web calls, links, logs and the data folder against a headless loop whose content is a
 * temporary folder. Most web tests play the server themselves with a raw TCP listener on a
 * loopback port that the system picks, so they decide the bytes of the answer. A call counts as
 * done only after a loop step, so the tests step the loop before they judge the outcome.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Dravon.Engine.Tests;

public sealed class PlatformTests : IDisposable
{
    readonly TempFolder folder = new();
    readonly LoopSession loop;

    public PlatformTests() => loop = GameLoop.Headless(new() { Content = [folder.Path] });

    public void Dispose()
    {
        // The loop goes first, because the folder is its content and should not vanish under a
        // running loop.
        loop.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void What_still_works_for_an_ended_run_does_not_take_the_next_one_away_from_its_folder()
    {
        // The test ends the constructor's loop itself, so Dispose will end it a second time, and
        // LoopSession has to bear that.
        loop.Dispose();
        // For 300 ms this task keeps asking for the data folder, while the test thread starts and
        // ends one run after another.
        var late = Task.Run(() =>
        {
            for (var clock = Stopwatch.StartNew(); clock.ElapsedMilliseconds < 300;)
                _ = Files.Data;
        }, TestContext.Current.CancellationToken);

        HashSet<string> seen = [];
        do
        {
            using var next = GameLoop.Headless(new() { DataFolder = folder.Path });
            seen.Add(Files.Data);
        }
        while (!late.IsCompleted);

        // A single path means that each run saw the folder it was given. Had a late read settled
        // another folder for a run, the set would hold a second path.
        Assert.Equal([folder.Path], seen);
    }

    /// <summary>
    /// The body is always the two letters "hi". A length of 2 fits it, while 9 promises seven bytes
    /// that never come, so the call must fail with an empty text. The error "" in that row accepts
    /// whatever message comes, since every string starts with it.
    /// </summary>
    [Theory]
    [InlineData("200 OK", 2, null)]
    [InlineData("503 Busy", 2, "503 Busy")]
    [InlineData("200 OK", 9, "")] // the line drops before all has come
    public async Task A_call_sends_the_address_as_it_is_and_ends_by_the_next_step(
        string status, int length, string? error)
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        // Serve blocks until a client connects, so it needs a thread of its own while the test
        // steps the loop.
        var request = Task.Run(() => Serve(server, $"HTTP/1.1 {status}\r\nContent-Length: {length}\r\n\r\nhi"));
        // The dots, %7E, the lower-case %2f and the bar are what System.Uri may rewrite; the
        // request line read by the server must still hold them letter for letter.
        using var call =
            WebCall.Post($"http://{server.LocalEndpoint}/a/../%7Eb?c=%2f|d", new WebPart("data", [1, 2, 3]));
        loop.Step();

        Assert.True(call.Done);
        Assert.Equal(error == null, call.Error == null);
        Assert.StartsWith(error ?? "", call.Error ?? "");
        Assert.Equal(length == 2 ? "hi" : "", call.Text);
        Assert.StartsWith("POST /a/../%7Eb?c=%2f|d HTTP", await request);
        Assert.Contains("filename=data.dat", await request);
    }

    [Fact]
    public async Task Calls_to_this_machine_share_a_connection_until_the_other_side_ends_it()
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        List<int> callsOf = [];
        // The server answers two calls on the first connection, closes it, and answers one on the
        // second. Each answer notes how many calls its connection was meant for, hence 2, 2, 1.
        var serving = Task.Run(() =>
        {
            foreach (var calls in (int[])[2, 1])
            {
                using var line = server.AcceptSocket();
                for (var call = 0; call < calls; call++)
                {
                    // Receive gives 0 once the client has closed the line, so a 0 in the list
                    // betrays a call that did not reuse the connection.
                    callsOf.Add(line.Receive(new byte[4096]) > 0 ? calls : 0);
                    line.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\ncontent-length: 1\r\n\r\n{calls}"));
                }
            }
        }, TestContext.Current.CancellationToken);

        for (var call = 0; call < 3; call++)
        {
            using var answer = WebCall.Get($"http://{server.LocalEndpoint}/");
            loop.Step();
            Assert.Null(answer.Error);
            // After the second answer the server closes its end. The pause lets that reach the
            // client, so the third call meets an ended connection and must open a new one.
            if (call == 1)
                await Task.Delay(100, TestContext.Current.CancellationToken); // the farewell is on its way
        }

        await serving;
        Assert.Equal([2, 2, 1], callsOf);
    }

    /// <summary>
    /// In turn: no answer at all, no length, a negative length, a huge length with nothing behind
    /// it, and nine bytes promised where seven come.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("HTTP/1.1 200 OK\r\n\r\nno length")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: -1\r\n\r\n")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 2000000000\r\n\r\n")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\ncut off")]
    public async Task A_broken_answer_from_this_machine_fails_as_a_value(string answer)
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        using var call = WebCall.Get($"http://{server.LocalEndpoint}/");
        using (var line = await server.AcceptSocketAsync(TestContext.Current.CancellationToken))
        {
            // The request is read before the socket closes, since closing with unread bytes can
            // reset the connection and lose the answer.
            line.Receive(new byte[4096]);
            line.Send(Encoding.ASCII.GetBytes(answer));
        }

        loop.Step();

        Assert.True(call is { Error.Length: > 0, Bytes: [] });
    }

    [Fact]
    public void A_call_takes_a_step_however_fast_its_answer_is()
    {
        using var call = WebCall.Get($"file://{folder.Write("list.txt", "one")}");
        // The text arrives without a step, which shows that the reading is over while Done still
        // waits for the loop.
        SpinWait.SpinUntil(() => call.Text == "one");

        Assert.False(call.Done);
        loop.Step();
        Assert.True(call.Done);
    }

    [Fact]
    public void A_call_reads_files_and_the_package_and_fails_as_a_value()
    {
        // The space, percent sign and hash would change meaning if the address were unescaped or
        // split like a web address; both forms below must find the file by its literal name.
        var file = folder.Write("50% #1/list.txt", "one");
        WebCall[] calls =
        [
            WebCall.Get($"file://{file}"), WebCall.Get("jar:file:///game!/assets/50% #1/list.txt"),
            WebCall.Get($"file://{file}.gone"), WebCall.Get("no address"),
        ];
        loop.Step();

        Assert.Equal([("one", true), ("one", true), ("", false), ("", false)],
            calls.Select(call => (call.Text, call.Error == null)));
    }

    [Theory]
    [InlineData("https://example.org/help", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("calc.exe", false)]
    public async Task Only_web_addresses_are_opened(string address, bool opened) =>
        Assert.Equal(opened, await Window.OpenLink(address));

    [Fact]
    public void The_log_keeps_the_run_before_and_a_crash_report_tells_what_led_to_it()
    {
        // The first log is closed before the second opens in the same folder, and opening the
        // second is what moves "first run" to log-previous.txt.
        using (new LogFile(folder.Path))
            Log.Info("first run");

        using var file = new LogFile(folder.Path);
        Log.Note("stage", "loading the island");
        for (var i = 0; i < 600; i++)
            Log.Info($"line {i}.");
        var report = File.ReadAllText(file.ReportCrash(new InvalidOperationException("it broke"))!);

        Assert.Contains("first run", File.ReadAllText(folder["log-previous.txt"]));
        Assert.All(["it broke", "stage: loading the island", "line 100.", Machine.System],
            part => Assert.Contains(part, report));
        Assert.DoesNotContain("line 99.", report);
        Assert.True(Machine.MemoryMb > 0 && Machine.Version.Length > 0 && Machine.Language.Length is 0 or 2 or 3);
    }

    /// <summary>
    /// Answers one connection and returns the request as text. A request may come in several
    /// pieces, so it reads until the closing "--" of the multipart body or until the client hangs
    /// up. Latin1 turns each byte into one character, so binary parts pass unharmed. Leaving the
    /// method closes the line, which is how a reply comes to be cut short.
    /// </summary>
    static string Serve(TcpListener server, string reply)
    {
        using var line = server.AcceptSocket();
        var (request, block) = ("", new byte[4096]);
        while (!request.EndsWith("--\r\n", StringComparison.Ordinal) && line.Receive(block) is > 0 and var got)
            request += Encoding.Latin1.GetString(block, 0, got);
        line.Send(Encoding.Latin1.GetBytes(reply));
        return request;
    }
}
