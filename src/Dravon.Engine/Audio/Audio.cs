/*
 * Turns posted names into running sounds and keeps them going. Post looks for an event first, then
 * a group; playing an event passes MakeRoom, then Begin adds a SoundPlay to Plays and fills its
 * Voice. Step advances the plays and moves finished ones to Idle for reuse. Code that starts or
 * steps plays holds Mixer.Gate, because the device's thread mixes the voices under it, while
 * Prepare and FollowDevice must run before the gate is taken.
 */
namespace Dravon.Engine;

/// <summary>Sound by the names of events and groups, which .sounds files give their meaning.</summary>
public static partial class Audio
{
    /// <summary>
    /// Counts plays of all events together, also those that are fading out.
    /// </summary>
    const int MostPlays = 48;

    /// <summary>Plays of one recording that begin this close are heard as one, only louder and hollow.</summary>
    const float EchoSeconds = 0.05f;

    static readonly List<SoundPlay> Plays = []; // the oldest first
    static readonly Stack<SoundPlay> Idle = [];
    /// <summary>
    /// NextChance stays below 1, so the result is 0 to count - 1: 0.75 of 4 gives 3.
    /// </summary>
    static readonly Func<int, int> ChanceBelow = count => (int)(NextChance() * count);

    // Its own generator: whether a sound is heard must not change what happens in the game.
    static uint chance = 1;

    static Audio() => GameLoop.OnReset(Reset);

    /// <summary>Where sounds with a range are heard from.</summary>
    public static Transform? Listener { get; set; }

    /// <param name="name">Of an event or a group.</param>
    /// <param name="on">Where it sounds. For all actions but play: only that object's sounds.</param>
    /// <param name="value">The factor, for volume and pitch.</param>
    /// <returns>False if nothing has that name.</returns>
    public static bool Post(string name, SceneObject? on = null, AudioAction action = AudioAction.Play, float value = 0)
    {
        // With no bank loaded, a group that code has already asked for can still be set.
        if (!Ready)
            return Groups.TryGetValue(name, out var early) && Act(early, action, value);
        if (Events.TryGetValue(name, out var sound))
            return action == AudioAction.Play ? Play(sound, on) : Act(sound, on, action, value);
        if (Groups.TryGetValue(name, out var group))
            return Act(group, action, value);

        if (name.Length > 0)
            Log.WrongName("sound event or group", name, on.Alive?.Path);
        return false;
    }

    /// <summary>
    /// Moves an event along its curves: one object's sound, or without an object all, present and to come.
    /// </summary>
    public static void SetParameter(string name, string parameter, float value, SceneObject? on = null)
    {
        if (!Ready || !Events.TryGetValue(name, out var sound))
            return;

        // ReferenceEquals, so that only a missing argument means all; a destroyed object still
        // means just its own sounds. The event's own Controls serve the plays to come.
        if (ReferenceEquals(on, null))
            sound.Controls.Parameters[parameter] = value;
        foreach (var play in Plays)
        {
            if (Matches(play, sound, on))
                play.Controls.Parameters[parameter] = value;
        }
    }

    /// <summary>Whether an event or a group has this name.</summary>
    public static bool Knows(string name) => Ready && (Events.ContainsKey(name) || Groups.ContainsKey(name));

    /// <summary>A paused sound counts, one that is fading out after a stop does not.</summary>
    public static bool IsPlaying(string name, SceneObject? on = null)
    {
        // Looks at events alone: a group's name gives false, and asking does not load the files.
        if (!Events.TryGetValue(name, out var sound))
            return false;

        lock (Mixer.Gate)
        {
            foreach (var play in Plays)
            {
                if (Matches(play, sound, on) && !play.Over)
                    return true;
            }
        }

        return false;
    }

    public static void StopAll(float fade = 0)
    {
        foreach (var play in Plays)
            play.Stop(fade);
    }

    internal static void Step(float seconds)
    {
        Mixer.FollowDevice();
        lock (Mixer.Gate)
        {
            Mixer.KeepTime(seconds);
            // Backwards, since Remove shifts the later plays down.
            for (var i = Plays.Count - 1; i >= 0; i--)
            {
                Plays[i].Step(seconds);
                if (Plays[i].Over)
                    Remove(i);
            }
        }
    }

    /// <summary>
    /// A play that is fading out no longer matches: it cannot be acted on again and does not block
    /// or count against a new one.
    /// </summary>
    static bool Matches(SoundPlay play, SoundEvent sound, SceneObject? on) =>
        play.Event == sound && !play.Stopping && (ReferenceEquals(on, null) || ReferenceEquals(play.On, on));

    static bool Play(SoundEvent sound, SceneObject? on)
    {
        Mixer.Prepare();
        sound.Load();
        lock (Mixer.Gate)
        {
            // Still true: the name was known, and false from Post is kept for unknown names.
            if (!MakeRoom(sound, on))
                return true;

            // Drawn once, so that all layers share one pitch. With Vary 0.1 the factor runs from
            // 0.9 to 1.1; a draw of 0.75 gives 1.05.
            var pitch = sound.Pitch * (1 + sound.Vary * (2 * NextChance() - 1));
            // All starts one play for each sound, together. Sequence queues every sound in one
            // voice, and the other ways choose a single one.
            for (var layer = 0; layer < (sound.Pick == SoundEvent.Picking.All ? sound.Count : 1); layer++)
            {
                var play = Begin(sound, on, pitch, fadeIn: true);
                if (sound.Pick == SoundEvent.Picking.Sequence)
                {
                    for (var i = 0; i < sound.Count; i++)
                        sound.Append(i, play.Voice);
                }
                else
                {
                    sound.Append(sound.Pick == SoundEvent.Picking.All ? layer : sound.Choose(ChanceBelow), play.Voice);
                }

                // The right side is read first, so the stored position is used once and then
                // cleared.
                if (sound.Resumes)
                    (play.Voice.Time, sound.LeftAt) = (sound.LeftAt, 0);
                play.Step(0);
            }
        }

        return true;
    }

