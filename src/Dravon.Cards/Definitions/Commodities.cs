namespace Dravon.Cards;

/// <summary>The friendly ids of the goods that rules ask for by name.</summary>
public static class Commodities
{
    /// <summary>What the id of every commodity begins with.</summary>
    public const string Prefix = "commodity";

    public const string Gold = "commodityGold";
    public const string Oil = "commodityOil";
    public const string Elixir = "commodityElixir";
    public const string Gem = "commodityGem";
    public const string XP = "commodityXP";
    public const string Hero = "commodityHero";
    public const string Trophy = "commodityTrophy";
    public const string VIP = "commodityVIP";

    public static bool IsCommodity(string id) => id.StartsWith(Prefix, StringComparison.Ordinal);

    /// <summary>The medal of a colour.</summary>
    public static string Medal(DamageElement colour) => $"commodityMedal{colour.ColourWord}";
}
