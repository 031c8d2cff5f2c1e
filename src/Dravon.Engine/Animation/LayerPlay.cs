/*
 * Runs the states of one layer and mixes their pose into the animator's. Advance tests the
 * transitions, moves the times, ends a fade that is over and collects events; RootMotion and
 * ApplyTo then read what it left. Go puts a state into Current at once, or into Next for a fade,
 * and EndFade swaps the two. The parameter array is shared with the caller, and triggers that are
 * used up are written back to it.
 */
namespace Dravon.Engine;

/// <summary>One layer of one animator: the state it is in, and the one it fades to.</summary>
sealed class LayerPlay(AnimatorGraph.Layer layer, Rig rig, float[] parameters)
{
    /// <summary>
    /// Anything not longer switches at once, which also keeps NextShare from dividing by zero.
    /// </summary>
    const float ShortestFade = 1e-4f;

    readonly Track posed = new(rig.Set);
    /// <summary>
    /// Only in an adding layer: the pose that means "no change", mixed with the same shares as the
    /// real one and then subtracted.
    /// </summary>
    readonly Track? reference = layer.Adds ? new(rig.Set) : null;
    float fadeLength, fadeTime;
    /// <summary>
    /// Gives each start its own number, even when a state starts again.
    /// </summary>
    int serials;

    // A fade was cut short by another: that one starts from the mixed pose as it was, so that nothing jumps.
    bool frozen;
    /// <summary>
    /// Whether ApplyTo has made a pose since the last restart; without one there is nothing to
    /// freeze.
    /// </summary>
    bool hasPose;
    (bool[]? Bones, int RigVersion) mask;

    public AnimatorGraph.Layer Layer => layer;

    public StatePlay Current { get; private set; } = new();

    /// <summary>Without a state unless a fade runs.</summary>
    public StatePlay Next { get; private set; } = new();

    /// <summary>Counts the changes of state that did not come from the state itself.</summary>
    public int Interruptions { get; private set; }

    float NextShare => Next.State == null ? 0 : Maths.Clamp01(fadeTime / fadeLength);

    public void Restart()
    {
        hasPose = false;
        Go(layer.Default, seconds: 0, at: 0, interrupts: true);
    }

    public void Go(AnimatorGraph.State? state, float seconds, float at, bool interrupts)
    {
        Interruptions += interrupts ? 1 : 0;
        // Noted before EndFade, which clears Next. After it, the state that was being faded to is
        // the one now left.
        var wasFading = Next.State != null;
        if (wasFading)
            EndFade();

        // Written this way round so that NaN also switches at once.
        if (!(seconds > ShortestFade))
        {
            Current.Begin(state, at, ++serials, parameters);
            return;
        }

        (fadeLength, fadeTime, frozen) = (seconds, 0, wasFading && hasPose);
        Next.Begin(state, at, ++serials, parameters);
        if (!frozen)
            return;

        // Copied now, because the next Blend clears the mixed pose.
        posed.Frozen.CopyFrom(posed.Now);
        reference?.Frozen.CopyFrom(reference.Now);
    }

    public void Advance(float seconds, List<ClipEvent> due)
    {
        // Before the times move, so "after" is judged by the time that the last step reached.
        TestTransitions();
        Current.Advance(seconds, parameters);
        Next.Advance(seconds, parameters);
        // The fade counts forward even when time runs backward.
        if (Next.State != null && (fadeTime += MathF.Abs(seconds)) >= fadeLength)
            EndFade();

        // A layer without weight sends no events, though its states move on.
        if (Weight > 0)
        {
            Current.CollectEvents(due);
            Next.CollectEvents(due);
        }
    }

    public RootStep RootMotion() => RootStep.Lerp(
        Current.RootMotion(Current.Before, Current.Time), Next.RootMotion(Next.Before, Next.Time), NextShare);

    /// <summary>Lays its pose on what the layers before it have made.</summary>
    public void ApplyTo(Pose pose)
    {
        var weight = Weight;
        if (weight == 0)
            return;

        // The mask is made again only when the rig's version changes; without one the bones stay
        // null and the whole pose is written.
        if (layer.Mask.Length > 0 && mask.RigVersion != rig.Version)
            mask = (rig.Mask(layer.Mask), rig.Version);

        hasPose = true;
        Blend(posed, pose, asReference: false);
        if (reference != null)
        {
            Blend(reference, pose, asReference: true);
            pose.AddDifference(reference.Now, posed.Now, weight, mask.Bones);
        }
        else if (weight == 1 && mask.Bones == null)
        {
            pose.CopyFrom(posed.Now);
        }
        else
        {
            pose.Override(posed.Now, weight, mask.Bones);
        }
    }

    /// <summary>
    /// The product is limited to 0 to 1: a layer weight of 0.5 with a parameter at 3 gives 1.
    /// </summary>
    float Weight => Maths.Clamp01(layer.Weight * (layer.WeightBy < 0 ? 1 : parameters[layer.WeightBy]));

    void Blend(Track track, Pose below, bool asReference)
    {
        var share = NextShare;
        track.Now.Clear();
        // At a share of 0.25, Next counts 0.25 and the rest 0.75. After a cut fade the rest is the
        // frozen pose, which stands still, and not Current.
        if (frozen)
            track.Now.Add(track.Frozen, 1 - share);
        else
            Current.AddTo(track.Now, 1 - share, below, asReference);
        if (share > 0)
            Next.AddTo(track.Now, share, below, asReference);
        track.Now.Normalise();
    }

    /// <summary>
    /// The two objects are used again: the one that was left becomes Next and is emptied.
    /// </summary>
    void EndFade()
    {
        (Current, Next, frozen) = (Next, Current, false);
        Next.Begin(null, 0, 0, parameters);
    }

    void TestTransitions()
    {
        var fading = Next.State != null;
        foreach (var transition in layer.Transitions)
        {
            var fromAny = transition.From == null;
            // While a fade runs, only transitions from any state are tested, so only they can cut
            // it short.
            if ((!fromAny && (fading || transition.From != Current.State)) || !Holds(transition, out var usesTrigger))
                continue;

            // What merely stays true must not start its state again in every step; a trigger may.
            if (fromAny && !usesTrigger && transition.To == (Next.State ?? Current.State))
                break;

            // Triggers are used up only once the whole transition holds; those of a failed one
            // stay set for later steps.
            foreach (var condition in transition.When)
            {
                if (condition.UsesTrigger)
                    parameters[condition.Parameter] = 0;
            }

            Go(transition.To, transition.Seconds, transition.At, interrupts: fromAny);
            return;
        }

        // During a fade the transitions from Current were passed over, so its time is not marked
        // as tested.
        if (!fading)
            Current.Tested = Current.Time;
    }

    /// <summary>
    /// All conditions must hold, and none at all counts as holding. "After" is measured on Current,
    /// even for a transition from any state.
    /// </summary>
    bool Holds(AnimatorGraph.Transition transition, out bool usesTrigger)
    {
        usesTrigger = false;
        foreach (var condition in transition.When)
        {
            if (!condition.Holds(parameters))
                return false;
            usesTrigger |= condition.UsesTrigger;
        }

        return transition.After is not { } share || Current.HasPassed(share);
    }

    sealed class Track(ClipSet set)
    {
        public Pose Now { get; } = new(set);

        /// <summary>
        /// Made when a fade is first cut short, so layers where that does not happen need no second
        /// pose.
        /// </summary>
        public Pose Frozen => field ??= new(set);
    }
}
