using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Dravon.Server;

/// <summary>Brings web requests to the game server. Each connection has a thread that waits and answers.</summary>
/// <remarks>
/// Only games on this machine call, over a few connections that they keep. So one thread reads, runs and answers a
/// command. A web server for thousands would hand it on several times, and each time costs as much as the command.
/// </remarks>
sealed class HttpHost : IDisposable
{
    public const int AnyPort = 0;

    const string Page = "text/html; charset=utf-8", Style = "text/css", Bytes = "application/octet-stream";

    readonly GameServer game;
    readonly Socket listener = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    readonly Dictionary<Socket, Thread> connections = [];
    readonly Thread doorman;
    readonly ManualResetEventSlim closing = new();

    /// <exception cref="SocketException">The port is taken.</exception>
    public HttpHost(GameServer game, int port)
    {
        this.game = game;
        try
        {
            listener.Bind(new IPEndPoint(IPAddress.Loopback, port));
            listener.Listen();
        }
        catch
        {
            listener.Dispose();
            throw;
        }

        Url = $"http://{listener.LocalEndPoint}/";
        doorman = new Thread(Accept) { IsBackground = true, Name = "Server" };
        doorman.Start();
    }

    public string Url { get; }

    /// <summary>Returns when no command is running any more.</summary>
    public void Dispose()
    {
        closing.Set();
        listener.Dispose();
        doorman.Join();
        KeyValuePair<Socket, Thread>[] open;
        lock (connections)
            open = [.. connections];
        foreach (var (connection, thread) in open)
        {
            connection.Dispose();
            thread.Join();
        }
    }

    static void Send(Socket connection, string status, string type, byte[] body)
    {
        var head = $"HTTP/1.1 {status}\r\nContent-Length: {body.Length}\r\nContent-Type: {type}\r\n\r\n";
        connection.Send([Encoding.ASCII.GetBytes(head), body]);
    }

    static void SendFile(Socket connection, string? file, string type = Bytes)
    {
        byte[]? bytes = null;
        try
        {
            bytes = file == null ? null : File.ReadAllBytes(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Server: {file} cannot be sent", e);
        }

        Send(connection, bytes == null ? "404 Not Found" : "200 OK", type, bytes ?? []);
    }

    void Accept()
    {
        const int RestMs = 100;
        while (!closing.IsSet)
        {
            try
            {
                var connection = listener.Accept();
                var thread = new Thread(() => Serve(connection)) { IsBackground = true, Name = "Server" };
                lock (connections)
                    connections.Add(connection, thread);
                thread.Start();
            }
            catch (Exception e) when (e is SocketException or ObjectDisposedException)
            {
                // The host was disposed, or a client has gone again before its turn, or too many files are open.
                closing.Wait(RestMs);
            }
        }
    }

    void Serve(Socket connection)
    {
        try
        {
            connection.NoDelay = true;
            AnswerAll(connection);
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // The client or the host has gone: nobody is left to tell.
        }
        catch (Exception e)
        {
            // On a thread of our own it would end the whole game. The client asks again.
            Log.Error("Server: a connection", e);
        }
        finally
        {
            connection.Dispose();
            lock (connections)
                connections.Remove(connection);
        }
    }

    void AnswerAll(Socket connection)
    {
        var requests = new WebRequests(connection);
        try
        {
            while (requests.Next() is { } request)
                Answer(request, connection);
        }
        catch (InvalidDataException)
        {
            Send(connection, "400 Bad Request", Bytes, []);
        }
    }

    void Answer(WebRequest request, Socket connection)
    {
        switch (request.Steps)
        {
            case ["TC2", ""]:
                Send(connection, "200 OK", Bytes, Encoding.ASCII.GetBytes(game.AnswerProbe()));
                break;
            case [var command, ""]:
                var message = request.Message();
                var tag = Math.Min(message.Length, Envelope.TagLength);
                Send(connection, "200 OK", Bytes, game.Answer(command, message.AsSpan(0, tag), message.AsSpan(tag)));
                break;
            case ["cdn", .. var steps]:
                SendFile(connection, game.Delivery.PatchFile(steps));
                break;
            case ["content", "offers" or "packs" or "events", .. var steps]:
                SendFile(connection, game.Delivery.Picture(steps));
                break;
            case ["pages", var name]:
                var isStyle = name.EndsWith(".css", StringComparison.Ordinal);
                SendFile(connection, game.Delivery.Page(name), isStyle ? Style : Page);
                break;
            default:
                SendFile(connection, null);
                break;
        }
    }
}
