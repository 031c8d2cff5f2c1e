using static QOR.TimelineEvent.EventTypes;

namespace QOR;

// The threads' starts and ends, sorted by time, and the walk from the last step's time to this one's.
// Every walk answers whether it was interrupted: a callback or a jump has changed or held the time. Threads are animated
// at the step's end; only a span that lies whole within a long step is shown, and what follows it, on the way.
public sealed partial class TimelineController
{
    /// <summary>A time that is set this close to a thread's start or end counts as reaching it.</summary>
    const float EventWindow = 0.001f;

    TimelineCmd[]? cmdList;
    int cmdOffset;

    TimelineCmd[] Commands => cmdList ?? BuildCmdListInternal();

    static int SortCmdListFunc(TimelineCmd a, TimelineCmd b) =>
        (a.Time, a.SortValue, !a.IsStartTime).CompareTo((b.Time, b.SortValue, !b.IsStartTime));

    void BuildCmdList()
    {
        _ = Commands;
        activeTimelineThreads.Clear();
        cmdOffset = 0;
    }

    TimelineCmd[] BuildCmdListInternal()
    {
        List<TimelineCmd> commands = new(Records().Count * 2);
        List<TimelineJumpEntry> jumps = [];
        rangeEntryList.Clear();
        foreach (var record in Records())
        {
            var thread = record.ThreadComponent;
            if (thread == null)
                continue;

            if (thread.Get<TimelineRange>() is var range && range != null)
            {
                rangeEntryList.Add(
                    new(range.Identifier, record.StartTime, record.EndTime, range, range.Action, range.Flags));
                continue;
            }

            thread.EventObject = thread.Get<TimelineEvent>();
            var jump = MakeJumpEntry(record, thread, jumps);

            // At equal times shallower threads act first, so that a parent is shown before its children.
            var sortValue = record.ThreadID | DepthOf(thread.Transform) << 16;
            commands.Add(new TimelineCmd(record, IsStartTime: true, sortValue, jump));
            commands.Add(new TimelineCmd(record, IsStartTime: false, sortValue, jump));
        }

        commands.Sort(SortCmdListFunc);
        jumpEntryList = [.. jumps];
        return cmdList = [.. commands];

        static int DepthOf(Transform at) => at.Parent == null ? 0 : DepthOf(at.Parent) + 1;
    }

    bool Decode(in Reading reading, float time)
    {
        var wraps = reading.Increments - prevIncrements;
        if (wraps == 0 || reading.Mode is not (TimeModifier.ClampModes.Loop or TimeModifier.ClampModes.PingPong))
            return time > prevTime ? DecodeCmdListForward(time) : time < prevTime && DecodeCmdListBackward(time);

        var (first, last) = (reading.LoopStart, reading.LoopEnd - EndtimeClampTolerance);
        var pingPong = reading.Mode == TimeModifier.ClampModes.PingPong;
        var backward = pingPong ? prevIncrements % 2 != 0 == wraps > 0 : wraps < 0;
        for (var i = int.Abs(wraps); i > 0; i--)
        {
            var (edge, otherEdge) = backward ? (first, last) : (last, first);
            if ((backward ? DecodeCmdListBackward(edge) : DecodeCmdListForward(edge)) || ProcessThreads(edge))
                return true;

            if (pingPong)
                backward = !backward;
            else if (DecodeCmdListSetTime(otherEdge) || ProcessThreads(otherEdge))
                return true;
        }

        return backward
            ? DecodeCmdListBackward(time) || (!pingPong && DecodeCmdListForward(time))
            : DecodeCmdListForward(time);
    }

    /// <summary>Finds the threads of a time that was set. Only one that is hit exactly raises its event.</summary>
    bool DecodeCmdListSetTime(float time)
    {
        if (!playing)
            return true;

        var commands = Commands;
        for (cmdOffset = 0; cmdOffset < commands.Length && time >= commands[cmdOffset].Time; cmdOffset++)
        {
            var (record, isStart, _, _) = commands[cmdOffset];
            if (!isStart || time >= record.EndTime)
                continue;

            activeTimelineThreads.AddUnique(record);
            var hitsStart = time - record.StartTime < EventWindow && prevTime - record.StartTime >= EventWindow;
            var hitsEnd = record.EndTime - time < EventWindow && record.EndTime - prevTime >= EventWindow;
            if ((hitsStart && Raise(record, OnStartTime)) || (hitsEnd && Raise(record, OnEndTime)))
                return true;
        }

        return UpdateTimejumps(time);
    }

    bool DecodeCmdListForward(float time)
    {
        var commands = Commands;
        var showsAll = false;
        cmdOffset = int.Max(cmdOffset, 0);
        for (; cmdOffset < commands.Length && time >= commands[cmdOffset].Time; cmdOffset++)
        {
            var command = commands[cmdOffset];
            var record = command.AttrController;
            if (command.IsStartTime)
            {
                activeTimelineThreads.AddUnique(record);
                showsAll |= time >= record.EndTime;
            }

            var raised = command.IsStartTime
                ? record.StartTime > prevTime && Raise(record, OnStartTime)
                : Raise(record, OnEndTime);
            if (raised || ProcessTimeJump(command) || (showsAll && ProcessThreads(command.Time)))
                return true;
        }

        return UpdateTimejumps(time);
    }

    /// <summary>Backwards no jump is made.</summary>
    bool DecodeCmdListBackward(float time)
    {
        var commands = Commands;
        var showsAll = false;
        for (cmdOffset = int.Min(cmdOffset, commands.Length - 1); cmdOffset >= 0; cmdOffset--)
        {
            var command = commands[cmdOffset];
            var record = command.AttrController;
            if (command.IsStartTime ? record.StartTime < time : time >= record.EndTime)
                break;

            if (!command.IsStartTime)
            {
                activeTimelineThreads.AddUnique(record);
                showsAll |= time < record.StartTime;
            }

            if (Raise(record, command.IsStartTime ? OnStartTime : OnEndTime)
                || (showsAll && ProcessThreads(MathF.BitDecrement(command.Time))))
                return true;
        }

        return UpdateTimejumps(time);
    }

    /// <summary>The start or the end of a thread.</summary>
    readonly record struct TimelineCmd(
        TimelineThreadAnimation AttrController, bool IsStartTime, int SortValue, TimelineJumpEntry? Jump)
    {
        public float Time { get; } = IsStartTime ? AttrController.StartTime : AttrController.EndTime;
    }
}
