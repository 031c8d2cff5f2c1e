namespace Dravon;

/// <summary>
/// One bolt after another from its object to a child. Each starts straight, and grows jagged as it fades.
/// </summary>
public class Lightning : Script
{
    const int StepsInALife = 30;

    /// <summary>By so much the square of its length must shrink for the bolt to get a new shape.</summary>
    const float Shrinkage = 0.3f;

    /// <summary>At its start and at its end.</summary>
    public Colour C1 = Colour.White, C2 = Colour.White;

    /// <summary>The number of its points.</summary>
    public int LengthOfLineRenderer = 20;

    public float Width = 0.2f;
    public SceneObject? Target;

    /// <summary>Off, the bolt that is there is the last.</summary>
    public bool Enable = true;

    /// <summary>It always bends upwards.</summary>
    public bool Arc;

    /// <summary>How jagged it gets, in shares of half its length.</summary>
    public float Random;

    /// <summary>Of one bolt, in thirties of steps.</summary>
    public float Life = 1;

    public bool Changecolor = true, ChangeWidth = true;
    public Material? Material;

    LineStrip? line;
    Vector2[] offsets = [];
    Vector3 targetPosition;
    float trailLife = 1, newwidth;

    protected virtual float WidthScale => 1;

    Vector3 End => Target.Alive?.Transform.LocalPosition ?? Vector3.Zero;

    protected override void OnEnabled() => Movement();

    protected override void OnStarted()
    {
        newwidth = DrawWidth();
        line = Host.Add<LineStrip>();
        (line.SharedMaterial, line.WorldSpace, line.StartColour, line.EndColour) = (Material, false, C1, C2);
        line.StartWidth = line.EndWidth = Width;
        line.SetPoints(new Vector3[Math.Max(LengthOfLineRenderer, 2)]);
        (targetPosition, offsets) = (End, new Vector2[line.Points.Count]);
        Movement();
    }

    protected override void OnStep()
    {
        if (line == null)
            return;

        if (targetPosition.LengthSquared() - End.LengthSquared() >= Shrinkage)
            Movement();
        targetPosition = End;

        if (trailLife > 0)
        {
            var left = trailLife-- / (StepsInALife * Life);
            Bend(line, 1 - left);
            if (Changecolor)
                (line.StartColour, line.EndColour) = (C1 * left, C2 * left);
            if (ChangeWidth)
                line.StartWidth = line.EndWidth = newwidth * WidthScale * left;
            return;
        }

        line.Enabled = Enable;
        if (!Enable)
            return;

        (trailLife, newwidth) = (Life * StepsInALife, DrawWidth());
        line.StartWidth = line.EndWidth = newwidth * WidthScale;
        Bend(line, 0);
        Movement();
    }

    /// <summary>Draws a new shape, which is widest in the middle.</summary>
    public void Movement()
    {
        if (offsets.Length == 0)
            return;

        var (sideways, upwards) = (Rng.Range(-2, 2), Rng.Range(-2, 2));
        var middle = offsets.Length / 2f;
        for (var i = 0; i < offsets.Length; i++)
        {
            var reach = targetPosition.Length() / 2 * (1 - MathF.Abs(i - middle) / middle);
            offsets[i] = new Vector2(sideways * Jag(), (Arc ? 1 : upwards) * Jag()) * reach;
        }
    }

    void Bend(LineStrip strip, float share)
    {
        for (var i = 0; i < offsets.Length; i++)
            strip.Points[i] = targetPosition * (i / (offsets.Length - 1f)) + (offsets[i] * share).WithZ(0);
    }

    float DrawWidth() => Rng.Range(0.5f, 1.5f) * Width;

    float Jag() => Rng.Range(0.6f, 1) * Random;
}

/// <summary>Lightning whose width follows the scale of its object.</summary>
public sealed class LightningScaled : Lightning
{
    protected override float WidthScale => Transform.WorldScale.X;
}
