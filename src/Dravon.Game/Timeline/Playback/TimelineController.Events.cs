using EventAnswer = QOR.TimelineEventCallbackData.ReturnType;
using JumpAnswer = QOR.TimelineJumpCallbackData.ReturnType;

namespace QOR;

// Events and jumps. Either callback may hold the clock, and is then asked again in every step.
public sealed partial class TimelineController
{
    TimelineJumpEntry[] jumpEntryList = [];
    TimelineEventCallbackData? waitEventCbData, lastEventNews;
    TimelineJumpEntry? waitJump;
    TimeModifier.InheritMethods? waitInheritMethod;

    public void ResetAllTimeJumps() => ResetTimeJumps(float.NegativeInfinity);

    static TimelineJumpEntry? MakeJumpEntry(
        TimelineThreadAnimation record, TimelineThread thread, List<TimelineJumpEntry> jumps)
    {
        var jump = thread.Get<TimelineJump>();
        if (jump == null)
            return null;

        if (record.EndTime <= record.StartTime)
        {
            Log.Warn($"{jump}: a jump needs a thread that takes time, and is left out.");
            return null;
        }

        jump.JumpIndex = jumps.Count;
        jumps.Add(new TimelineJumpEntry(record.StartTime, record.EndTime, jump) { RepeatCount = jump.RepeatCount });
        return jumps[^1];
    }

    bool IsStillWaiting()
    {
        if (waitEventCbData != null && InvokeEventCallback(waitEventCbData))
            return true;

        if (waitJump != null)
            ProcessTimeJumpCmd(waitJump);
        return waitJump != null;
    }

    void HoldClock()
    {
        waitInheritMethod ??= Source.InheritMethod;
        Source.InheritMethod = TimeModifier.InheritMethods.Managed;
    }

    void EndWait()
    {
        if (waitInheritMethod is { } method)
            clock.Alive?.InheritMethod = method;
        (waitEventCbData, waitJump, waitInheritMethod) = (null, null, null);
    }

    /// <summary>Raises the event if the thread's marker listens for it.</summary>
    /// <returns>Whether the time was changed or held.</returns>
    bool Raise(TimelineThreadAnimation record, TimelineEvent.EventTypes type)
    {
        if (EventCallback == null || record.ThreadComponent.Alive?.EventObject.Alive?.HasEvent(type) != true)
            return false;

        // A gun's timeline tells the same with every shot.
        if (lastEventNews?.EventType != type || lastEventNews.TimelineThreadAnimation != record)
            lastEventNews = new TimelineEventCallbackData(this, record, type);
        return InvokeEventCallback(lastEventNews) || TimeWasSet;
    }

    bool InvokeEventCallback(TimelineEventCallbackData data)
    {
        var answer = EventCallback?.Invoke(data) ?? EventAnswer.Continue;
        if (!playing)
            return true;

        if (answer != EventAnswer.Pause)
        {
            if (answer == EventAnswer.Restart)
                SetLocalTime(0);
            if (waitEventCbData != null)
                EndWait();
            return answer != EventAnswer.Continue;
        }

        if (waitEventCbData != null)
            return true;

        if (data.EventType == TimelineEvent.EventTypes.OnStartTime)
            SetLocalTime(data.TimelineThreadAnimation!.StartTime);
        else if (data.EventType == TimelineEvent.EventTypes.OnEndTime)
            SetLocalTime(data.TimelineThreadAnimation!.EndTime);
        waitEventCbData = data;
        HoldClock();
        return true;
    }

    /// <summary>A forward jump belongs to its thread's start, a backward one to its end.</summary>
    bool ProcessTimeJump(in TimelineCmd command) =>
        command.Jump is { } jump && jump.IsForward == command.IsStartTime && ProcessTimeJumpCmd(jump);

    /// <returns>Whether it has jumped.</returns>
    bool ProcessTimeJumpCmd(TimelineJumpEntry entry)
    {
        if (InvokeJumpCallback(entry))
            return false;

        var left = entry.RepeatCount;
        entry.RepeatCount = left < 0 ? entry.TimelineJump.RepeatCount : left - 1;
        if (left == 0)
            return false;

        var target = entry.IsForward ? entry.EndTime : entry.StartTime;
        SetLocalTime(target);
        TimeWasSet = false;
        DecodeCmdListSetTime(target);
        return true;
    }

    /// <returns>Whether the jump is not to be made now.</returns>
    bool InvokeJumpCallback(TimelineJumpEntry entry)
    {
        entry.Question ??= new TimelineJumpCallbackData(this, entry.TimelineJump);
        var answer = JumpCallback?.Invoke(entry.Question) ?? JumpAnswer.ProcessJump;
        if (answer == JumpAnswer.Pause)
        {
            waitJump ??= entry;
            HoldClock();
            return true;
        }

        if (waitJump != null)
            EndWait();
        return answer == JumpAnswer.IgnoreJump || (answer == JumpAnswer.Default && entry.IsForward);
    }

    /// <summary>Within a forward jump's span, the callback may decide at any moment to skip the rest.</summary>
    bool UpdateTimejumps(float time)
    {
        foreach (var entry in jumpEntryList)
        {
            if (JumpCallback != null && entry.IsForward && entry.StartTime < time && time < entry.EndTime
                && ProcessTimeJumpCmd(entry))
                return true;
        }

        return false;
    }

    /// <summary>A jump whose span the time has left may be made again as often as at first.</summary>
    void ResetTimeJumps(float time)
    {
        foreach (var entry in jumpEntryList)
        {
            if (time < entry.StartTime || time >= entry.EndTime)
                entry.RepeatCount = entry.TimelineJump.RepeatCount;
        }
    }

    sealed record TimelineJumpEntry(float StartTime, float EndTime, TimelineJump TimelineJump)
    {
        /// <summary>The jumps that are left.</summary>
        public int RepeatCount { get; set; }

        public TimelineJumpCallbackData? Question { get; set; }

        public bool IsForward => TimelineJump.Type == TimelineJump.JumpType.Forward;
    }
}
