namespace QOR;

/// <summary>Makes its thread's span a stretch of the timeline that code plays by name.</summary>
public sealed class TimelineRange : TimelineMarker
{
    [AlsoNamed("endAction")]
    public EndAction Action = EndAction.Loop;

    [AlsoNamed("rangeFlags")]
    public RangeFlags Flags;

    /// <summary>Played next, when this one continues past its end.</summary>
    public TimelineRange? EndPlayRange;

    public enum EndAction
    {
        /// <summary>The time runs on, and the range is complete.</summary>
        Continue,

        /// <summary>The time holds at the range's end.</summary>
        Pause,

        Loop,
    }

    [Flags]
    public enum RangeFlags
    {
        None = 0,
        RandomStartTime = 1,
    }

    /// <summary>Without one, its object's name.</summary>
    public string Identifier { get => field.Length == 0 ? Name : field; set; } = "";

    /// <summary>Names it after its thread's id.</summary>
    public void AssignUniqueIdentifier()
    {
        var thread = Get<TimelineThread>();
        if (thread == null)
            return;

        var entry = thread.GetTimelineController().Alive?.GetTimelineRangeEntry(this);
        Identifier = $"[rg:{thread.ThreadID}]";
        entry?.Identifier = Identifier;
    }
}
