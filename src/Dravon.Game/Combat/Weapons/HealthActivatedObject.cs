namespace Dravon;

/// <summary>One stage of damage: what shows, plays and sounds below a share of the full health.</summary>
public sealed class HealthActivatedObject
{
    public const int EveryGroup = -1;

    public SceneObject? GameObj;

    /// <summary>A share of the full health.</summary>
    public float BelowActivate = -1;

    public bool Activated;

    /// <summary>Its group.</summary>
    public int Index = EveryGroup;

    [RefersTo(NameKind.Sound)]
    public string ActivateAudio = "";

    /// <summary>Changes to <see cref="TimelineRange"/> if it is playing another range.</summary>
    public TimelineController? Timeline;

    public string TimelineRange = "";

    internal void SwitchOn(SceneObject soundsAt)
    {
        Activated = true;
        GameObj.Alive?.Active = true;
        if (TimelineRange.Length > 0 && Timeline != null && Timeline.ActiveRange is { } playing
            && playing.Identifier != TimelineRange)
            Timeline.PlayRange(TimelineRange);
        if (ActivateAudio.Length > 0)
            Audio.Post(ActivateAudio, soundsAt);
    }

    internal void SwitchOff()
    {
        Activated = false;
        GameObj.Alive?.Active = false;
    }
}
