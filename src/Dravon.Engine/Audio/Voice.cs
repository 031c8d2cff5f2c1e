namespace Dravon.Engine;

/// <summary>One sound, or several in a row, on its way to the speakers. Touch it only under the mixer's gate.</summary>
sealed class Voice
{
    readonly List<(Sound Sound, Sound.Samples? Samples, bool Loops)> parts = [];
    int part;
    double frame;
    Vector2 heardGain;
    bool begun;

    /// <summary>Left and right. A change is spread over the next block, so that it does not click.</summary>
    public Vector2 Gain { get; private set; }

    public float Pitch { get; private set; }

    public bool Paused { get; private set; }

    public bool Ended => part >= parts.Count;

    /// <summary>It will not end by itself.</summary>
    public bool Loops
    {
        get
        {
            for (var i = part; i < parts.Count; i++)
            {
                if (parts[i].Loops)
                    return true;
            }

            return false;
        }
    }

    /// <summary>Seconds into the present sound.</summary>
    public float Time
    {
        get => Ended ? 0 : (float)(frame / parts[part].Sound.Rate);
        set => frame = Ended ? 0 : Math.Clamp(value * (double)parts[part].Sound.Rate, 0, parts[part].Sound.Frames);
    }

    public void Clear()
    {
        parts.Clear();
        (part, frame, begun, Gain, Pitch, Paused) = (0, 0, false, default, 1, false);
    }

    public void Append(Sound sound, bool loops) => parts.Add((sound, Mixer.IsHeard ? sound.Decode() : null, loops));

    /// <summary>Takes these values, with what the group and those above it add.</summary>
    public void Follow(AudioGroup? group, Vector2 gain, float pitch, bool paused)
    {
        for (; group != null; group = group.Parent)
        {
            gain *= group.Level * group.Volume * group.VolumeProperty;
            pitch *= group.Pitch;
            paused |= group.Paused;
        }

        Gain = float.IsFinite(gain.X + gain.Y) ? Vector2.Clamp(gain, default, new(4)) : default;
        Pitch = float.IsFinite(pitch) ? Math.Clamp(pitch, 0.01f, 8) : 1;
        Paused = paused;
        if (!begun)
            (heardGain, begun) = (paused ? default : Gain, true); // steps may pass before the first block is mixed
    }

    /// <summary>Hands over what follows the next loop, or else the present sound.</summary>
    public void HandRestTo(Voice other)
    {
        var last = Loops ? parts.FindIndex(part, static part => part.Loops) : part;
        for (var i = last + 1; i < parts.Count; i++)
            other.parts.Add(parts[i]);
    }

    public void WaitUntilDecoded()
    {
        foreach (var (_, samples, _) in parts)
            samples?.Filling.Wait();
    }

    /// <summary>Lets time pass unheard.</summary>
    public void Skip(double seconds)
    {
        for (seconds *= Pitch; !Paused && !Ended;)
        {
            var (sound, _, loops) = parts[part];
            frame += seconds * sound.Rate;
            if (loops || frame < sound.Frames)
            {
                frame %= sound.Frames;
                return;
            }

            (seconds, frame) = ((frame - sound.Frames) / sound.Rate, 0);
            part++;
        }
    }

    public void AddTo(Span<Vector2> block)
    {
        var wanted = Paused ? default : Gain;
        var gain = heardGain;
        heardGain = wanted;
        if (gain == default && wanted == default)
        {
            Skip((double)block.Length / Mixer.Rate);
            return;
        }

        var change = (wanted - gain) / block.Length;
        for (var at = 0; at < block.Length && !Ended;)
        {
            var (sound, samples, loops) = parts[part];
            var stride = Pitch * (double)sound.Rate / Mixer.Rate;
            var needed = Math.Min(sound.Frames, frame + stride * (block.Length - at) + 2) * sound.Channels;
            if (samples == null)
                parts[part] = (sound, samples = sound.Decode(), loops); // begun before there was a device
            if (samples.Ready < needed)
            {
                heardGain = frame > 0 ? default : heardGain; // a wave that is entered half-way would click
                return; // the decoder has only just begun: start a block later
            }

            var (values, channels, right) = (samples.Values, sound.Channels, sound.Channels - 1);
            for (; at < block.Length && frame < sound.Frames; at++, frame += stride, gain += change)
            {
                var whole = (int)frame;
                var a = whole * channels;
                var b = whole + 1 < sound.Frames ? a + channels : loops ? 0 : a;
                var value = Vector2.Lerp(
                    new(values[a], values[a + right]), new(values[b], values[b + right]), (float)(frame - whole));
                block[at] += value * gain * (1f / short.MaxValue);
            }

            if (frame < sound.Frames)
                return;

            frame = loops ? frame % sound.Frames : 0;
            part += loops ? 0 : 1;
        }
    }
}
