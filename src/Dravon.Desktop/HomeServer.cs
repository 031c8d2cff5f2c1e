using Dravon.Cards;
using Dravon.Server;

namespace Dravon.Desktop;

/// <summary>
/// The game server in the player's own process. It starts beside the game, and tells the client how to reach it.
/// </summary>
public sealed class HomeServer : IDisposable
{
    readonly ServerSettings settings;
    readonly Task<LocalServer?> starting;

    /// <summary>
    /// Returns at once: the client waits for the server only when its boot first needs it, behind the splash.
    /// </summary>
    /// <param name="data">Definitions that were read before; tests share them.</param>
    public HomeServer(ServerSettings settings, GameData? data = null)
    {
        this.settings = settings;
        ServerDataManager.ServerStart = starting = Task.Run(() => Start(data));
        ServerDataManager.Access = new Lazy<ServerAccess>(FindAccess);
    }

    /// <summary>Waits until it listens. Null if this process has no server of its own.</summary>
    public LocalServer? Server => starting.GetAwaiter().GetResult();

    /// <summary>The server's files lie in a folder of their own below the player's.</summary>
    public static ServerSettings SettingsFor(string dataFolder, string contentFolder) =>
        new(Path.Combine(dataFolder, "server"), contentFolder);

    public void Dispose() => Server?.Dispose();

    LocalServer? Start(GameData? data)
    {
        try
        {
            return new LocalServer(settings, data);
        }
        catch (ProfilesInUseException)
        {
            Log.Info("A server already runs for this data folder: the game will use it.");
            return null;
        }
        catch (Exception e)
        {
            // The game then finds nobody at the address, and says so in its retry dialog.
            Log.Error("The game server could not start", e);
            return null;
        }
    }

    ServerAccess FindAccess() =>
        Server?.Access ?? Installation.Read(settings.DataFolder) ?? ServerAccess.CreateRandom();
}
