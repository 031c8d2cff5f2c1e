namespace Dravon;

/// <summary>
/// A clock for one object and all below it: it has its own speed, may start late, and may be clamped, looped or
/// ping-ponged. It computes once a step, when it is first asked.
/// </summary>
public class TimeModifier : Script, ITimeModifier, IPoolRecycleable
{
    const ClampModes NotSet = (ClampModes)(-1);

    /// <summary>Seconds before the clock starts; a negative value asks for a random delay of up to so many.</summary>
    public float StartDelay;

    public DeltaTimeModes DeltaTimeMode;

    /// <summary>The interval into which local time is mapped; time is its start plus local time.</summary>
    public float ClampStartTime;

    public float ClampEndTime = 1;

    /// <summary>Without one, the nearest clock above is found, or else the root.</summary>
    public TimeModifier? ParentTimeModifier;

    float timeScale = 1;
    float timeScaleRandom;
    ClampModes clampMode = NotSet;
    InheritMethods inheritMethod;
    int cacheTimeStamp = -1;
    bool ignoreDeltaTime = true;
    float delayLeft;
    int timesSetWhenPutAway;

    public enum DeltaTimeModes
    {
        Default,
        Realtime,

        /// <summary>The game's step, but no longer than <see cref="TimeManager.MaximumDeltaTime"/>.</summary>
        Clamp,
    }

    public enum ClampModes
    {
        Linear,
        Clamp,
        Loop,
        PingPong,
    }

    public enum InheritMethods
    {
        /// <summary>Advances by its own share of the parent's step.</summary>
        CombineParent,

        /// <summary>Its local time is the parent's time.</summary>
        FromParent,

        /// <summary>Has no parent.</summary>
        Local,

        /// <summary>Moves only when it is set.</summary>
        Managed,
    }

    public enum UpdateMethods
    {
        Update,

        /// <summary>The time was set from outside in this step.</summary>
        SetLocal,
    }

    public float LocalTime { get; private set; }

    public float Time { get; private set; }

    public float DeltaTime { get; private set; }

    /// <summary>How many whole intervals a looping or ping-ponging clock has passed.</summary>
    public int Increments { get; private set; }

    /// <summary>The speed with its random part.</summary>
    public float InternalTimeScale { get; private set; } = 1;

    /// <summary>The start delay is still running.</summary>
    public bool IsDelayed => delayLeft > 0;

    /// <summary>Counts the calls of <see cref="SetLocalTime"/>, for a reader that must miss none.</summary>
    public int TimesSet { get; private set; }

    public float TimeScale
    {
        get => timeScale;
        set
        {
            if (value == timeScale)
                return;

            InternalTimeScale = InternalTimeScale - timeScale + value;
            timeScale = value;
            InvalidateCacheTimeStamp();
        }
    }

    /// <summary>The most that chance adds to the speed.</summary>
    public float TimeScaleRandom
    {
        get => timeScaleRandom;
        set
        {
            if (value == timeScaleRandom)
                return;

            timeScaleRandom = value;
            DrawTimeScale();
            InvalidateCacheTimeStamp();
        }
    }

    public ClampModes ClampMode
    {
        get => IsDefaultClampMode ? ClampModes.Linear : clampMode;
        set
        {
            if (value != clampMode)
                InvalidateCacheTimeStamp();
            clampMode = value;
        }
    }

    public bool IsDefaultClampMode => clampMode == NotSet;

    public InheritMethods InheritMethod
    {
        get => inheritMethod;
        set
        {
            inheritMethod = value;
            InvalidateCacheTimeStamp();
        }
    }

    [Runtime]
    public UpdateMethods UpdateMethod { get; set; }

    /// <summary>On, the clock leaves its parent and runs while the game is paused.</summary>
    [Runtime]
    public bool EnableRealtimeUpdate
    {
        set
        {
            DeltaTimeMode = value ? DeltaTimeModes.Realtime : DeltaTimeModes.Default;
            if (value)
                (InheritMethod, ParentTimeModifier) = (InheritMethods.Local, null);
        }
    }

    /// <summary>The clock on the object or the nearest above it, brought up to date.</summary>
    public static ITimeModifier GetTimeModifier(SceneObject? go)
    {
        var clock = Nearest(go);
        if (clock == null)
            return TimeModifierRoot.Shared;

        clock.CalculateValues();
        return clock;
    }

    /// <summary>Maps a local time into an interval.</summary>
    public static float DecodeTime(
        float startTime, float endTime, ClampModes clampType, float localTime, out int increments)
    {
        increments = 0;
        var length = endTime - startTime;
        if (clampType <= ClampModes.Linear || (localTime >= 0 && localTime < length))
            return startTime + localTime;

        if (length <= 0 || clampType == ClampModes.Clamp)
            return length <= 0 || localTime < 0 ? startTime : endTime;

        increments = (int)(localTime / length);
        var rest = localTime - length * increments;
        return clampType == ClampModes.PingPong && increments % 2 != 0 ? endTime - rest : startTime + rest;
    }

    public static float DecodeDeltaTime(DeltaTimeModes mode) =>
        mode == DeltaTimeModes.Realtime ? TimeManager.RealtimeDeltaTime : DecodeDeltaTime(TimeManager.DeltaTime, mode);

