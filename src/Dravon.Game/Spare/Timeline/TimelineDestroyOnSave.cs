namespace QOR;

/// <summary>Marks an object that only helps whoever writes the timeline: the game destroys it at once.</summary>
public sealed class TimelineDestroyOnSave : Script
{
    protected override void OnCreated() => Destroy(Host);
}
