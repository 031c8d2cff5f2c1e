using System.Text.Json.Nodes;

namespace Dravon.Server;

/// <summary>Lets the timed events, whose file holds one round of fixed dates, come round for ever.</summary>
public static class EventCalendar
{
    const int Week = 7;

    /// <summary>Moves each event on by whole rounds, to its first turn that is not over.</summary>
    /// <param name="events">The text of Events.JSON. A row with a start date begins an event.</param>
    public static string MoveTo(DateTime now, string events)
    {
        var rows = JsonNode.Parse(events)!.AsArray();
        var heads = rows.OfType<JsonObject>().Where(row => (string?)row["startDate"] is { Length: > 0 }).ToList();
        if (heads.Count == 0)
            return events;

        var days = (heads.Max(End) - heads.Min(row => Start(row).AddDays(-Days(row, "previewDuration")))).Days;
        var round = Math.Max(1, (days + Week - 1) / Week) * Week;
        foreach (var row in heads.Where(row => End(row) <= now))
        {
            var start = Start(row).AddDays(((now - End(row)).Days / round + 1) * round);
            row["startDate"] = $"{start.Year}-{start.Month}-{start.Day}";
        }

        return rows.ToJsonString(Json.Options);
    }

    static DateTime Start(JsonObject row)
    {
        var start = new ServerTime(0);
        start.SetFromDorvDate((string)row["startDate"]!);
        return start.Time;
    }

    static DateTime End(JsonObject row) => Start(row).AddDays(Days(row, "duration") + Days(row, "endedDuration"));

    static int Days(JsonObject row, string key) => (int?)row[key] ?? 0;
}
