namespace Dravon.Engine;

/// <summary>One clip of a clip player. With speed 0 it can be scrubbed by its time.</summary>
public sealed class ClipState
{
    internal ClipState(Clip clip) => (Clip, Loop) = (clip, clip.Loop ?? false);

    public Clip Clip { get; }

    public string Name => Clip.Name;

    public float Length => Clip.Length;

    public bool Enabled { get; set; }

    public bool Loop { get; set; }

    public float Weight { get; set; } = 1;

    public float Speed { get; set; } = 1;

    /// <summary>Seconds.</summary>
    public float Time { get; set; }
}
