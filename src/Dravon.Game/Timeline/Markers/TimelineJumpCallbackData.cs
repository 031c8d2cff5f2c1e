namespace QOR;

/// <summary>A jump that is about to be made.</summary>
public sealed class TimelineJumpCallbackData(TimelineController timelineCtrl, TimelineJump timelineJump)
    : TimelineCallbackData(timelineCtrl, null)
{
    public enum ReturnType
    {
        /// <summary>A backward jump is made, a forward one is not.</summary>
        Default,

        ProcessJump,
        IgnoreJump,

        /// <summary>Hold the timeline at the jump and ask again in every step.</summary>
        Pause,
    }

    public TimelineJump TimelineJump => timelineJump;
}