    /// <returns>False if this object is looping that event already, or all its sounds have begun just now.</returns>
    static bool MakeRoom(SoundEvent sound, SceneObject? on)
    {
        var (playing, echoes) = (0, 0);
        foreach (var play in Plays)
        {
            if (!Matches(play, sound, null) || play.Over)
                continue;
            if (ReferenceEquals(play.On, on) && play.Voice.Loops)
                return false;
            playing++;
            if (play.Age < EchoSeconds && !play.Voice.Loops && sound.Range == 0)
                echoes++;
        }

        // One echo is allowed per sound of the event. With All and three sounds, one post makes
        // three young plays, and a second within 0.05 seconds is refused. An event without sounds
        // ends here too.
        if (echoes >= sound.Count)
            return false;

        // Leaves room for the new post within Limit. With Limit 3 and three single plays, 3 - 2 =
        // 1, so the oldest stops; with All, Limit 2 and two layers, four plays give 4 - 2 = 2, one
        // whole post.
        var excess = playing - (sound.Limit - 1) * (sound.Pick == SoundEvent.Picking.All ? sound.Count : 1);
        foreach (var play in Plays)
        {
            if (Matches(play, sound, null) && !play.Over && excess-- > 0)
                play.Stop(0);
        }

        // Gives up the oldest play that is stopping or does not loop. If all are loops, FindIndex
        // gives -1 and Max turns that into the oldest one.
        while (Plays.Count >= MostPlays)
            Remove(Math.Max(0, Plays.FindIndex(static play => play.Stopping || !play.Voice.Loops)));
        return true;
    }

    static bool Act(SoundEvent sound, SceneObject? on, AudioAction action, float value)
    {
        // Without an object, volume and pitch go to the event's shared Controls and return before
        // the single plays are touched.
        var forAll = ReferenceEquals(on, null);
        if (action == AudioAction.ResetSequence)
            sound.Rewind();
        else if (action == AudioAction.AdvanceSequence && sound.Pick == SoundEvent.Picking.Next)
            sound.Choose(ChanceBelow);
        else if (forAll && action is AudioAction.Volume or AudioAction.Pitch)
            return Set(sound.Controls, action, value);

        lock (Mixer.Gate)
        {
            // LeaveLoop appends to Plays, which would break a foreach; counting down also never
            // reaches the play it added.
            for (var i = Plays.Count - 1; i >= 0; i--)
            {
                var play = Plays[i];
                if (!Matches(play, sound, on))
                    continue;

                if (action == AudioAction.Stop)
                    play.Stop(sound.Fade);
                else if (action is AudioAction.Pause or AudioAction.Resume)
                    play.Paused = action == AudioAction.Pause;
                else if (action == AudioAction.AdvanceSequence && play.Voice.Loops)
                    LeaveLoop(play);
                else
                    Set(play.Controls, action, value);
            }
        }

        return true;
    }

    /// <summary>
    /// Play and the two sequence actions change nothing on a group, yet give true because the name
    /// exists.
    /// </summary>
    static bool Act(AudioGroup group, AudioAction action, float value)
    {
        if (action == AudioAction.Volume)
            group.Volume = value;
        else if (action == AudioAction.Pitch)
            group.Pitch = value;
        else if (action is AudioAction.Pause or AudioAction.Resume)
            group.Paused = action == AudioAction.Pause;

        foreach (var play in Plays)
        {
            if (action == AudioAction.Stop && play.IsIn(group))
                play.Stop(play.Event.Fade);
        }

        return true;
    }

    static bool Set(SoundControls controls, AudioAction action, float value)
    {
        if (action == AudioAction.Volume)
            controls.Volume = value;
        else if (action == AudioAction.Pitch)
            controls.Pitch = value;
        return true;
    }

    /// <summary>
    /// Moves what follows the loop to a new play without fade-in or varied pitch. If something
    /// follows, the old play is cut at once; if nothing does, it fades out. The caller holds the
    /// gate.
    /// </summary>
    static void LeaveLoop(SoundPlay play)
    {
        var rest = Begin(play.Event, play.On, play.Event.Pitch, fadeIn: false);
        play.Voice.HandRestTo(rest.Voice);
        rest.Step(0);
        play.Stop(rest.Voice.Ended ? play.Event.Fade : 0);
    }

    static SoundPlay Begin(SoundEvent sound, SceneObject? on, float pitch, bool fadeIn)
    {
        var play = Idle.TryPop(out var idle) ? idle : new SoundPlay();
        // Group creates a group that no file has declared, so a name always finds one.
        play.Begin(sound, sound.GroupName == null ? null : Group(sound.GroupName), on, pitch, fadeIn);
        Plays.Add(play);
        return play;
    }

    static void Remove(int index)
    {
        Plays[index].End();
        Idle.Push(Plays[index]);
        Plays.RemoveAt(index);
    }

    /// <summary>
    /// The state wraps round in 32 bits. Its upper 24 bits fit a float exactly, so the result is at
    /// least 0 and below 1; from state 1 the first is about 0.236.
    /// </summary>
    static float NextChance() => ((chance = chance * 1664525 + 1013904223) >> 8) / (float)(1 << 24);

    static void Reset()
    {
        // The plays are dropped without End, as Mixer clears its voices in its own reset. Setting
        // chance back to 1 repeats the same draws.
        Plays.Clear();
        Idle.Clear();
        ForgetBanks();
        (Listener, chance) = (null, 1);
    }
}
