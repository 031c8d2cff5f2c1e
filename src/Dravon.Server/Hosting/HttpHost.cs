using System.Diagnostics;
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

    /// <summary>Several times what a game and its pages hold at once. Other programs may want any number.</summary>
    const int MostConnections = 32;

    const string Page = "text/html; charset=utf-8", Style = "text/css", Bytes = "application/octet-stream";

    readonly GameServer game;
    readonly Socket listener = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    readonly List<Connection> connections = [];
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
        Connection[] open;
        lock (connections)
            open = [.. connections];
        foreach (var connection in open)
        {
            connection.Close();
            connection.Thread.Join();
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
                Admit(new Connection(listener.Accept(), Serve));
            }
            catch (Exception e) when (
                e is SocketException or ObjectDisposedException or OutOfMemoryException or ThreadStartException)
            {
                // The host was disposed, or a client has gone again before its turn, or too many files or threads are open.
                closing.Wait(RestMs);
            }
        }
    }

    /// <summary>
    /// Whoever comes gets in, so that no other program can keep the player out. For it leaves who has never asked
    /// anything, or else who has been silent longest: a game comes back and asks again.
    /// </summary>
    void Admit(Connection connection)
    {
        lock (connections)
        {
            var staying = connections.FindAll(other => !other.IsClosed);
            if (staying.Count >= MostConnections)
                staying.MinBy(other => (other.HasAsked, other.Since))!.Close();
            connections.Add(connection);
        }

        try
        {
            connection.Thread.Start();
        }
        catch
        {
            Leave(connection);
            throw;
        }
    }

    void Leave(Connection connection)
    {
        connection.Close();
        lock (connections)
            connections.Remove(connection);
    }

    void Serve(Connection connection)
    {
        try
        {
            connection.Socket.NoDelay = true;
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
            Leave(connection);
        }
    }

    void AnswerAll(Connection connection)
    {
        var requests = new WebRequests(connection.Socket);
        try
        {
            while (requests.Next() is { } request)
            {
                connection.NoteRequest();
                Answer(request, connection.Socket);
            }
        }
        catch (InvalidDataException)
        {
            Send(connection.Socket, "400 Bad Request", Bytes, []);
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

    sealed class Connection
    {
        public readonly Socket Socket;
        public readonly Thread Thread;

        public Connection(Socket socket, Action<Connection> serve)
        {
            Socket = socket;
            Thread = new Thread(() => serve(this)) { IsBackground = true, Name = "Server" };
        }

        public bool IsClosed { get; private set; }

        public bool HasAsked { get; private set; }

        /// <summary>When it came, or asked last.</summary>
        public long Since { get; private set; } = Stopwatch.GetTimestamp();

        public void NoteRequest() => (HasAsked, Since) = (true, Stopwatch.GetTimestamp());

        public void Close()
        {
            IsClosed = true;
            Socket.Dispose();
        }
    }
}
