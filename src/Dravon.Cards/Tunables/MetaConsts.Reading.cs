using System.Text.Json;

namespace Dravon.Cards;

public sealed partial class MetaConsts
{
    /// <param name="unknownKey">Hears of each key that names no tunable.</param>
    /// <exception cref="JsonException">The text is no tweak file.</exception>
    public static MetaConsts Parse(string json, Action<string>? unknownKey = null) =>
        FieldReader.Read<MetaConsts>(json, unknownKey);

    /// <summary>Chooses the alternative of every tested value for the profile with this number.</summary>
    public void ConcreteABTests(float rand)
    {
        foreach (var field in typeof(MetaConsts).GetFields())
        {
            if (field.FieldType.IsValueType)
                continue;

            var value = field.GetValue(this);
            (value as MetaABTest)?.Init(rand);
            foreach (var test in value as MetaABTest[] ?? [])
                test.Init(rand);
        }
    }

    /// <summary>By how much a seat multiplies what its member has.</summary>
    public (float Health, float Attack) SeatBoosts(bool golden) =>
        golden ? (GoldSquadHPBoost, GoldSquadAttackBoost) : (1, 1);

    /// <summary>How many medals guards of so much health together can leave.</summary>
    public long MostMedals(long health) =>
        health / Math.Max(Pairs.Numbers(HitPointsToMedals).Select(kind => kind.Number).DefaultIfEmpty().Min(), 1);
}
