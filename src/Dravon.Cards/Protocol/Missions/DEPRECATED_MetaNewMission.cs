/*
 * Carries the data of an older timed mission and describes its state at a given time.
 */
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>A timed mission in its older form.</summary>
public sealed class DEPRECATED_MetaNewMission
{
    public string? UID, MissionType;
    public int NumStages;
    public ServerTime? StartDT;
    public int PTime, RTime;

    /// <summary>Hours.</summary>
    public int Duration;

    public string[]? CriteriaVisibility;
    public string? PText, Text;
    public string[]? BestRewards;
    public string? DisplayType;

    [JsonPropertyName("dataVersion")]
    public int DataVersion;

    public string ToString(DateTime now)
    {
        // Negative before the start. With a Duration of 24, a start 6 hours ago gives 18 hours to
        // end; from exactly 24 hours on, the last text is used. A missing start counts as the year
        // 1, which normally leads there too.
        var hoursRun = (now - (StartDT?.Time ?? default)).TotalHours;
        var state = hoursRun < 0 ? $"Pending mission\n{-hoursRun:0.##} hours to start"
            : hoursRun < Duration ? $"Mission active\n{Duration - hoursRun:0.##} hours to end"
            : "We should never get here only pending or active missions in this structure";
        return $"UID : {UID}\n{MissionType}\n{state}\nDuration : {Duration}\nPText:{PText}\nText:{Text}\n";
    }
}
