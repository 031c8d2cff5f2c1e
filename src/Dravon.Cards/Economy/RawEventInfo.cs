namespace Dravon.Cards;

/// <summary>One row of the timed events: it may begin an event, and add a prize and a quest to it.</summary>
public sealed class RawEventInfo
{
    public string FriendlyID = "", EventType = "";

    /// <summary>"year-month-day"</summary>
    public string StartDate = "";

    /// <summary>In days.</summary>
    public int PreviewDuration, Duration, EndedDuration;

    public string[] RemoteContent = [], GachaPacks = [];

    public int RewardThreshold;
    public string[] Rewards = [], DisplayRewards = [];

    public string TrackCommodity = "", TrackSource = "";
    public long BaseThreshold, TargetThreshold;
    public int BasePoints, TargetPoints;
    public float ThresholdCurve, PointsCurve;
    public string[] Decorators = [];
}
