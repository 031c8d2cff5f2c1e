/*
 * Each enabling draws again: SetTint picks the colour list that matches TintType, takes a random
 * entry and writes it to the material of its renderer, or does nothing more if either is gone.
 */
namespace Dravon;

/// <summary>Gives an effect one of three tints of its kind of weapon, anew each time it is shown.</summary>
public sealed class TintRandomize : Script
{
    public enum ColorTintType
    {
        LightGun,
        HeavyGun,
        Flame,
        Explosive,
        AntiArmour,
    }

    const int Choices = 3;

    public Colour[] LightGunColor = [], HeavyGunColor = [], FlameColor = [], ExplosiveColor = [], AntiArmourColor = [];

    [AlsoNamed("colorTintType")] public ColorTintType TintType;

    protected override void OnEnabled() => SetTint();

    public void SetTint()
    {
        var colours = TintType switch
        {
            ColorTintType.LightGun => LightGunColor,
            ColorTintType.HeavyGun => HeavyGunColor,
            ColorTintType.Flame => FlameColor,
            ColorTintType.Explosive => ExplosiveColor,
            ColorTintType.AntiArmour => AntiArmourColor,
            _ => [],
        };

        // The bound is the smaller of 3 and the list's length, so two colours give 2 and five give
        // 3; an empty list gives white.
        var colour = colours.Length > 0 ? colours[Rng.Range(0, Math.Min(Choices, colours.Length))] : Colour.White;
        Get<Renderer>().Alive?.Material.Alive?.Set(MaterialProperties.TintColor, colour);
    }
}
