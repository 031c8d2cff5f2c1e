using static QOR.TimelineRange;
using static QOR.TimelineRangeCallbackData;

namespace QOR;

public sealed partial class TimelineController
{
    readonly List<TimelineRangeEntry> rangeEntryList = [];
    TimelineRange? defaultRange;
    TimelineRangeCallbackData? lastRangeNews;
    bool completing;
    int rangesPlayed;

    /// <summary>Null once the range has completed.</summary>
    public TimelineRangeEntry? ActiveRange { get; private set; }

    /// <summary>What plays when the timeline is switched on. Setting it plays it now.</summary>
    [Runtime]
    public TimelineRange? DefaultRange
    {
        get => defaultRange = defaultRange.Alive ?? GetTimelineRangeEntry(DefaultRangeIdentifer)?.TimelineRange;
        set
        {
            defaultRange = value;
            if (value == null || PlayRange(value.Identifier))
                DefaultRangeIdentifer = value.Alive?.Identifier;
        }
    }

    public float DefaultStartTime => GetTimelineRangeEntry(DefaultRange)?.StartTime ?? 0;

    List<TimelineRangeEntry> Ranges
    {
        get
        {
            _ = Commands;
            return rangeEntryList;
        }
    }

    public TimelineRangeEntry? GetTimelineRangeEntry(TimelineRange? range) =>
        range == null ? null : Ranges.Find(entry => entry.TimelineRange == range);

    public TimelineRangeEntry? GetTimelineRangeEntry(string? identifier)
    {
        foreach (var entry in Ranges)
        {
            if (entry.Identifier == identifier)
                return entry;
        }

        return null;
    }

    public void AddRange(
        string identifier, float startTime, float endTime, EndAction endAction, RangeFlags rangeFlags) =>
        Ranges.Add(new TimelineRangeEntry(identifier, startTime, endTime, null, endAction, rangeFlags));

    /// <param name="forceUpdate">Shows the range's start inside this call rather than in the next step.</param>
    /// <returns>False, with nothing changed, if there is no such range.</returns>
    public bool PlayRange(string identifier, bool forceUpdate = false) =>
        GetTimelineRangeEntry(identifier) is { } range && PlayRange(identifier, range.EndAction, forceUpdate);

    public bool PlayRange(string identifier, EndAction endAction, bool forceUpdate = false)
    {
        if (GetTimelineRangeEntry(identifier) is not { } range)
            return false;

        PlayRange(range, endAction, forceUpdate);
        return true;
    }

    public void PlayRange(
        float startTime, float endTime, EndAction endAction, RangeFlags rangeFlags, bool forceUpdate = false) =>
        PlayRange(
            new TimelineRangeEntry("<no name>", startTime, endTime, null, endAction, rangeFlags),
            endAction,
            forceUpdate);

    public void PlayRange(TimelineRangeEntry range, EndAction endAction, bool forceUpdate = false)
    {
        // Nearly all play as they stand, and fights play many.
        var asItStands = range.StartTime >= StartTime && range.EndAction == endAction;
        SetActiveRange(
            asItStands
                ? range
                : range with { StartTime = MathF.Max(StartTime, range.StartTime), EndAction = endAction },
            forceUpdate);
    }

    /// <summary>For this one playing only.</summary>
    public void SetActiveRangeEndAction(EndAction endAction) =>
        ActiveRange = ActiveRange is { } range ? range with { EndAction = endAction } : null;

    void SetActiveRange(TimelineRangeEntry range, bool forceUpdate)
    {
        ActiveRange = range;
        rangesPlayed++;
        var random = range.RangeFlags.HasFlag(RangeFlags.RandomStartTime);
        SetLocalTime(random ? Rng.Range(range.StartTime, range.EndTime) : range.StartTime);
        if (forceUpdate)
            Update();
    }

    /// <summary>The time has left a range that continues: what was left of it comes before what follows it.</summary>
    void Pass(TimelineRangeEntry range)
    {
        var end = WithinTimeline(range.EndTime - EndtimeClampTolerance);
        if (prevTime < end && end < Source.Time && !DecodeCmdListForward(end))
            ProcessThreads(end);
        if (playing && !TimeWasSet)
            InvokeRangeOnComplete(range);
    }

    void InvokeRangeOnComplete(TimelineRangeEntry range)
    {
        // A range that the callback has started goes before the authored follow-up.
        Complete(range);
        if (ActiveRange != null || GetTimelineRangeEntry(range.TimelineRange.Alive?.EndPlayRange) is not { } next)
            return;

        PlayRange(next, next.EndAction);
        defaultRange = next.TimelineRange;
    }

    void Complete(TimelineRangeEntry range)
    {
        if (completing)
            return;

        var before = rangesPlayed;
        completing = true;
        try
        {
            InvokeRangeCallback(range, CallbackTypes.OnComplete);
        }
        finally
        {
            completing = false;
        }

        // The callback may have started another, or the same one again.
        if (before == rangesPlayed)
            ActiveRange = null;
    }

    void InvokeRangeCallback(TimelineRangeEntry range, CallbackTypes type)
    {
        if (RangeCallback == null || range.TimelineRange == null)
            return;

        // The same news comes in every step of a range.
        var record = range.TimelineRange.Get<TimelineThread>().Alive?.ThreadAnimation;
        if (lastRangeNews?.CallbackType != type || lastRangeNews.TimelineThreadAnimation != record)
            lastRangeNews = new TimelineRangeCallbackData(this, record, type);
        RangeCallback(lastRangeNews);
    }
}
