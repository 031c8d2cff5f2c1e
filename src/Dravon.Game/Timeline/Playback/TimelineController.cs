using static Dravon.TimeModifier;

namespace QOR;

/// <summary>
/// Plays the threads below it on the clock of its own object: shows each within its span, animates it, and raises
/// the events and jumps that the time passes. Callbacks may play ranges, set the time or switch the timeline off.
/// </summary>
[StepOrder(-100)]
public sealed partial class TimelineController : Script, IPoolRecycleable
{
    /// <summary>The time stops this much short of the end, so that threads that reach the end stay shown.</summary>
    const float EndtimeClampTolerance = 0.0001f;

    public float StartTime;
    public float EndTime = 30;

    /// <summary>The range that plays when the timeline is switched on with none active.</summary>
    [AlsoNamed("defaultRange")]
    public string? DefaultRangeIdentifer;

    public OnEndActionType OnEndAction;

    /// <summary>While set, threads neither play sounds nor move particles.</summary>
    public bool IsSeeking;

    TimeModifier? clock;
    int timesSetSeen;
    bool playing, stepping;
    float prevTime = -1;
    int prevIncrements;

    /// <summary>Where the next step begins, if a time was set since the last one.</summary>
    (float Time, int Increments)? setTo;

    /// <returns>False keeps the thread as it is.</returns>
    public delegate bool ThreadCallbackDelegate(TimelineThreadCallbackData data);

    public delegate TimelineEventCallbackData.ReturnType EventCallbackDelegate(TimelineEventCallbackData data);

    public delegate TimelineJumpCallbackData.ReturnType JumpCallbackDelegate(TimelineJumpCallbackData data);

    public delegate void RangeCallbackDelegate(TimelineRangeCallbackData data);

    public enum OnEndActionType
    {
        None,
        Destroy,
        Disable,
    }

    public ThreadCallbackDelegate? ThreadCallback { get; set; }

    public EventCallbackDelegate? EventCallback { get; set; }

    public JumpCallbackDelegate? JumpCallback { get; set; }

    public RangeCallbackDelegate? RangeCallback { get; set; }

    [Runtime]
    public float Time
    {
        get
        {
            Source.CalculateValues();
            return Source.Time;
        }
        set => SetLocalTime(value);
    }

    TimeModifier Source => clock = clock.Alive ?? BindClock();

    /// <summary>
    /// Somebody has set the time since the last step: what lies between the two times is passed over.
    /// </summary>
    bool TimeWasSet
    {
        get => Source.TimesSet != timesSetSeen;
        set => timesSetSeen = value ? Source.TimesSet - 1 : Source.TimesSet;
    }

    /// <summary>The timeline's clock: its scale is the timeline's speed.</summary>
    public TimeModifier GetTimeModifierComponent() => Source;

    /// <summary>Takes over another timeline's callbacks for events, jumps and ranges.</summary>
    public void CopyDelegates(TimelineController source) =>
        (EventCallback, JumpCallback, RangeCallback) =
            (source.EventCallback, source.JumpCallback, source.RangeCallback);

    /// <summary>Ends any wait. A time outside the active range completes that, without its follow-up.</summary>
    public void SetLocalTime(float localTime)
    {
        Source.SetLocalTime(localTime - Source.ClampStartTime);
        setTo = (localTime, Source.Increments);
        EndWait();
        if (ActiveRange is { } range && !range.Contains(localTime))
            Complete(range);
    }

    /// <summary>Binds the clock to the timeline's span and hides all threads, as at its creation.</summary>
    public void Initialise()
    {
        clock = BindClock();
        HideThreads();
    }

    /// <summary>The timeline's step. Call it to see a new time or range at once.</summary>
    public void Update()
    {
        var isWithinStep = stepping;
        stepping = true;
        try
        {
            Step();
        }
        finally
        {
            stepping = isWithinStep;
        }

        // A callback has shown a new time at once. The step that called it must not go on with its own.
        if (isWithinStep && playing)
            TimeWasSet = true;
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
        Initialise();
        defaultRange = null;
    }

    /// <summary>Its threads stay as they are, and so do the commands that were made of them.</summary>
    public void PoolObject_OnDestroy()
    {
        Forget();
        ResetAllTimeJumps();
    }

    protected override void OnRead(Action<string> report)
    {
        if (!string.IsNullOrEmpty(DefaultRangeIdentifer)
            && !Array.Exists(Host.AllBelow<TimelineRange>(), range => range.Identifier == DefaultRangeIdentifer))
            report($"there is no range \"{DefaultRangeIdentifer}\"");
    }

    protected override void OnCreated() => Initialise();

