using System.Text.Json.Nodes;

namespace Dravon.Server;

/// <summary>Lets the timed events, whose file holds one round of fixed dates, come round for ever.</summary>
public sealed class EventCalendar
{
    public const string FileName = "Events.JSON";

    const int Week = 7;
    const string StartDate = "startDate";

    readonly string text;
    readonly Turn[] firstTurns;
    readonly int daysOfRound;

    /// <param name="text">The whole file. A row with a start date begins an event.</param>
    public EventCalendar(string text)
    {
        this.text = text;
        firstTurns = [.. Heads(JsonNode.Parse(text)!).Select(Turn.Of)];
        var days = firstTurns.Length == 0
            ? 0
            : (firstTurns.Max(turn => turn.Over) - firstTurns.Min(turn => turn.Preview)).Days;
        daysOfRound = Math.Max(1, (days + Week - 1) / Week) * Week;
    }

    /// <summary>The file with each event moved on to its first turn that is not over.</summary>
    public string TextAt(DateTime now)
    {
        var rows = JsonNode.Parse(text)!;
        foreach (var (row, first) in Heads(rows).Zip(firstTurns))
        {
            var start = Next(first, now).Start;
            row[StartDate] = $"{start.Year}-{start.Month}-{start.Day}";
        }

        return rows.ToJsonString(Json.Options);
    }

    /// <returns>The start of the event in which points can be earned; null between two.</returns>
    public DateTime? RunningSince(DateTime now) =>
        firstTurns.Select(first => Next(first, now)).FirstOrDefault(turn => turn.Start <= now && now < turn.End)?.Start;

    static IEnumerable<JsonObject> Heads(JsonNode rows) =>
        rows.AsArray().OfType<JsonObject>().Where(row => (string?)row[StartDate] is { Length: > 0 });

    Turn Next(Turn first, DateTime now)
    {
        var rounds = first.Over > now ? 0 : (now - first.Over).Days / daysOfRound + 1;
        return first with { Start = first.Start.AddDays(rounds * daysOfRound) };
    }

    /// <summary>One time that an event takes place: announced, running, and then shown with its results.</summary>
    sealed record Turn(DateTime Start, int PreviewDays, int Days, int EndedDays)
    {
        public DateTime Preview => Start.AddDays(-PreviewDays);

        public DateTime End => Start.AddDays(Days);

        public DateTime Over => End.AddDays(EndedDays);

        public static Turn Of(JsonObject row)
        {
            var start = new ServerTime(0);
            start.SetFromDorvDate((string)row[StartDate]!);
            return new Turn(start.Time, Number("previewDuration"), Number("duration"), Number("endedDuration"));

            int Number(string key) => (int?)row[key] ?? 0;
        }
    }
}
