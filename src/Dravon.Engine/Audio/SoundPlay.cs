namespace Dravon.Engine;

/// <summary>One play of an event. Every step it tells its voice how loud and how high to be.</summary>
sealed class SoundPlay
{
    // Long enough for one block of the mixer to reach silence: cutting a wave off clicks.
    const float ShortestFade = 0.03f;
    const float WidestPan = 0.6f;

    AudioGroup? group;
    Vector3? place;
    float fade, fadePerSecond, variedPitch;

    public SoundEvent Event { get; private set; } = null!;

    /// <summary>Stays set when the object is destroyed, and then equals null.</summary>
    public SceneObject? On { get; private set; }

    public Voice Voice { get; private set; } = null!;

    public SoundControls Controls { get; } = new();

    public bool Paused { get; set; }

    public bool Stopping { get; private set; }

    /// <summary>Seconds since it began.</summary>
    public float Age { get; private set; }

    public bool Over => Voice.Ended || (Stopping && fade <= -1);

    public void Begin(SoundEvent played, AudioGroup? inGroup, SceneObject? on, float pitch, bool fadeIn)
    {
        (Event, group, On, variedPitch, Voice) = (played, inGroup, on.Alive, pitch, Mixer.Take());
        (place, Paused, Stopping, Age) = (null, false, false, 0);
        (fade, fadePerSecond) = fadeIn && played.FadeIn > 0 ? (0, 1 / played.FadeIn) : (1f, 0f);
        Controls.Reset();
    }

    public void End()
    {
        Mixer.Release(Voice);
        On = null;
    }

    public bool IsIn(AudioGroup holder) => holder.Holds(group);

    public void Stop(float seconds)
    {
        if (!Stopping)
        {
            lock (Mixer.Gate)
                Event.LeftAt = Voice.Time;
        }

        fadePerSecond = MathF.Min(Stopping ? fadePerSecond : 0, -1 / MathF.Max(seconds, ShortestFade));
        Stopping = true;
    }

    public void Step(float seconds)
    {
        Age += seconds;
        if (On != null && On.ActiveInHierarchy)
            place = Event.Range > 0 ? On.Transform.Position : null;
        else if (!ReferenceEquals(On, null) && Voice.Loops)
            Stop(Event.Fade);

        // One more step at silence, for the mixer to get there.
        fade = Stopping && fade == 0 ? -1 : Maths.Clamp01(fade + fadePerSecond * seconds);
        var volume = MathF.Max(fade, 0) * Event.Volume * Event.Controls.Volume * Controls.Volume;
        var pitch = variedPitch * Event.Controls.Pitch * Controls.Pitch;
        foreach (var curve in Event.Curves)
        {
            if (!Controls.Parameters.TryGetValue(curve.Parameter, out var value))
                value = Event.Controls.Parameters.GetValueOrDefault(curve.Parameter);
            volume *= curve.Volume?.At(value) ?? 1;
            pitch *= curve.Pitch?.At(value) ?? 1;
        }

        Voice.Follow(group, Placed() * volume, pitch, Paused);
    }

    Vector2 Placed()
    {
        if (place is not { } position || Audio.Listener == null)
            return Vector2.One;

        var way = position - Audio.Listener.Position;
        var pan = Vector3.Dot(way.Normalized, Audio.Listener.Right) * WidestPan;
        return Vector2.Min(new(1 - pan, 1 + pan), Vector2.One) * Maths.Clamp01(1 - way.Length() / Event.Range);
    }
}
