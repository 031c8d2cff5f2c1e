namespace Dravon.Engine;

/// <summary>Plays clips on the objects below its own, without a controller.</summary>
public sealed class ClipPlayer : Animated
{
    readonly List<ClipState> states = [];
    Rig? rig;
    Pose? pose;
    bool begun;

    /// <summary>The one that plays when no name is given.</summary>
    public Clip? Clip { get; set; }

    /// <summary>Others that can be played by name.</summary>
    public List<Clip?> Clips { get; set; } = [];

    /// <summary>Plays <see cref="Clip"/> each time the object becomes active.</summary>
    public bool PlayAtStart { get; set; }

    public IReadOnlyList<ClipState> States
    {
        get
        {
            Include(Clip);
            foreach (var clip in Clips)
                Include(clip);
            return states;
        }
    }

    /// <summary>That of <see cref="Clip"/>.</summary>
    public ClipState? DefaultState
    {
        get
        {
            var known = States;
            for (var i = 0; i < known.Count; i++)
            {
                if (known[i].Clip == Clip)
                    return known[i];
            }

            return null;
        }
    }

    public bool IsPlaying => states.Exists(static state => state.Enabled);

    /// <summary>Stops the others. A clip that is playing already goes on, unless it is to restart.</summary>
    public void Play(string? name = null, bool restart = false)
    {
        begun = true;
        var known = States;
        var chosen = -1;
        for (var i = 0; i < known.Count && chosen < 0; i++)
            chosen = (name == null ? known[i].Clip == Clip : known[i].Name == name) ? i : -1;
        if (chosen < 0)
        {
            if (name != null)
                Log.Warn($"{this} has no clip \"{name}\".");
            return;
        }

        var state = states[chosen];
        var time = state.Enabled && !restart ? state.Time : state.Speed < 0 ? state.Length : 0;
        Stop();
        (state.Enabled, state.Weight, state.Time) = (true, 1, time);
    }

    /// <summary>Rewinds all clips. What they moved stays as it is.</summary>
    public void Stop()
    {
        begun = true;
        foreach (var state in states)
            (state.Enabled, state.Time) = (false, 0);
    }

    private protected override void Animate(float seconds, List<ClipEvent> due)
    {
        if (!begun && PlayAtStart)
            Play();
        begun = true;

        var sum = 0f;
        foreach (var state in states)
            sum += state.Enabled && state.Weight > 0 ? state.Weight : 0;
        if (sum == 0)
            return;

        if (rig == null || pose == null)
        {
            rig = new Rig(new ClipSet(states.Select(state => state.Clip), []), Host, RestOfBone);
            pose = new Pose(rig.Set);
        }

        rig.FollowSkeleton();
        pose.Clear();
        pose.Add(rig.Rest, MathF.Max(0, 1 - sum));
        foreach (var state in states)
        {
            if (state.Enabled && state.Weight > 0)
                pose.Add(state.Clip, Advance(state, seconds, due), state.Weight / MathF.Max(sum, 1), rig.Rest);
        }

        pose.Normalise();
        rig.Write(pose);
    }

    private protected override void Deactivated()
    {
        Stop();
        begun = false;
    }

    /// <returns>The share to show. A single pass shows its end once, and then is over.</returns>
    static float Advance(ClipState state, float seconds, List<ClipEvent> due)
    {
        var before = float.IsFinite(state.Time) ? state.Time / state.Length : 0;
        var now = before + (float.IsFinite(state.Speed) ? seconds * state.Speed / state.Length : 0);
        state.Clip.CollectEvents(before, now, state.Loop, due);
        state.Time = now * state.Length;
        if (!state.Loop && (now > before ? now >= 1 : now < before && now <= 0))
            (state.Enabled, state.Time) = (false, 0);
        return Engine.Clip.ShareAt(now, state.Loop);
    }

    void Include(Clip? clip)
    {
        if (clip == null)
            return;

        foreach (var state in states)
        {
            if (state.Clip == clip)
                return;
        }

        states.Add(new ClipState(clip));
        rig = null;
    }
}
