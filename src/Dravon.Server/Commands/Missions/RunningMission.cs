namespace Dravon.Server;

/// <summary>The mission that a player has started and not yet ended.</summary>
public sealed class RunningMission
{
    /// <summary>Null while there is none.</summary>
    public string? Hash;

    public int Stage;

    /// <summary>The stage had been won already, and is played again for its loot.</summary>
    public bool IsReplay;
}
