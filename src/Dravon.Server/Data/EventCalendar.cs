using System.Text.Json.Nodes;

namespace Dravon.Server;

/// <summary>Lets the timed events, whose file holds one round of fixed dates, come round for ever.</summary>
public sealed class EventCalendar
{
    readonly string text;
    readonly TimedEvent[] firstTurns;
    readonly int daysOfRound;

    /// <param name="text">The whole file.</param>
    public EventCalendar(string text)
    {
        this.text = text;
        firstTurns = [.. TimedEvent.Read(FieldReader.Read<RawEventInfo[]>(text, unknownKey: null))];
        daysOfRound = TimedEvent.DaysOfRound(firstTurns);
    }

    /// <summary>The file with each event moved on to its first turn that is not over.</summary>
    public string TextAt(DateTime now)
    {
        var rows = JsonNode.Parse(text)!;
        foreach (var row in rows.AsArray().OfType<JsonObject>())
        {
            if (Array.Find(firstTurns, turn => turn.FriendlyID == (string?)row["friendlyID"]) is not { } first)
                continue;

            var start = Next(first, now).StartDate.Time;
            row["startDate"] = $"{start.Year}-{start.Month}-{start.Day}";
        }

        return rows.ToJsonString(Json.Options);
    }

    /// <summary>The event that is announced, running or showing its results.</summary>
    public TimedEvent? ShownAt(DateTime now) =>
        firstTurns.Select(first => Next(first, now)).FirstOrDefault(turn => turn.Preview <= now);

    /// <returns>The start of the event in which points can be earned; null between two.</returns>
    public DateTime? RunningSince(DateTime now) =>
        ShownAt(now) is { StartDate.Time: var start } turn && start <= now && now < turn.End ? start : null;

    TimedEvent Next(TimedEvent first, DateTime now) =>
        first with { StartDate = first.NextStart(now, daysOfRound) };
}
