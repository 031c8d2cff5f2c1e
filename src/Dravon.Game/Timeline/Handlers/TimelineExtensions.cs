namespace Dravon;

/// <summary>
/// Questions about a timeline's named ranges. For a name it lacks they answer false or 0, and do nothing.
/// </summary>
public static class TimelineExtensions
{
    public static bool RangeComplete(this TimelineController timeline, string rangeID) =>
        FindEntry(timeline, rangeID)?.EndTime <= timeline.Time;

    public static float RangeLength(this TimelineController timeline, string rangeID) =>
        FindEntry(timeline, rangeID) is { } entry ? entry.EndTime - entry.StartTime : 0;

    /// <summary>Plays the range from just before its end.</summary>
    public static void SetToEndOfRange(this TimelineController timeline, string rangeID)
    {
        if (FindEntry(timeline, rangeID) is not { } entry)
            return;

        timeline.PlayRange(rangeID);
        timeline.Time = entry.EndTime - 1 / 30f;
    }

    // Its own ranges first: this is polled, and the search through nested timelines is the rare case.
    static TimelineRangeEntry? FindEntry(TimelineController timeline, string rangeID) =>
        timeline.GetTimelineRangeEntry(rangeID)
        ?? timeline.Host.AllBelow<TimelineController>()
            .Select(inner => inner.GetTimelineRangeEntry(rangeID))
            .FirstOrDefault(entry => entry != null);
}
