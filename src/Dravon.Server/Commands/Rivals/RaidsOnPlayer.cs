namespace Dravon.Server;

/// <summary>The raids that other captains make on the island while its player is away.</summary>
public static class RaidsOnPlayer
{
    const int SquadSize = 4;

    static readonly string[] Stores = [Commodities.Gold, Commodities.Oil, Commodities.Elixir];

    /// <summary>
    /// When the shield that the player left behind sends raiders home: once a day. They count as the week's, or they would
    /// all come after the shield, and who looks in once a week would have paid for nothing.
    /// </summary>
    public static DateTime[] TurnedAway(PlayerProfile profile, DateTime since)
    {
        var days = profile.Troops.ShieldUntil is { } end ? Math.Round((end.Time - since).TotalDays) : 0;
        return [.. Enumerable.Range(1, (int)Math.Max(days, 0)).Select(day => since.AddDays(day))];
    }

    /// <summary>
    /// A raid falls into each whole stretch of absence without a shield, until there have been enough for a week, or for
    /// the whole absence: whoever comes back after months must still find something there.
    /// </summary>
    /// <returns>The start of the first stretch that is not over yet.</returns>
    public static DateTime CatchUp(PlayerProfile profile, DateTime lastSeen, DateTime since, DateTime[] turnedAway)
    {
        var rules = profile.Data.Rules.RaidsOnPlayer;
        var stretch = TimeSpan.FromHours(Math.Max(rules.EveryHours, 1));

        // Until raiders notice a new Town Hut they suit the old one, or stay away if that was a beginner's.
        var fromHQ = profile.Data.Tunables.PvpRaidsFromHQ;
        var (oldHQ, noticed) = (profile.Troops.KnownHQ, profile.Troops.HQNoticed?.Time);
        var hqLevel = NoticedHQ(profile);
        if (oldHQ < fromHQ && noticed > since)
            since = noticed.Value;

        // Without the carrier a player can neither buy a shield nor strike back.
        if (profile.Now - since < stretch || hqLevel < fromHQ || !Rivalry.IsUnlocked(profile))
            return since;

        var chance = profile.NewChance();
        List<MetaID> raiders = [];
        var start = Unshielded(since);
        while (start + stretch <= profile.Now)
        {
            var earlier = profile.BattleLog.Where(entry => !entry.Attack).Select(entry => entry.TimeStamp!.Time);
            if (earlier.Count(raid => raid > lastSeen) >= rules.MostWhileAway)
                return profile.Now;

            if (RaidRule.NextRaid(earlier.Concat(turnedAway), profile.Data.Tunables) is var next && next > start)
            {
                start = Unshielded(next);
                continue;
            }

            var when = start.AddSeconds(chance.RandomInt(1, (int)stretch.TotalSeconds));
            var match = start < noticed ? oldHQ : hqLevel;
            var raider = Rivalry.DrawNear(match, profile, profile.Data.Rules.Searches.Odds, chance, raiders);
            raiders.Add(raider.ID);
            Raid(raider, when, chance, profile);
            start = Unshielded(start + stretch);
        }

        return start;

        DateTime Unshielded(DateTime from) =>
            profile.Troops.ShieldUntil is { } end && end.Time > from ? end.Time : from;
    }

    static void Raid(Captain raider, DateTime when, Rand.RandClass chance, PlayerProfile profile)
    {
        // As it was then: an overload may have ended since.
        var (data, rules) = (profile.Data, profile.Data.Rules.RaidsOnPlayer);
        var player = new StoredPlayer(data.Definitions, data.Buffs, data.Tunables, profile.Cards, when);
        var piers = HomeLand.OpeningOrder.Where(segment => HomeLand.IsOpened(segment, player)).ToList();
        var (pier, muster) = (chance.RandomInt(piers.Count), new Muster(player, profile.Troops));
        var holdPercent = Muster.HoldPercent(muster.From(piers[pier]), raider.Strength, player.Tunables);
        var lost = chance.RandomFloat(100) >= holdPercent;
        var learnt = player.Cards(CardTypes.Attribute);
        foreach (var gun in muster.GunsAt(piers[pier]))
        {
            gun.ValidateAttributesCard(learnt, player.Definitions);
            gun.AA = gun.AA?.Select(ammo => Math.Max(ammo - chance.RandomInt(rules.MostAmmoSpent + 1), 0)).ToArray();
        }

        var entry = Rivalry.Log(raider, attack: false, when, profile);
        (entry.Defeated, entry.MaxPier, entry.PierAttacked) = (lost, piers.Count - 1, pier);
        (entry.HQWin, entry.PercentComplete2) =
            lost ? (100, 100) : (0, (int)((1 - (holdPercent / 100)) * player.Tunables.DamageToStars[0]));
        entry.SquadCards = string.Join(';', SquadOf(raider, data));
        entry.WinTrophy2 = Rivalry.MoveTrophies(lost ? -raider.Base.Lose : raider.Base.Lose, profile);
        if (!lost)
            return;

        var stakes = Stakes.Of(raider, profile);
        entry.WinStore2 = Rivalry.Compress(Stores.ToDictionary(
            store => store,
            store => profile.Lose(store, Robbed(store, stakes.Loot.GetValueOrDefault(store), profile))));
        (profile.Troops.Troops, profile.Troops.TroopCount) = ([], []);
        profile.Troops.ShieldUntil =
            new ServerTime(when.AddHours(rules.ShieldHours) + RaidRule.ShieldMargin(player.Tunables));
    }

    /// <summary>
    /// A share of the store, but not much more than the player could win back, and nothing of what the next Town Hut
    /// costs once that has been saved.
    /// </summary>
    /// <param name="theirs">What a raid on the raider brings.</param>
    static int Robbed(string store, int theirs, PlayerProfile profile)
    {
        var (player, rules) = (profile.Context, profile.Data.Rules.RaidsOnPlayer);
        var stock = player.Commodity(store);
        var saved = player.GetHQ()!.GetBuildCost(player).Where(cost => cost.Commodity == store).Sum(cost => cost.Amount);
        var share = (int)Math.Min((long)stock * rules.LootPercent / 100, (long)theirs * rules.MostLootPercent / 100);
        return stock >= saved ? Math.Min(share, stock - saved) : share;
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

    /// <summary>
    /// Captains take some days to notice a new Town Hut, so that its defences can be built. If it has grown again
    /// meanwhile, they take as long once more. One that was finished while its player was away is new from the player's
    /// return on. A beginner's, which nobody raids, counts as known.
    /// </summary>
    static int NoticedHQ(PlayerProfile profile)
    {
        var (level, troops) = (profile.Context.GetHQLevel(), profile.Troops);
        if (troops.HQNoticed?.Time <= profile.Now)
            (troops.KnownHQ, troops.HQNoticed) = (troops.NewHQ > 0 ? troops.NewHQ : level, null);

        if (troops.KnownHQ == 0 || troops.KnownHQ >= level || level < profile.Data.Tunables.PvpRaidsFromHQ)
            (troops.KnownHQ, troops.HQNoticed) = (level, null);
        else if (troops.HQNoticed == null)
            (troops.NewHQ, troops.HQNoticed) =
                (level, new ServerTime(profile.Present.AddDays(profile.Data.Tunables.PvpDaysToNotice)));
        return troops.KnownHQ;
    }
}
