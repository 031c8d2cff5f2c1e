namespace Dravon;

/// <summary>A colour as hue, saturation and value, for mixing colours without passing through grey.</summary>
public sealed class ColourHSV
{
    /// <summary>Degrees; -1 for grey and black, which have no hue.</summary>
    public float H;

    public float S;
    public float V;
    public float A = 1;

    public ColourHSV()
    {
    }

    public ColourHSV(float h, float s, float v, float a) => (H, S, V, A) = (h, s, v, a);

    /// <summary>The alpha is not taken over.</summary>
    public ColourHSV(Colour colour) => FromColour(colour);

    public void FromColour(Colour colour)
    {
        var min = MathF.Min(colour.R, MathF.Min(colour.G, colour.B));
        var max = MathF.Max(colour.R, MathF.Max(colour.G, colour.B));
        var spread = max - min;
        V = max;
        if (max == 0 || spread < 1e-6f * MathF.Abs(max))
        {
            H = -1;
            S = 0;
            return;
        }

        S = spread / max;
        if (colour.R == max)
            H = (colour.G - colour.B) / spread;
        else if (colour.G == max)
            H = 2 + (colour.B - colour.R) / spread;
        else
            H = 4 + (colour.R - colour.G) / spread;

        H *= 60;
        if (H < 0)
            H += 360;
    }

    public void ToColour(out Colour colour)
    {
        if (S == 0)
        {
            colour = new(V, V, V, A);
            return;
        }

        var hue = H switch
        {
            < 0 => H + 360,
            >= 360 => H - 360,
            _ => H,
        };
        var s = float.Clamp(S, 0, 1);
        var v = float.Clamp(V, 0, 1);
        var sector = (int)MathF.Floor(hue / 60);
        var share = hue / 60 - sector;
        var low = v * (1 - s);
        var falling = v * (1 - s * share);
        var rising = v * (1 - s * (1 - share));
        colour = sector switch
        {
            0 => new(v, rising, low, A),
            1 => new(falling, v, low, A),
            2 => new(low, v, rising, A),
            3 => new(low, falling, v, A),
            4 => new(rising, low, v, A),
            _ => new(v, low, falling, A),
        };
    }

    /// <summary>The hue goes the shorter way round. An end without a hue takes that of the other.</summary>
    public static ColourHSV Lerp(ColourHSV a, ColourHSV b, float t)
    {
        t = float.Clamp(t, 0, 1);
        var mixed = new ColourHSV(a.H, float.Lerp(a.S, b.S, t), float.Lerp(a.V, b.V, t), float.Lerp(a.A, b.A, t));
        if (a.V == 0)
            (mixed.H, mixed.S) = (b.H, b.S);
        else if (b.V == 0)
            mixed.S = a.S;
        else if (a.S == 0)
            mixed.H = b.H;
        else if (b.S != 0)
            mixed.H = WithinCircle(a.H + ShorterTurn(a.H, b.H) * t);
        return mixed;
    }

    /// <returns>An opaque colour.</returns>
    public static Colour Lerp(Colour a, Colour b, float t)
    {
        Lerp(new ColourHSV(a), new ColourHSV(b), t).ToColour(out var mixed);
        return mixed;
    }

    static float ShorterTurn(float from, float to)
    {
        var turn = WithinCircle(to - from);
        return turn > 180 ? turn - 360 : turn;
    }

    static float WithinCircle(float degrees) => degrees - 360 * MathF.Floor(degrees / 360);
}
