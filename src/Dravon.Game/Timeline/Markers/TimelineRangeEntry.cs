namespace QOR;

/// <summary>A range as a timeline holds and plays it.</summary>
/// <param name="TimelineRange">Null for one that was made from times: it completes without a word.</param>
public sealed record TimelineRangeEntry(
    string Identifier, float StartTime, float EndTime, TimelineRange? TimelineRange, TimelineRange.EndAction EndAction,
    TimelineRange.RangeFlags RangeFlags)
{
    public string Identifier { get; internal set; } = Identifier;

    public bool Contains(float time) => time >= StartTime && time < EndTime;
}
