using static Dravon.Cards.EquippedBuff;

namespace Dravon;

/// <summary>A building's health or damage where it stands.</summary>
/// <param name="Plain">As its card has it.</param>
/// <param name="With">The same with the buffs of these sources.</param>
public sealed record BuildingFigure(DamageElement Element, float Plain, Func<SourceType, float> With)
{
    public static readonly BuildingFigure None = new(DamageElement.Undefined, 0, _ => 0);

    public float Value => With(SourceType.All);

    /// <summary>The plain figure, then what skills add and what boosters add, each in its colour.</summary>
    public override string ToString()
    {
        var (tunables, withSkills) = (MetaConstsManager.MetaConsts, With(SourceType.HeroAttribute));
        return $"{Plain:0.##}"
            + Bonus(withSkills - Plain, tunables.BuildingInfoAttributeColour)
            + Bonus(Value - withSkills, tunables.BuildingInfoBoosterColour);

        static string Bonus(float amount, string colour) => amount > 0 ? $"{colour} +{amount:0.##}" : "";
    }
}