    protected override void OnEnabled()
    {
        (prevTime, prevIncrements, playing, TimeWasSet) = (-1, 0, true, true);
        BuildCmdList();
        HideThreads();
        if (ActiveRange == null && DefaultRange != null)
            PlayRange(DefaultRange.Identifier);
    }

    protected override void OnStep() => Update();

    protected override void OnDisabled()
    {
        (prevTime, prevIncrements, setTo, playing, ActiveRange) = (-1, 0, null, false, null);
        while (activeTimelineThreads.Count > 0)
        {
            var thread = activeTimelineThreads.Pop(activeTimelineThreads.Count - 1).ThreadComponent;
            thread.Alive?.TimelineObjectReference.Alive?.OnDisableReference();
            thread.Alive?.SetActive(false);
        }
    }

    protected override void OnDestroyed()
    {
        Forget();
        (cmdList, jumpEntryList) = (null, []);
        rangeEntryList.Clear();
    }

    TimeModifier BindClock()
    {
        var own = Host.GetOrAdd<TimeModifier>();
        (own.ClampStartTime, own.ClampEndTime) = (StartTime, EndTime);
        return own;
    }

    void Forget()
    {
        EndWait();
        (ActiveRange, defaultRange) = (null, null);
        (ThreadCallback, EventCallback, JumpCallback, RangeCallback) = (null, null, null, null);
    }

    float WithinTimeline(float time) => Maths.Clamp(time, StartTime, EndTime - EndtimeClampTolerance);

    void Step()
    {
        Source.CalculateValues();
        if (!playing || IsStillWaiting() || Source.IsDelayed)
            return;

        // From a time that was set it goes on as from any other, however long ago that was.
        if (TimeWasSet)
            (prevTime, prevIncrements) = Rescan();

        var reading = Read();
        if (!playing)
            return;

        var (time, increments) = (WithinTimeline(reading.Time), reading.Increments);
        var interrupted = TimeWasSet || Decode(reading, time);
        if (!interrupted && reading.Modified)
            Source.SetLocalTime(time - Source.ClampStartTime);
        if (interrupted || reading.Modified)
            (time, increments) = Rescan();
        if (ProcessThreads(time))
            (time, increments) = Rescan();

        (prevTime, prevIncrements) = (time, increments);
        ResetTimeJumps(time);
        if (playing && !TimeWasSet && time >= WithinTimeline(EndTime))
            ProcessOnEndAction();
    }

    /// <summary>The clock's time as the active range bends it.</summary>
    Reading Read()
    {
        var reading =
            new Reading(Source.Time, Source.ClampMode, Source.Increments, Source.ClampStartTime, Source.ClampEndTime);
        if (!TimeWasSet && ActiveRange != null)
            InvokeRangeCallback(ActiveRange, TimelineRangeCallbackData.CallbackTypes.OnUpdate);
        if (!TimeWasSet && ActiveRange is { EndAction: TimelineRange.EndAction.Continue } passed
            && !passed.Contains(reading.Time))
            Pass(passed);

        if (TimeWasSet || ActiveRange is not { EndAction: not TimelineRange.EndAction.Continue } range)
            return reading;

        var mode = range.EndAction == TimelineRange.EndAction.Pause ? ClampModes.Clamp : ClampModes.Loop;
        var bent = DecodeTime(range.StartTime, range.EndTime, mode, reading.Time - range.StartTime, out var increments);
        var modified = !range.Contains(reading.Time) || increments != prevIncrements;
        return new Reading(modified ? bent : reading.Time, mode, increments, range.StartTime, range.EndTime, modified);
    }

    /// <summary>Finds the threads anew after the time was set, or changed in the middle of a step.</summary>
    (float Time, int Increments) Rescan()
    {
        var (time, increments) = setTo ?? (Source.Time, Source.Increments);
        (setTo, TimeWasSet) = (null, false);
        time = WithinTimeline(time);
        DecodeCmdListSetTime(time);
        return (time, increments);
    }

    void ProcessOnEndAction()
    {
        if (OnEndAction == OnEndActionType.Disable)
            Host.Active = false;
        else if (OnEndAction == OnEndActionType.Destroy && Get<PoolObject>().Alive?.ObjectPool != null)
            SceneManager.ObjectPools!.Destroy(Host);
        else if (OnEndAction == OnEndActionType.Destroy)
            Destroy(Host);
    }

    /// <param name="Modified">A range has wrapped or held the time, so the clock must be set to it.</param>
    readonly record struct Reading(
        float Time,
        ClampModes Mode,
        int Increments,
        float LoopStart,
        float LoopEnd,
        bool Modified = false);
}
