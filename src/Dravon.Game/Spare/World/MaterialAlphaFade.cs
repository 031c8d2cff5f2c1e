namespace Dravon;

/// <summary>Fades its object at a steady rate while it grows or shrinks.</summary>
public sealed class MaterialAlphaFade : Script
{
    public float FadeSpeed = 1;
    public float StartAlphaValue = 0.5f;
    public Colour MyColor = Colour.White;

    /// <summary>Starts again when the alpha leaves 0 to 1.</summary>
    public bool Loop;
    public float StartSize = 1;

    /// <summary>Added to the scale each second.</summary>
    public Vector3 DeltaSize;

    float alpha;
    Vector3 size;

    protected override void OnEnabled() => Restart();

    protected override void OnLateStep()
    {
        alpha += Clock.Delta * FadeSpeed;
        size += Clock.Delta * DeltaSize;
        if (Loop && alpha is < 0 or > 1)
            Restart();

        Get<Renderer>().Alive?.Material.Alive?.Set(MaterialProperties.TintColor, MyColor.WithAlpha(alpha));
        Transform.LocalScale = size;
    }

    void Restart() => (alpha, size) = (StartAlphaValue, Vector3.One);
}
