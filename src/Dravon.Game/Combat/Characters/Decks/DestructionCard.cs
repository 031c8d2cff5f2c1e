using System.Text.RegularExpressions;

namespace Dravon;

/// <summary>What a piece of scenery stands, pays and does when it bursts: "H:450|VAL:25|DMG:60".</summary>
public sealed class DestructionCard(string text) : ItemCard
{
    static readonly Regex RxHealth = new(@"H:([^\|]+)"), RxCash = Field("VAL"), RxDamage = Field("DMG");

    public float Health { get; } = ExtractFloat(text, RxHealth);

    public float Cash { get; } = ExtractFloat(text, RxCash);

    public float Damage { get; } = ExtractFloat(text, RxDamage);
}
