using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>A plot of the map and what stands on it.</summary>
public sealed class MetaPlot
{
    public int ID;

    /// <summary>What stands on the plot; 0 for nothing.</summary>
    public int ExternalID;

    public MetaID? InternalID;

    [JsonPropertyName("location")]
    public GridLocation Location;

    [JsonPropertyName("rotation")]
    public int Rotation;

    public ServerTime? TimeStartedUpgrade, TimeTillUpgrade, LastCollected;
    public float Resources;
    public bool RewardTaken, Bust, Consumed, Loaded;
    public int SkipsUsed;

    public bool IsBuilding(DateTime now) => TimeTillUpgrade?.Time > now;

    public bool RewardAvailable(DateTime now) => ExternalID != 0 && !IsBuilding(now) && !RewardTaken;

    /// <summary>Plots produce nothing themselves: their cards do.</summary>
    public int GetResources() => 0;

    public override string ToString() => "";
}
