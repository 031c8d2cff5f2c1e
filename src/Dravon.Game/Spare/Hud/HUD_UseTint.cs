namespace Dravon;

/// <summary>Tints its material, each copy a little differently if wanted.</summary>
public sealed class HUD_UseTint : HUD_Driver
{
    public Colour MainColor = Colour.White;

    /// <summary>How far each channel may stray.</summary>
    public Colour RandomVariation;

    public bool RandomOn;

    Colour previousColour, randomSaved;

    protected override void OnEnabled()
    {
        if (RandomOn)
            randomSaved = new(Stray(RandomVariation.R), Stray(RandomVariation.G), Stray(RandomVariation.B), 0);
        OwnMaterial.Alive?.Set(TintID, MainColor);
    }

    protected override void OnStep()
    {
        if (MainColor != previousColour)
            OwnMaterial.Alive?.Set(TintID, MainColor + randomSaved);
        previousColour = MainColor;
    }

    static float Stray(float range) => Rng.Range(-range, range);
}
