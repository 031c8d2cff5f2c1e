using System.Net;
using System.Net.Sockets;

namespace Dravon.Server;

/// <summary>A game server that listens on a loopback port, with the profiles and keys of one data folder.</summary>
public sealed class LocalServer : IDisposable
{
    /// <summary>A start has other things to do first.</summary>
    static readonly TimeSpan FirstCopy = TimeSpan.FromSeconds(30), NextLook = TimeSpan.FromMinutes(10);

    readonly HttpHost host;
    readonly Timer copying;

    /// <summary>Returns when the server listens.</summary>
    /// <param name="data">Definitions that were read before; tests share them.</param>
    /// <exception cref="StorageException">The data folder cannot be used, or another program uses it.</exception>
    public LocalServer(ServerSettings settings, GameData? data = null)
    {
        Access = Installation.Read(settings.DataFolder) ?? ServerAccess.CreateRandom();
        Game = new GameServer(settings, Access, data ?? new GameData(settings.ContentFolder));
        try
        {
            host = Listen(PortIn(Access.Url));
            if (host.Url != Access.Url)
            {
                Access.Url = host.Url;
                Installation.Write(settings.DataFolder, Access);
            }
        }
        catch
        {
            Dispose();
            throw;
        }

        Game.Prepare();
        copying = new Timer(_ => Game.KeepCopy(), null, FirstCopy, NextLook);
        Log.Info($"Server: listening on {host.Url}");
    }

    /// <summary>What a client needs to reach this server.</summary>
    public ServerAccess Access { get; }

    public GameServer Game { get; }

    /// <summary>Whether another process serves this data folder: then it listens where it has said.</summary>
    public static bool RunsElsewhere(ServerSettings settings)
    {
        if (Installation.Read(settings.DataFolder) is not { } access)
            return false;

        try
        {
            using var visitor = new TcpClient($"{IPAddress.Loopback}", PortIn(access.Url));
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }

    public void Dispose()
    {
        host?.Dispose();
        copying?.DisposeAsync().AsTask().Wait(); // a copy under way is finished
        Game.Dispose();
    }

    /// <summary>The file with the address may have been written by anybody.</summary>
    static int PortIn(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var kept) && kept is { Scheme: "http", IsDefaultPort: false, Port: > 0 }
            ? kept.Port
            : HttpHost.AnyPort;

    HttpHost Listen(int port)
    {
        try
        {
            return new HttpHost(Game, port);
        }
        catch (SocketException) when (port != HttpHost.AnyPort)
        {
            Log.Info($"Server: port {port} is taken, so we move to another");
            return new HttpHost(Game, HttpHost.AnyPort);
        }
    }
}