    public static float DecodeDeltaTime(float deltaTime, DeltaTimeModes mode) =>
        mode == DeltaTimeModes.Clamp ? MathF.Min(deltaTime, TimeManager.MaximumDeltaTime) : deltaTime;

    /// <summary>Lets it compute once more in this step.</summary>
    public void InvalidateCacheTimeStamp() => cacheTimeStamp--;

    /// <summary>The time holds for the rest of this step.</summary>
    public void SetLocalTime(float localtime)
    {
        (LocalTime, DeltaTime, ignoreDeltaTime, UpdateMethod) = (localtime, 0, true, UpdateMethods.SetLocal);
        TimesSet++;
        InvalidateCacheTimeStamp();
        CalculateValues();
    }

    /// <summary>Brings the clock up to date, and its parents before it.</summary>
    public void CalculateValues(bool forceCalculate = false)
    {
        if (IsDelayed || (!forceCalculate && cacheTimeStamp == TimeManager.FrameCount))
            return;

        cacheTimeStamp = TimeManager.FrameCount;
        if (inheritMethod == InheritMethods.Managed)
            (DeltaTime, ignoreDeltaTime) = (0, true);

        if (inheritMethod != InheritMethods.Local && ParentTimeModifier == null)
            ParentTimeModifier = Transform.Parent.Alive?.Host.Above<TimeModifier>();

        if (inheritMethod == InheritMethods.Local || ParentTimeModifier == null)
            RunAlone();
        else
            Follow(ParentTimeModifier, forceCalculate);

        Time = DecodeTime(ClampStartTime, ClampEndTime, clampMode, LocalTime, out var increments);
        Increments = increments;
        if (clampMode == ClampModes.Clamp)
            LocalTime = Maths.Clamp(LocalTime, 0, ClampEndTime - ClampStartTime);
    }

    /// <summary>Takes over the time and all settings but the delta mode.</summary>
    public void Copy(TimeModifier mod)
    {
        LocalTime = mod.LocalTime;
        (timeScale, timeScaleRandom, InternalTimeScale) = (mod.timeScale, mod.timeScaleRandom, mod.InternalTimeScale);
        (StartDelay, delayLeft) = (mod.StartDelay, mod.delayLeft);
        (clampMode, ClampStartTime, ClampEndTime) = (mod.ClampMode, mod.ClampStartTime, mod.ClampEndTime);
        (ParentTimeModifier, UpdateMethod, inheritMethod) =
            (mod.ParentTimeModifier, mod.UpdateMethod, mod.inheritMethod);
        (cacheTimeStamp, ignoreDeltaTime) = (-1, true);
        CalculateValues();
    }

    public void Reset() => (ParentTimeModifier, LocalTime, Time, DeltaTime, Increments) = (null, 0, 0, 0, 0);

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
        // The object has woken before this notice: a range that was played since then keeps its start.
        var start = TimesSet == timesSetWhenPutAway ? 0 : LocalTime;
        Reset();
        OnCreated();
        if (start != 0)
            SetLocalTime(start);
    }

    public void PoolObject_OnDestroy()
    {
        timesSetWhenPutAway = TimesSet;
        OnDestroyed();
    }

    internal static TimeModifier? Nearest(SceneObject? go) =>
        go.Alive?.Above<TimeModifier>().Alive ?? TimeManager.RootTimeModifier;

    protected override void OnCreated()
    {
        TimeManager.Create();
        (cacheTimeStamp, ignoreDeltaTime, clampMode) = (-1, true, ClampMode);
        DrawTimeScale();
        delayLeft = StartDelay < 0 ? -StartDelay * Rng.Value : StartDelay;
        if (DeltaTimeMode == DeltaTimeModes.Realtime)
            EnableRealtimeUpdate = true;
    }

    protected override void OnStep()
    {
        if (IsDelayed)
            delayLeft = MathF.Max(delayLeft - DecodeDeltaTime(DeltaTimeMode), 0);
        else if (UpdateMethod == UpdateMethods.SetLocal)
            UpdateMethod = UpdateMethods.Update;
        else
            CalculateValues();
    }

    protected override void OnDestroyed() => ParentTimeModifier = null;

    void DrawTimeScale() =>
        InternalTimeScale = timeScaleRandom == 0 ? timeScale : timeScale + Rng.Value * timeScaleRandom;

    void RunAlone()
    {
        if (!ignoreDeltaTime)
        {
            DeltaTime = InternalTimeScale * DecodeDeltaTime(DeltaTimeMode);
            LocalTime += DeltaTime;
        }

        ignoreDeltaTime = false;
        if (inheritMethod != InheritMethods.Local && TimeManager.RootTimeModifier != this)
            ParentTimeModifier = TimeManager.RootTimeModifier;
    }

    // The step that is added is the one found last time, so a time that was just set stays as it is.
    void Follow(TimeModifier parent, bool forceCalculate)
    {
        parent.CalculateValues(forceCalculate);
        var mirrors = inheritMethod == InheritMethods.FromParent;
        LocalTime = mirrors ? parent.Time : LocalTime + DeltaTime;
        DeltaTime = DecodeDeltaTime(mirrors ? parent.DeltaTime : InternalTimeScale * parent.DeltaTime, DeltaTimeMode);
    }
}
