namespace Dravon;

/// <summary>Fades its material from beyond opaque, so that it stands for a moment first.</summary>
public sealed class HUD_AlphaTextFade : HUD_Driver
{
    const float Headroom = 1.5f;

    public Colour LetterColor;

    /// <summary>Alpha lost in a second.</summary>
    public float AlphaDecay;

    float alpha;

    protected override void OnEnabled() => SetTextAlpha(LetterColor.A * Headroom);

    protected override void OnStep() => SetTextAlpha(MathF.Max(0, alpha - AlphaDecay * Clock.Delta));

    /// <summary>The alpha stays as it is.</summary>
    public void SetTextColor(Colour colour) => LetterColor = colour.WithAlpha(LetterColor.A);

    public void SetTextAlpha(float value)
    {
        alpha = value;
        OwnMaterial.Alive?.Set(TintID, LetterColor.WithAlpha(alpha));
    }
}
