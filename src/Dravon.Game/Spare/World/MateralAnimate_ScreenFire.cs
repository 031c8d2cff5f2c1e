namespace Dravon;

/// <summary>Passes the speed and the colours of a fire, which a timeline may change, on to its material.</summary>
public sealed class MateralAnimate_ScreenFire : Script
{
    public float Speed;
    public Colour TintColor = Colour.Black, TintColor2 = Colour.Black;

    protected override void OnStep()
    {
        if (Get<Renderer>().Alive?.Material.Alive is not { } material)
            return;

        material.Set(MaterialProperties.Speed, Speed);
        material.Set(MaterialProperties.TintColor, TintColor);
        material.Set(MaterialProperties.TintColor2, TintColor2);
    }
}
