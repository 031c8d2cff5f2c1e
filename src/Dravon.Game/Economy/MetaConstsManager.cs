namespace Dravon;

/// <summary>Holds the global tunables, and prices time and goods in gems by them.</summary>
public static class MetaConstsManager
{
    static MetaConstsManager() => GameLoop.OnReset(() => (MetaConsts, Loaded) = (new MetaConsts(), false));

    /// <summary>Replaced by every boot. Before the first it holds nothing but its built-in values.</summary>
    public static MetaConsts MetaConsts { get; private set; } = new();

    public static bool Loaded { get; private set; }

    public static int EnumerateData() => 1;

    public static void LoadData() => ServerDataManager.Instance.RequestDataFile(ProfileManager.CreateTweakFileName(), Load);

    /// <summary>Takes a new tweak file. One that cannot be read throws, and leaves the old tunables in place.</summary>
    public static void Load(string json) => (MetaConsts, Loaded) = (MetaConsts.Parse(json), true);

    /// <summary>Chooses the alternatives that the logged-in profile sees.</summary>
    public static void ConcreteABTests() => MetaConsts.ConcreteABTests(ProfileManager.Instance.GetProfile().Random);

    public static int TimeToHard(TimeSpan duration) => GemPrices.OfTime(duration, MetaConsts);

    public static int CoolTimeToHard(TimeSpan duration) => GemPrices.OfCoolDown(duration, MetaConsts);

    public static int GoldToHard(int amount) => GemPrices.Price(amount, MetaConsts.GoldToHard);

    public static int OilToHard(int amount) => GemPrices.Price(amount, MetaConsts.OilToHard);

    public static int ElixirToHard(int amount) => GemPrices.Price(amount, MetaConsts.ElixirToHard);

    public static int MedalToHard(int amount) => GemPrices.Price(amount, MetaConsts.MedalToHard);

    public static int CommodityToHard(string? commodity, int amount) =>
        GemPrices.OfCommodity(commodity, amount, MetaConsts);

    public static float AbilityWeaponScalingRemap(float mult) =>
        GemPrices.PieceWiseLinear(mult, MetaConsts.AbilityWeaponScalingRemap);

    /// <summary>Maps a value from one range to another, also beyond their ends.</summary>
    public static float Lerp(float valMin, float valMax, float numMin, float numMax, float value) =>
        (numMax - numMin) * ((value - valMin) / (valMax - valMin)) + numMin;
}
