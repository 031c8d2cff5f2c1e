namespace QOR;

/// <summary>
/// Makes the time jump: back to its thread's start when it reaches the end, or forward over the thread.
/// </summary>
public sealed class TimelineJump : TimelineMarker
{
    [AlsoNamed("jumpType")]
    public JumpType Type;

    /// <summary>How often it jumps before the time may pass; negative for every time.</summary>
    public int RepeatCount;

    Component? jumpDataComponent;

    public enum JumpType
    {
        Backward,
        Forward,
    }

    /// <summary>Its place among the timeline's jumps.</summary>
    public int JumpIndex { get; internal set; } = -1;

    /// <summary>The class of the component beside it that tells what the jump means.</summary>
    public string JumpDataComponentType
    {
        get;
        set => (field, jumpDataComponent) = (value, null);
    } = "";

    public Component? JumpDataComponent =>
        jumpDataComponent = jumpDataComponent.Alive ?? FindData(JumpDataComponentType);
}
