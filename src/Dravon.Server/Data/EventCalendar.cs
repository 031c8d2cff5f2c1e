namespace Dravon.Server;

/// <summary>The timed events, whose file holds one round of fixed dates, and which come round for ever.</summary>
public sealed class EventCalendar
{
    readonly TimedEvent[] firstTurns;
    readonly int daysOfRound;

    /// <param name="text">The whole file.</param>
    public EventCalendar(string text)
    {
        firstTurns = [.. TimedEvent.Read(FieldReader.Read<RawEventInfo[]>(text, unknownKey: null))];
        daysOfRound = TimedEvent.DaysOfRound(firstTurns);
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
