namespace QOR;

/// <summary>One thread's part in a timeline: when it is shown, and what moves meanwhile.</summary>
public sealed class TimelineThreadAnimation
{
    public TimelineThread? ThreadComponent;
    public int ThreadID;
    public float StartTime;

    /// <summary>The first moment at which it is no longer shown.</summary>
    public float EndTime = 30;

    public bool IsHidden;
    public TimelineAnimationProperty[] AnimationProperties = [];

    public TimelineThreadAnimation DeepClone(TimelineThread thread)
    {
        var copy = (TimelineThreadAnimation)MemberwiseClone();
        copy.AnimationProperties = Array.ConvertAll(AnimationProperties, property => property.DeepClone(thread));
        return copy;
    }

    /// <summary>Moves the time to the latest key before it, of any curve.</summary>
    public bool FindPrevKeyframe(ref float localTime)
    {
        var (nearest, found) = (float.NegativeInfinity, false);
        foreach (var property in AnimationProperties)
            found |= property.FindPrevKeyframe(localTime, ref nearest);
        localTime = found ? nearest : localTime;
        return found;
    }

    /// <summary>Moves the time to the earliest key after it, of any curve.</summary>
    public bool FindNextKeyframe(ref float localTime)
    {
        var (nearest, found) = (float.PositiveInfinity, false);
        foreach (var property in AnimationProperties)
            found |= property.FindNextKeyframe(localTime, ref nearest);
        localTime = found ? nearest : localTime;
        return found;
    }
}
