using static QOR.TimelineThreadCallbackData;

namespace QOR;

/// <summary>
/// One track of a timeline. Within its span it shows its object and animates it on a clock that starts with the span;
/// the object's particles, sound, animator and referenced timeline keep to that clock.
/// </summary>
public sealed class TimelineThread : TimeModifier
{
    /// <summary>A sound or an effect is moved only when it is this far out of step.</summary>
    const float MostDrift = 0.25f;

    /// <summary>The span in the timeline's time, from which the timeline makes the thread's record.</summary>
    public float From;

    /// <summary>Without one, the timeline's end.</summary>
    public float? To;

    public bool IsHidden;

    [AlsoNamed("animate")]
    public TimelineAnimationProperty[] Properties = [];

    int threadID;
    TimelineController? controllerObject;
    ParticleEffect? particles;
    float particlesTime;
    SoundPlayer? sound;
    Animator? animator;

    public int ThreadID
    {
        get => threadID;
        set
        {
            threadID = value;
            ThreadAnimation = GetTimelineController().Alive?.ValidateThreadID(ref threadID, this);
        }
    }

    /// <summary>Its record, once it is bound.</summary>
    public TimelineThreadAnimation? ThreadAnimation { get; private set; }

    public TimelineEvent? EventObject { get; internal set; }

    public TimelineObjectReference? TimelineObjectReference { get; private set; }

    /// <summary>Whether its object was active when it was last animated.</summary>
    public bool IsActiveInHierarchy { get; private set; }

    public float StartTime => GetThreadAnimation()?.StartTime ?? 0;

    public float EndTime => GetThreadAnimation()?.EndTime ?? 0;

    /// <summary>The thread callback has just refused to show or hide it.</summary>
    internal bool WasVetoed { get; private set; }

    // The object's own switch and no copy of it: a parent that hides the object leaves that switch on.
    bool IsLocalActive => Host.Active;

    /// <summary>The nearest timeline above it, else one beside it, else any; never one below it.</summary>
    public TimelineController? GetTimelineController()
    {
        if (controllerObject != null)
            return controllerObject;

        var found = Transform.Parent.Alive?.Host.Above<TimelineController>();
        for (var above = Transform.Parent; found == null && above != null; above = above.Parent)
            found = above.Host.Below<TimelineController>();
        found = found.Alive ?? SceneObject.First<TimelineController>();
        ThreadAnimation = null;
        return controllerObject = found != null && found.Transform.IsBelow(Transform) ? null : found;
    }

    public TimelineThreadAnimation? GetThreadAnimation()
    {
        if (ThreadAnimation == null && GetTimelineController() != null)
            BindTo(controllerObject!);
        return ThreadAnimation;
    }

    public void SetActive(bool active) => Host.Active = active;

    /// <summary>Shows or hides its object for this time of the timeline, and animates it.</summary>
    /// <returns>Whether it is shown.</returns>
    public bool Animate(float time, bool isSeeking)
    {
        if (GetThreadAnimation() is not { } record)
            return false;

        var shown = !record.IsHidden && record.StartTime <= time && time < record.EndTime;
        WasVetoed = shown != IsLocalActive && !MayChange(record, shown);
        if (WasVetoed)
            return false;

        SetActive(shown);
        if (!shown)
            return false;

        if (Host.ActiveInHierarchy != IsActiveInHierarchy)
        {
            IsActiveInHierarchy = Host.ActiveInHierarchy;
            BuildHasComponentsList();
            particlesTime = float.NegativeInfinity;
            TimelineObjectReference.Alive?.OnEnableReferencePlayMode();
        }

        if (InheritMethod == InheritMethods.CombineParent)
        {
            ParentTimeModifier = ParentTimeModifier.Alive ?? controllerObject.Alive?.GetTimeModifierComponent();
            SetLocalTime(time - record.StartTime);
        }

        AnimateThread(record, Time);
        AnimateThreadComponents(Time, isSeeking);
        return true;
    }

    /// <summary>Writes the record's properties as they are at this time of the thread.</summary>
    public void AnimateThread(TimelineThreadAnimation record, float time)
    {
        foreach (var property in record.AnimationProperties)
            property.Apply(this, time);
    }

    /// <summary>Stops its particles and sound, and rewinds its animator.</summary>
    public void Stop()
    {
        particles.Alive?.Stop();
        sound.Alive?.Stop();
        animator.Alive?.Play(0, 0);
    }

    internal void BindTo(TimelineController controller)
    {
        controllerObject = controller;
        ThreadAnimation = controller.ValidateThreadID(ref threadID, this);
    }

    internal TimelineThreadAnimation MakeRecord(TimelineController controller) => new()
    {
        StartTime = From,
        EndTime = To ?? controller.EndTime,
        IsHidden = IsHidden,
        AnimationProperties = Properties,
    };

    protected override void OnRead(Action<string> report)
    {
        foreach (var property in Properties)
        {
            if (property.FindFault(this) is { } fault)
                report($"the animated \"{property.PropertyName}\": {fault}");
        }
    }

    protected override void OnDisabled()
    {
        Stop();
        TimelineObjectReference.Alive?.OnDisableReference();
        IsActiveInHierarchy = false;
    }

    bool MayChange(TimelineThreadAnimation record, bool toShown) =>
        controllerObject.Alive?.ThreadCallback?.Invoke(new TimelineThreadCallbackData(
            controllerObject!, record, toShown ? CallbackTypes.OnEnable : CallbackTypes.OnDisable)) ?? true;

    void BuildHasComponentsList() => (particles, sound, animator, TimelineObjectReference) =
        (Get<ParticleEffect>(), Get<SoundPlayer>(), Get<Animator>(), Get<TimelineObjectReference>());

    void AnimateThreadComponents(float objectTime, bool isSeeking)
    {
        var speed = Clock.Delta == 0 ? 0 : MathF.Abs(DeltaTime / Clock.Delta);
        if (particles != null && !isSeeking)
            KeepInStep(particles, objectTime, speed);
        if (sound != null)
            KeepInStep(sound, objectTime, isSeeking);
        if (InheritMethod != InheritMethods.CombineParent)
            return;

        animator.Alive?.Speed = speed;
        TimelineObjectReference.Alive?.InstanceTimeline.Alive?.Time = objectTime;
    }

    void KeepInStep(ParticleEffect effect, float time, float speed)
    {
        effect.SimulationSpeed = speed;

        // It is begun once for each pass through the span: one that is shorter than its thread ends.
        var followed = MathF.Abs(time - particlesTime) <= MostDrift;
        particlesTime = time;
        if (followed)
            return;

        if (effect.Loop || time < MathF.Max(effect.Duration, MostDrift))
            effect.Play();

        // A span is entered a little after its start, which must not cost the burst at 0.
        effect.Time = time <= MostDrift ? 0 : time;
    }

    static void KeepInStep(SoundPlayer player, float time, bool isSeeking)
    {
        // One that is shorter than its thread ends; it is not played again and again from its last moment.
        if (player.Sound == null || time >= player.Sound.Length - 1f / Clock.Rate)
            return;
        if (player.IsPlaying && MathF.Abs(player.Time - time) <= MostDrift)
            return;

        player.Stop();
        player.Time = MathF.Max(time, 0);
        if (!isSeeking)
            player.Play();
    }
}
