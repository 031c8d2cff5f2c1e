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

    /// <summary>Its event counters are taken: they hold the stars of the present day.</summary>
    public const string Stars = "commodityStar";

    /// <summary>Each pays for one more segment of the home island.</summary>
    public const string LandDeed = "commodityLandUnlock";

    /// <summary>Each pays for one member out of the tutorial's choice.</summary>
    public const string SquadPick = "commodityPickSquad";

    /// <summary>How many lessons the player has finished, raids a boss has had, troops others have got.</summary>
    public const string Lessons = "commodityTutorial", BossAttacks = "commodityBossAttacks",
        TroopDonations = "commodityDonateTroop";

    /// <summary>How many more clips pay for something today.</summary>
    public const string GemClip = "commodityGemT", XPClip = "commodityXPT", CooldownClip = "commodityCoolDownT",
        LootClip = "commodityAttackBstT", SpeedUpClip = "commodityQuickBuildT", SearchClip = "commodityPvPSpinT";

    /// <summary>The medals of all colours.</summary>
    public static readonly string[] Medals =
    [
        Medal(DamageElement.RED), Medal(DamageElement.GREEN), Medal(DamageElement.BLUE), Medal(DamageElement.PURPLE),
        Medal(DamageElement.YELLOW),
    ];

    public static bool IsCommodity(string id) => id.StartsWith(Prefix, StringComparison.Ordinal);

    /// <summary>The medal of a colour.</summary>
    public static string Medal(DamageElement colour) => $"commodityMedal{colour.ColourWord}";
}
