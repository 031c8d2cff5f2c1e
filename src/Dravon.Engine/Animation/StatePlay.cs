using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>One state while it is played. All its clips stand at the same share, so that feet stay in step.</summary>
sealed class StatePlay
{
    const float MostPassesPerStep = 1000;

    readonly List<MixedClip> mix = new(8);
    float length, multiplier;

    public AnimatorGraph.State? State { get; private set; }

    /// <summary>Tells this play from other plays, also of the same state.</summary>
    public int Serial { get; private set; }

    /// <summary>In passes since it began; it goes on counting after a single pass has ended.</summary>
    public double Time { get; private set; }

    /// <summary>The time before the last advance.</summary>
    public double Before { get; private set; }

    /// <summary>The time when transitions out of it were last tested.</summary>
    public double Tested { get; set; }

    public bool Loop => State?.Loop ?? false;

    public AnimatorState Report => State is { } state
        ? new(state.Path, state.Name, state.Tag, (float)Time, length, state.Speed, multiplier, state.Loop)
        : default;

    ReadOnlySpan<MixedClip> Mix => CollectionsMarshal.AsSpan(mix);

    public void Begin(AnimatorGraph.State? state, float at, int serial, float[] parameters)
    {
        (State, Serial) = (state, serial);
        Time = Tested = float.IsFinite(at) ? at : 0;
        Advance(0, parameters);
    }

    public void Advance(float seconds, float[] parameters)
    {
        mix.Clear();
        Before = Time;
        if (State == null)
            return;

        State.Motion.Mix(parameters, weight: 1, speed: 1, mix);
        length = mix.Count == 0 ? 1 : 0;
        foreach (var part in Mix)
            length += part.Seconds * part.Weight;

        multiplier = State.SpeedBy < 0 ? 1 : parameters[State.SpeedBy];
        var passes = seconds * State.Speed * multiplier / length;
        Time += float.IsNaN(passes) ? 0 : Math.Clamp(passes, -MostPassesPerStep, MostPassesPerStep);
    }

    /// <summary>A loop passes a share below 1 once in every pass.</summary>
    public bool HasPassed(float share) => Loop && share is > 0 and < 1
        ? Math.Floor(Time - share) > Math.Floor(Tested - share)
        : Time >= share;

    /// <param name="reference">
    /// The frames that mean "no change" in an adding layer, instead of the present ones.
    /// </param>
    public void AddTo(Pose pose, float weight, Pose otherwise, bool reference)
    {
        if (mix.Count == 0)
            pose.Add(otherwise, weight);

        var share = reference ? 0 : Clip.ShareAt(Time, Loop);
        foreach (var (clip, part, _) in Mix)
            pose.Add(reference ? clip.Reference.Alive ?? clip : clip, share, part * weight, otherwise);
    }

    public RootStep RootMotion(double from, double to)
    {
        var (step, sum) = (RootStep.None, 0f);
        foreach (var (clip, weight, _) in Mix)
            step = RootStep.Lerp(step, clip.RootMotion(from, to, Loop), weight / (sum += weight));
        return step;
    }

    /// <summary>Only the heaviest clip of a blend speaks, or every footfall would come twice.</summary>
    public void CollectEvents(List<ClipEvent> due)
    {
        var heaviest = default(MixedClip);
        foreach (var part in Mix)
            heaviest = part.Weight > heaviest.Weight ? part : heaviest;
        heaviest.Clip.Alive?.CollectEvents(Before, Time, Loop, due);
    }
}
