using System.Net.Sockets;

namespace Dravon.Server;

/// <summary>A game server that listens on a loopback port, with the profiles and keys of one data folder.</summary>
public sealed class LocalServer : IDisposable
{
    readonly HttpHost host;

    /// <summary>Returns when the server listens.</summary>
    /// <param name="data">Definitions that were read before; tests share them.</param>
    /// <exception cref="ProfilesInUseException">Another server has this data folder open.</exception>
    public LocalServer(ServerSettings settings, GameData? data = null)
    {
        Access = Installation.Read(settings.DataFolder) ?? ServerAccess.CreateRandom();
        Game = new GameServer(settings, Access, data ?? new GameData(settings.ContentFolder));
        try
        {
            host = Listen(Uri.TryCreate(Access.Url, UriKind.Absolute, out var kept) ? kept.Port : HttpHost.AnyPort);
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
        Log.Info($"Server: listening on {host.Url}");
    }

    /// <summary>What a client needs to reach this server.</summary>
    public ServerAccess Access { get; }

    public GameServer Game { get; }

    public void Dispose()
    {
        host?.Dispose();
        Game.Dispose();
    }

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
