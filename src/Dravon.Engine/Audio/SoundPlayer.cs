namespace Dravon.Engine;

/// <summary>Plays one sound from any point in it, as a timeline needs.</summary>
public sealed class SoundPlayer : Script
{
    public Sound? Sound;
    public float Volume = 1;
    public bool Loop;

    /// <summary>The group whose loudness it shares, so that the player's switch silences it too.</summary>
    public string Group = "Group_SfxALL";

    Voice? voice;
    float startTime;

    /// <summary>Seconds into the sound. Set while it is silent, it is where the next play begins.</summary>
    [Runtime]
    public float Time
    {
        get
        {
            lock (Mixer.Gate)
                return voice?.Time ?? startTime;
        }
        set
        {
            value = float.IsFinite(value) ? value : 0;
            lock (Mixer.Gate)
            {
                if (IsPlaying)
                    voice!.Time = value;
                else
                    startTime = value;
            }
        }
    }

    public bool IsPlaying => voice is { Ended: false };

    public void Play()
    {
        var from = startTime;
        Stop();
        if (Sound == null || !ActiveAndEnabled)
            return;

        Mixer.Prepare();
        lock (Mixer.Gate)
        {
            voice = Mixer.Take();
            voice.Append(Sound, Loop);
            voice.Time = from;
            OnLateStep();
        }
    }

    public void Stop()
    {
        startTime = 0;
        if (voice == null)
            return;

        lock (Mixer.Gate)
            Mixer.Release(voice);
        voice = null;
    }

    protected override void OnLateStep()
    {
        lock (Mixer.Gate)
            voice?.Follow(Audio.Group(Group), new Vector2(Volume), pitch: 1, paused: false);
    }

    protected override void OnDisabled() => Stop();
}
