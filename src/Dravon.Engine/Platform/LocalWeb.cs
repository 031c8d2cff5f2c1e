using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Dravon.Engine;

/// <summary>Asks web servers on this machine, over connections that it keeps.</summary>
/// <remarks>
/// The thread that asks also waits for the answer. The class library's client hands each call on to others, which takes
/// as long as the answer itself, and its first call held up the start by a tenth of a second.
/// </remarks>
static class LocalWeb
{
    const int LongestHead = 16 << 10;

    static readonly ConcurrentBag<(IPEndPoint Server, Socket Line)> Idle = [];

    public static bool Reaches(Uri address) => address is { IsLoopback: true, Scheme: "http" };

    /// <param name="headers">Whole lines.</param>
    /// <param name="progress">Is told the share of the answer that has come.</param>
    /// <returns>The status, such as "200 OK", and the body.</returns>
    /// <exception cref="SocketException">Nobody answers, or no more.</exception>
    /// <exception cref="IOException">The answer is cut off, or does not name its length.</exception>
    public static (string Status, byte[] Body) Ask(
        string method, Uri address, string headers, byte[] body, Action<float>? progress, CancellationToken cancel)
    {
        var server = new IPEndPoint(
            IPAddress.TryParse(address.DnsSafeHost, out var ip) ? ip : IPAddress.Loopback, address.Port);
        var line = Connect(server);
        try
        {
            (string, byte[]) answer;
            using (cancel.Register(line.Dispose))
            {
                var head = $"{method} {address.PathAndQuery} HTTP/1.1\r\nHost: {address.Authority}\r\n{headers}\r\n";
                line.Send([.. Encoding.ASCII.GetBytes(head), .. body]);
                answer = Receive(line, progress);
            }

            cancel.ThrowIfCancellationRequested();
            Idle.Add((server, line));
            return answer;
        }
        catch
        {
            line.Dispose();
            throw;
        }
    }

    static Socket Connect(IPEndPoint server)
    {
        while (Idle.TryTake(out var kept))
        {
            // Nothing is due on it: what can be read is the other side's farewell.
            if (kept.Server.Equals(server) && !kept.Line.Poll(0, SelectMode.SelectRead))
                return kept.Line;

            kept.Line.Dispose();
        }

        var silenceMs = (int)WebCall.LongestSilence.TotalMilliseconds;
        var line = new Socket(server.AddressFamily, SocketType.Stream, ProtocolType.Tcp)
        {
            NoDelay = true,
            ReceiveTimeout = silenceMs,
            SendTimeout = silenceMs,
        };
        try
        {
            line.Connect(server);
            return line;
        }
        catch
        {
            line.Dispose();
            throw;
        }
    }

    static (string Status, byte[] Body) Receive(Socket line, Action<float>? progress)
    {
        Span<byte> block = stackalloc byte[LongestHead];
        int filled = 0, headLength;
        while ((headLength = block[..filled].IndexOf("\r\n\r\n"u8)) < 0)
            filled += ReceiveSome(line, block[filled..]);

        var head = Encoding.ASCII.GetString(block[..headLength]).Split("\r\n");
        var body = new byte[LengthIn(head)];
        var begun = block[(headLength + 4)..filled];
        begun[..Math.Min(begun.Length, body.Length)].CopyTo(body);
        for (var got = begun.Length; got < body.Length; progress?.Invoke((float)got / body.Length))
            got += ReceiveSome(line, body.AsSpan(got));

        return (head[0][(head[0].IndexOf(' ') + 1)..], body);
    }

    static int ReceiveSome(Socket line, Span<byte> room) =>
        line.Receive(room) is > 0 and var got ? got : throw new IOException("The answer was cut off.");

    static int LengthIn(string[] head)
    {
        const string Length = "Content-Length:";
        foreach (var line in head)
        {
            if (line.StartsWith(Length, StringComparison.OrdinalIgnoreCase)
                && int.TryParse(line.AsSpan(Length.Length), out var length) && length is >= 0 and <= WebCall.MostBytes)
                return length;
        }

        throw new IOException("The answer does not name its length, or is too long.");
    }
}
