namespace Dravon;

/// <summary>One picture in a stack, and how it is coloured and laid over those below.</summary>
public sealed class TextureLayer
{
    public enum BlendMode
    {
        Normal,
        Additive,
        Subtractive,
        Multiply,
        Screen,
        Overlay,
        SoftLight,
    }

    /// <summary>Must be readable.</summary>
    public Texture? Texture;

    public Texture? CompoundTexture;

    /// <summary>Where the layer's first pixel lands, in pixels.</summary>
    public Vector2 Offset;

    [AlsoNamed("blendMode")]
    public BlendMode Blend;

    public float Opacity = 1;
    public float Red = 1;
    public float Green = 1;
    public float Blue = 1;

    // Added to those of the tinted colour; the hue in degrees.
    public float Hue;
    public float Saturation;
    public float Value;

    /// <summary>The layer could not be read when it was last combined.</summary>
    public bool ErrorReadWrite;

    internal float BlendChannel(float below, float own) => Blend == BlendMode.Normal ? own : float.Clamp(Blend switch
    {
        BlendMode.Normal => own,
        BlendMode.Additive => below + own,
        BlendMode.Subtractive => below - own,
        BlendMode.Multiply => below * own,
        BlendMode.Screen => 1 - (1 - below) * (1 - own),
        BlendMode.Overlay => below < 0.5f ? 2 * below * own : 1 - 2 * (1 - below) * (1 - own),
        BlendMode.SoftLight => below < 0.5f
            ? 2 * below * own + below * below * (1 - 2 * own)
            : 2 * below * (1 - own) + MathF.Sqrt(below) * (2 * own - 1),
    }, 0, 1);
}
