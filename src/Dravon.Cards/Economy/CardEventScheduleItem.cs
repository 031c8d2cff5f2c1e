using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>One turn of a sale in a slot of the shop. Rows of one slot and start take turns for ever.</summary>
public sealed class CardEventScheduleItem
{
    public string FriendlyID = "";

    /// <summary>The slot.</summary>
    public string GroupName = "";

    /// <summary>The hour of the first day.</summary>
    public int StartTime;

    public int DurationHours, DurationMinutes;

    [JsonInclude] readonly string startDate = "";
    ServerTime? resolvedStartDate;

    /// <exception cref="FormatException">The date is not "year-month-day".</exception>
    public ServerTime StartDate()
    {
        if (resolvedStartDate != null)
            return resolvedStartDate;

        var day = new ServerTime(0);
        day.SetFromDorvDate(startDate);
        return resolvedStartDate = new ServerTime(day.Time.AddHours(StartTime));
    }

    public int TotalMinutes() => DurationMinutes + 60 * DurationHours;
}
