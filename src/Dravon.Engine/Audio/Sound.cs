using System.Diagnostics;
using NVorbis;
using static SDL.SDL3;

namespace Dravon.Engine;

/// <summary>An OGG file. It is decoded beside the game when it is first heard.</summary>
public sealed class Sound : EngineObject
{
    // Music is ten megabytes a minute: it stays decoded only while it plays.
    const float LongestKept = 6;

    // What is heard soon comes at once. The rest must leave the cores to a game that is loading.
    const float SecondsAtOnce = 5, HearingSpeeds = 8;
    const uint RestMs = 50;

    readonly byte[] file;
    readonly WeakReference<Samples?> decoded = new(null);
    Samples? kept;

    /// <exception cref="InvalidDataException">The bytes are no Vorbis sound.</exception>
    public Sound(byte[] ogg)
    {
        // Read by hand, because opening a decoder takes a thousand times as long. The first page names the format,
        // the last one counts the frames.
        var format = ogg.AsSpan().IndexOf("\u0001vorbis"u8);
        var lastPage = ogg.AsSpan().LastIndexOf("OggS\0\u0004"u8) is >= 0 and var whole
            ? whole
            : ogg.AsSpan().LastIndexOf("OggS\0"u8);
        if (format < 0 || format + 16 > ogg.Length || lastPage < 0 || lastPage + 14 > ogg.Length)
            throw new InvalidDataException("This is no OGG Vorbis file.");

        (file, Channels, Rate) = (ogg, ogg[format + 11], BitConverter.ToInt32(ogg, format + 12));
        var frames = BitConverter.ToInt64(ogg, lastPage + 6);
        if (Channels is not (1 or 2) || Rate is < 1000 or > 192000 || frames <= 0 || frames > Rate * 1200L)
            throw new InvalidDataException($"{Channels} channels, {Rate} Hz and {frames} frames cannot be played.");
        Frames = (int)frames;
    }

    public float Length => (float)Frames / Rate;

    internal int Channels { get; }

    internal int Rate { get; }

    internal int Frames { get; }

    /// <summary>What its file takes of the game's own memory.</summary>
    internal long Weight => file.Length;

    /// <summary>Answers at once; the samples fill from their beginning, far faster than they are played.</summary>
    internal Samples Decode()
    {
        if ((kept ?? (decoded.TryGetTarget(out var alive) ? alive : null)) is { } known)
            return known;

        var samples = new Samples(Frames * Channels);
        decoded.SetTarget(samples);
        kept = Length <= LongestKept ? samples : null;
        samples.Filling = Task.Factory.StartNew(() => Fill(samples), CancellationToken.None,
            Length > SecondsAtOnce ? TaskCreationOptions.LongRunning : TaskCreationOptions.None, TaskScheduler.Default);
        return samples;
    }

    void Fill(Samples samples)
    {
        try
        {
            var clock = Stopwatch.StartNew();
            using var reader = new VorbisReader(new MemoryStream(file));
            var block = new float[4096];
            var values = samples.Values;
            for (int at = 0, got; (got = reader.ReadSamples(block, 0, Math.Min(block.Length, values.Length - at))) > 0;)
            {
                for (var i = 0; i < got; i++)
                    values[at++] = (short)(Math.Clamp(block[i], -1, 1) * short.MaxValue);
                samples.Ready = at;
                while (!Clock.IsSet && at > AllowedAfter(clock.Elapsed))
                    SDL_Delay(RestMs);
            }
        }
        catch (Exception failure) // the decoder throws all kinds at damaged data; the rest of the sound is silence
        {
            Log.Error($"The sound {Name} is damaged", failure);
        }

        samples.Ready = samples.Values.Length;
    }

    double AllowedAfter(TimeSpan time) =>
        (SecondsAtOnce + time.TotalSeconds * HearingSpeeds) * Rate * Channels;

    internal sealed class Samples(int count)
    {
        /// <summary>How many of the values are there.</summary>
        public volatile int Ready;

        public short[] Values { get; } = new short[count];

        public Task Filling { get; set; } = Task.CompletedTask;
    }
}
