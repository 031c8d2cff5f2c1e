using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;

namespace Dravon.Engine;

/// <summary>
/// Adds up the voices on the sound device's thread. Without a device they keep time by the game's steps.
/// </summary>
static unsafe class Mixer
{
    public const int Rate = 48000;

    // Up to the knee the sum passes unchanged; beyond, it bends towards the ceiling instead of cracking. That leaves the
    // device's own filters the decibel by which they may overshoot.
    const float Knee = 0.8f, Ceiling = 0.88f;

    const float PauseFadeSeconds = 0.08f;

    // A sound server that has ended, or moves its programs to another device, needs a moment.
    const double PatienceSeconds = 3;

    public static readonly Lock Gate = new();

    static readonly List<Voice> Voices = [];
    static readonly Stack<Voice> Idle = [];
    static readonly Vector2[] Block = new Vector2[512];
    static SDL_AudioStream* speakers;
    static bool recording;
    static volatile bool paused;
    static float level = 1;
    static bool wasHeard;
    static double takenAt, lostAt = double.PositiveInfinity, triedAt = double.NegativeInfinity; // by Clock.Real

    static Mixer() => GameLoop.OnReset(Reset);

    /// <summary>The first sound opens the device, so that the game's start does not wait for it.</summary>
    public static bool WantsDevice { get; set; }

    /// <summary>Somebody takes the mix, so sounds must be decoded.</summary>
    public static bool IsHeard => speakers != null || recording;

    /// <summary>A silent voice without sounds that is already being mixed. Call it under the gate.</summary>
    public static Voice Take()
    {
        var voice = Idle.TryPop(out var idle) ? idle : new Voice();
        voice.Clear();
        Voices.Add(voice);
        return voice;
    }

    public static void Release(Voice voice)
    {
        Voices.Remove(voice);
        voice.Clear();
        Idle.Push(voice);
    }

    /// <summary>Not under the gate: the device takes a lock of its own before it asks for ours.</summary>
    public static void Prepare()
    {
        if (!WantsDevice || Clock.Real - triedAt < PatienceSeconds)
            return;

        triedAt = Clock.Real;
        var format = new SDL_AudioSpec { format = SDL3.SDL_AUDIO_F32, channels = 2, freq = Rate };
        if (SDL3.SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) != 0 || SDL3.SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            speakers = SDL3.SDL_OpenAudioDeviceStream(SDL3.SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, 0);

        WantsDevice = speakers == null && wasHeard;
        if (speakers == null)
        {
            if (!wasHeard)
                Log.Info($"No sound device, the game stays silent: {SDL3.SDL_GetError()}");
            return;
        }

        (wasHeard, takenAt, lostAt) = (true, Clock.Real, double.PositiveInfinity);
        SDL3.SDL_ResumeAudioStreamDevice(speakers);
    }

    /// <summary>The player has plugged in something to hear with. If it is the first, the next sound opens it.</summary>
    public static void NoticeNewDevice() => WantsDevice = speakers == null;

    /// <summary>Unplugged, or the system's sound server has ended.</summary>
    public static void NoticeLostDevice() => lostAt = Clock.Real;

    /// <summary>
    /// Lets go of a device that may play to nobody; the next sound opens one anew. A sound server that was started
    /// again is found in no other way. Not under the gate.
    /// </summary>
    public static void FollowDevice()
    {
        if (speakers == null || Clock.Real - Math.Min(lostAt, Volatile.Read(ref takenAt)) < PatienceSeconds)
            return;

        // Another driver would take the hardware from the server before that is back.
        if (SDL3.SDL_GetCurrentAudioDriver() is { } driver)
            SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, driver);
        Close();
        SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        WantsDevice = true;
    }

    /// <summary>The mix fades out, and then the voices stand still until it fades in again.</summary>
    public static void SetPaused(bool paused) => Mixer.paused = paused;

    public static void KeepTime(float seconds)
    {
        if (IsHeard)
            return;

        foreach (var voice in Voices)
            voice.Skip(seconds);
    }

    /// <summary>From now on voices move only by <see cref="Record"/>, which stands in for the device.</summary>
    public static void StartRecording() => recording = true;

    public static Vector2[] Record(float seconds)
    {
        var frames = new Vector2[(int)(seconds * Rate)];
        foreach (var voice in Voices)
            voice.WaitUntilDecoded();
        for (var at = 0; at < frames.Length; at += Block.Length)
            Mix(frames.AsSpan(at, Math.Min(Block.Length, frames.Length - at)));
        return frames;
    }

    static void Mix(Span<Vector2> block)
    {
        block.Clear();
        var wanted = paused ? 0 : 1;
        if (wanted == 0 && level == 0)
            return;

        lock (Gate)
        {
            foreach (var voice in Voices)
                voice.AddTo(block);
        }

        if (level != wanted)
        {
            foreach (ref var frame in block)
                frame *= level = Maths.MoveTowards(level, wanted, 1 / (PauseFadeSeconds * Rate));
        }

        foreach (ref var value in MemoryMarshal.Cast<Vector2, float>(block))
        {
            if (MathF.Abs(value) - Knee is > 0 and var over)
                value = MathF.CopySign(Knee + (Ceiling - Knee) * over / (over + Ceiling - Knee), value);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(nint user, SDL_AudioStream* stream, int bytesWanted, int bytesInAll)
    {
        Volatile.Write(ref takenAt, Clock.Real);
        for (int frames; (frames = Math.Min(bytesWanted / sizeof(Vector2), Block.Length)) > 0;)
        {
            Mix(Block.AsSpan(0, frames));
            fixed (Vector2* first = Block)
                SDL3.SDL_PutAudioStreamData(stream, (nint)first, frames * sizeof(Vector2));
            bytesWanted -= frames * sizeof(Vector2);
        }
    }

    static void Close()
    {
        if (speakers != null)
            SDL3.SDL_DestroyAudioStream(speakers);
        speakers = null;
    }

    static void Reset()
    {
        Close();
        Voices.Clear();
        recording = WantsDevice = wasHeard = paused = false;
        level = 1;
    }
}
