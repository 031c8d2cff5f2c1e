namespace Dravon.Engine;

/// <summary>
/// A sun that shines along its own z. A camera is lit by the strongest one that reaches what it sees.
/// </summary>
public sealed class Light : Component
{
    internal static readonly Colour Daylight = Colour.FromBytes(0xff, 0xf0, 0xcf);

    static readonly List<Light> Active = [];

    public Colour Colour = Daylight;

    /// <summary>1 is a clear day.</summary>
    public float Intensity = 1;

    /// <summary>The layers it shines on.</summary>
    public int Mask = -1;

    public bool Shadows = true;

    /// <summary>
    /// Of equally strong ones the last to be enabled, so that a screen's own light wins over the level's.
    /// </summary>
    internal static Light? Strongest(int layers)
    {
        Light? strongest = null;
        foreach (var light in Active)
        {
            if ((light.Mask & layers) != 0 && (strongest == null || light.Intensity >= strongest.Intensity))
                strongest = light;
        }

        return strongest;
    }

    protected override void OnEnabled() => Active.Add(this);

    protected override void OnDisabled() => Active.Remove(this);
}
