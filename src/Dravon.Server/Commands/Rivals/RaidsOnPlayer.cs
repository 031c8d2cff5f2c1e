namespace Dravon.Server;

/// <summary>The raids that other captains make on the island while its player is away.</summary>
static class RaidsOnPlayer
{
    const int SquadSize = 4;

    static readonly string[] Stores = [Commodities.Gold, Commodities.Oil, Commodities.Elixir];

    /// <summary>One raid falls into each whole stretch of absence without a shield.</summary>
    public static void CatchUp(PlayerProfile profile, DateTime since)
    {
        var rules = profile.Data.Rules.RaidsOnPlayer;
        var (stretch, hqLevel) = (TimeSpan.FromHours(Math.Max(rules.EveryHours, 1)), profile.Context.GetHQLevel());

        // Without the carrier a player can neither buy a shield nor strike back.
        if (profile.Now - since < stretch || hqLevel < rules.FromHQ || !Rivalry.IsUnlocked(profile))
            return;

        var chance = profile.NewChance();
        List<MetaID> raiders = [];
        for (var start = Unshielded(since); raiders.Count < rules.MostWhileAway && start + stretch <= profile.Now;)
        {
            var when = start.AddSeconds(chance.RandomInt(1, (int)stretch.TotalSeconds));
            var raider = Rivalry.DrawNear(hqLevel, profile, profile.Data.Rules.Searches.Odds, chance, raiders);
            raiders.Add(raider.ID);
            Raid(raider, when, chance, profile);
            start = Unshielded(start + stretch);
        }

        DateTime Unshielded(DateTime from) => profile.Troops.ShieldUntil is { } end && end.Time > from ? end.Time : from;
    }

    static void Raid(Captain raider, DateTime when, Rand.RandClass chance, PlayerProfile profile)
    {
        var (player, rules) = (profile.Context, profile.Data.Rules.RaidsOnPlayer);
        var guns = Array.FindAll(
            player.Cards(CardTypes.Building),
            card => player.Building(card)?.BuildingSubType == BuildingCardDefinition.BuildingSubTypeTurret);
        foreach (var gun in guns)
            gun.ValidateAttributesCard(player.Cards(CardTypes.Attribute), player.Definitions);

        // Loaded guns, a cartel's troops and a strong headquarters are what turns raiders away.
        var loaded = guns.Length == 0 ? 0 : guns.Average(gun => gun.AA?.FirstOrDefault() ?? 0) / BuildingAmmo.Full;
        var holdPercent = (loaded * rules.HoldPercentByGuns)
            + (profile.Troops.Troops is [_, ..] ? rules.HoldPercentByTroops : 0)
            + ((player.GetHQLevel() - raider.Strength) * rules.HoldPercentByLevel);
        var lost = chance.RandomInt(100) >= holdPercent;
        foreach (var gun in guns)
            gun.AA = gun.AA?.Select(ammo => Math.Max(ammo - chance.RandomInt(rules.MostAmmoSpent + 1), 0)).ToArray();

        var entry = Rivalry.Log(raider, attack: false, when, profile);
        var piers = 1 + player.Owned.Count(card => card.FID.HasPrefix(HomeLand.DeedPrefix));
        (entry.Defeated, entry.MaxPier, entry.PierAttacked) = (lost, piers - 1, chance.RandomInt(piers));
        (entry.HQWin, entry.PercentComplete2) = lost ? (100, 100) : (0, chance.RandomInt(player.Tunables.DamageToStars[0] / 2));
        entry.SquadCards = string.Join(';', SquadOf(raider, profile.Data));
        entry.WinTrophy2 = Rivalry.MoveTrophies(lost ? -raider.Base.Lose : raider.Base.Lose, profile);
        if (!lost)
            return;

        entry.WinStore2 = Rivalry.Compress(Stores.ToDictionary(
            store => store, store => profile.Lose(store, (int)((long)player.Commodity(store) * rules.LootPercent / 100))));
        (profile.Troops.Troops, profile.Troops.TroopCount) = ([], []);
        profile.Troops.ShieldUntil =
            new ServerTime(when.AddHours(rules.ShieldHours) + RaidRule.ShieldMargin(player.Tunables));
    }

    /// <summary>A captain always brings the same four, who grow with them.</summary>
    static IEnumerable<string> SquadOf(Captain captain, GameData data)
    {
        var (pack, chance) = (data.Rules.PackOdds[0], captain.ChanceFor("squad"));
        return pack.Members(data.Definitions)
            .OrderBy(_ => chance.Random32())
            .Take(SquadSize)
            .Select(first => data.Definitions.Chain(first).Take(2 * captain.Strength).Last().FriendlyID);
    }
}
