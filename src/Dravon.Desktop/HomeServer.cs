using Dravon.Cards;
using Dravon.Server;

namespace Dravon.Desktop;

/// <summary>
/// The game server in the player's own process. It starts beside the game, and tells the client how to reach it.
/// </summary>
public sealed class HomeServer : IHomeServer, IDisposable
{
    readonly ServerSettings settings;
    readonly GameData? data;
    readonly ProfileCopies copies;
    Task<LocalServer?> starting;
    StorageException? startTrouble;

    /// <summary>
    /// Returns at once: the client waits for the server only when its boot first needs it, behind the splash.
    /// </summary>
    /// <param name="data">Definitions that were read before; tests share them.</param>
    public HomeServer(ServerSettings settings, GameData? data = null)
    {
        (this.settings, this.data, copies) = (settings, data, new ProfileCopies(settings));
        starting = Begin(first: null);
        SafeKeeping.HomeServer = this;
    }

    /// <summary>Waits until it listens. Null if this process has no server of its own.</summary>
    public LocalServer? Server => starting.GetAwaiter().GetResult();

    public StorageException? Trouble => Server is { } server ? server.Game.Trouble : startTrouble;

    public bool IsRunning => Server != null;

    /// <summary>The server's files lie in a folder of their own below the player's.</summary>
    public static ServerSettings SettingsFor(string dataFolder, string contentFolder) =>
        new(Path.Combine(dataFolder, "server"), contentFolder);

    public void Revive()
    {
        if (!IsRunning || Trouble != null)
            Restart(first: null);
    }

    public void StartAnew() => Restart(copies.BeginAnew);

    public DateTime? FindCopy(string profileID) =>
        copies.FindSound(profileID, data ?? new GameData(settings.ContentFolder));

    public void GoBackTo(DateTime day) => Restart(() => copies.PutBack(day));

    public string? FindLockedProfile(string profileID, string secret) =>
        Server?.Game.FindLockedProfile(profileID, secret);

    public string Reclaim(string profileID) => Server!.Game.Reclaim(profileID);

    public void Dispose()
    {
        Server?.Dispose();
        if (SafeKeeping.HomeServer == this)
            SafeKeeping.HomeServer = null;
    }

    /// <param name="first">What to do while no server has the files.</param>
    void Restart(Action? first)
    {
        Server?.Dispose();
        starting = Begin(first);
        starting.Wait();
    }

    Task<LocalServer?> Begin(Action? first)
    {
        var start = Task.Run(() => Start(first));
        ServerDataManager.ServerStart = start;
        ServerDataManager.Access = new Lazy<ServerAccess>(FindAccess);
        return start;
    }

    LocalServer? Start(Action? first)
    {
        startTrouble = null;
        try
        {
            first?.Invoke();
            return new LocalServer(settings, data);
        }
        catch (StorageException e) when (e.Fault == StorageFault.InUse && LocalServer.RunsElsewhere(settings))
        {
            Log.Info("A server already runs for this data folder: the game will use it.");
            return null;
        }
        catch (Exception e)
        {
            // Otherwise the game finds nobody at the address, and says so in its retry dialog.
            startTrouble = e as StorageException;
            Log.Error("The game server could not start", e);
            return null;
        }
    }

    ServerAccess FindAccess() =>
        Server?.Access
        ?? (startTrouble == null ? Installation.Read(settings.DataFolder) : null)
        ?? ServerAccess.CreateRandom();
}
