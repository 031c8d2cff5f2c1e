namespace Dravon;

/// <summary>Fades its material from the moment it is switched on, and may tremble meanwhile.</summary>
public sealed class HUD_AlphaFade : HUD_Driver
{
    const float JitterSeconds = 0.1f;

    public Colour LetterColor;

    /// <summary>Alpha lost in a second.</summary>
    public float AlphaDecay;

    public bool PremultipliedAlpha;

    /// <summary>How far it trembles to each side, and where it lies in depth while it does.</summary>
    public float RandomOffset, ZOffSet;

    /// <summary>The text on its object trembles instead, by shares of the screen.</summary>
    public bool UIScreen;

    Vector3 origPos;
    float alpha, delay;

    protected override void OnStarted() => origPos = Transform.LocalPosition;

    protected override void OnEnabled()
    {
        (alpha, delay) = (LetterColor.A, JitterSeconds);
        OwnMaterial.Alive?.Set(TintID, LetterColor);
    }

    protected override void OnStep()
    {
        var faded = Maths.Clamp01(alpha - AlphaDecay * Clock.Delta);
        if (faded != alpha)
            OwnMaterial.Alive?.Set(TintID, (PremultipliedAlpha ? LetterColor * faded : LetterColor).WithAlpha(faded));
        alpha = faded;
        Get<Renderer>().Alive?.Enabled = alpha > 0;
        if (RandomOffset > 0 && (delay -= Clock.Delta) <= 0)
            Jitter();
    }

    void Jitter()
    {
        delay = JitterSeconds;
        var jump = new Vector2(Rng.Range(-RandomOffset, RandomOffset), Rng.Range(-RandomOffset, RandomOffset));
        if (UIScreen)
            Get<UITextBlock>().Alive?.Offset = jump * ScreenInUnits;
        else
            Transform.LocalPosition = origPos + jump.WithZ(ZOffSet);
    }
}
