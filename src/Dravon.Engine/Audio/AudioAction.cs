namespace Dravon.Engine;

/// <summary>What posting a name does to that event or group.</summary>
public enum AudioAction
{
    Play,
    Stop,
    Pause,
    Resume,
    Volume,
    Pitch,

    /// <summary>Leaves a loop for what follows it, or ends it.</summary>
    AdvanceSequence,

    /// <summary>The next play begins with the event's first sound.</summary>
    ResetSequence,
}
