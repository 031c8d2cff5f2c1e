namespace Dravon.Server;

/// <summary>The raids that other captains make on the island in one absence of its player.</summary>
sealed class RaidsOnPlayer(PlayerProfile profile, DateTime lastSeen)
{
    const int SquadSize = BarrackCardDefinition.CardsPerBank;

    /// <summary>A lost raid costs one in so many guards. If all fell, the next raid would be lost as well.</summary>
    const int GuardsForOneToFall = 3;

    static readonly string[] Stores = [Commodities.Gold, Commodities.Oil, Commodities.Elixir];

    readonly ServerRules.Raids rules = profile.Data.Rules.RaidsOnPlayer;

    /// <summary>From one raid of a long absence to the next, so that they spread over it.</summary>
    readonly TimeSpan pause =
        (profile.Present - lastSeen) / Math.Max(profile.Data.Rules.RaidsOnPlayer.MostWhileAway, 1);

    /// <summary>
    /// Whom the shield sends home that the player left behind, one a day, counts as well. Or all raids of a week would
    /// come after the shield, and who looks in once a week would have paid for nothing.
    /// </summary>
    readonly List<DateTime> visits =
    [
        .. profile.BattleLog.Where(entry => !entry.Attack).Select(entry => entry.TimeStamp!.Time),
        .. Enumerable.Range(1, (int)Math.Max(Math.Round((profile.Troops.ShieldUntil?.Time - lastSeen)?.TotalDays ?? 0), 0))
            .Select(day => lastSeen.AddDays(day)),
    ];

    readonly Dictionary<string, int> leftBehind = Stores.ToDictionary(store => store, profile.Context.Commodity);

    readonly List<MetaID> raiders = [];

    DateTime unguardedSince = lastSeen;

    /// <summary>
    /// A raid falls into each whole stretch of absence in which raiders may come, until there have been enough: whoever
    /// returns after months must still find something there.
    /// </summary>
    public void CatchUp()
    {
        NoticeHQ();
        var stretch = TimeSpan.FromHours(Math.Max(rules.EveryHours, 1));
        while (raiders.Count < rules.MostWhileAway)
        {
            var next = RaidRule.NextOnPlayer(unguardedSince, profile.Context, profile.Troops, visits);
            if (next.When is not { } start || start + stretch > profile.Now)
                return;

            var chance = profile.NewChance();
            var when = start.AddSeconds(chance.RandomInt(1, (int)stretch.TotalSeconds));
            var raider = Rivalry.DrawNear(
                profile.Troops.KnownHQ(start), profile, profile.Data.Rules.Searches.Odds, chance, raiders);
            raiders.Add(raider.ID);
            visits.Add(when);
            Raid(raider, when, chance);
            unguardedSince = start + (pause > stretch ? pause : stretch);
        }
    }

    /// <summary>A captain always brings the same four, who grow with them, but for one whom the island bars.</summary>
    IEnumerable<string> SquadOf(Captain captain)
    {
        var (data, chance) = (profile.Data, captain.ChanceFor("squad"));
        var barred = data.Definitions.CardDefinition<SquadCardDefinition>(
            BuildingCardDefinition.GetBarredMember(profile.Cards)?.FID);
        return data.Rules.Members(data.Definitions)
            .OrderBy(_ => chance.Random32())
            .Where(first => first.BaseID != barred?.BaseID)
            .Take(SquadSize)
            .Select(first => data.Definitions.Chain(first).Take(2 * captain.Strength).Last().FriendlyID);
    }

    /// <summary>
    /// Captains take some days to notice a new Town Hut, so that its defences can be built. One that was finished while
    /// its player was away is new from the player's return on.
    /// </summary>
    void NoticeHQ()
    {
        var (level, noticed) = (profile.Context.GetHQLevel(), profile.Troops.NoticedHQs);
        var isNew = noticed.Count > 0 && level >= profile.Data.Tunables.PvpRaidsFromHQ;
        noticed.TryAdd(level, new ServerTime(
            isNew ? profile.Present.AddDays(profile.Data.Tunables.PvpDaysToNotice) : unguardedSince));
    }

    void Raid(Captain raider, DateTime when, Rand.RandClass chance)
    {
        // As it was then: an overload may have ended since.
        var data = profile.Data;
        var player = new StoredPlayer(data.Definitions, data.Buffs, data.Tunables, profile.Cards, when);
        var piers = HomeLand.OpeningOrder.Where(segment => HomeLand.IsOpened(segment, player)).ToList();
        var (pier, muster) = (chance.RandomInt(piers.Count), new Muster(player, profile.Troops));
        var holdPercent = Muster.HoldPercent(muster.From(piers[pier]), raider.Strength, player.Tunables);
        var lost = NextLuck(chance) * 100 >= holdPercent;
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
        entry.SquadCards = string.Join(';', SquadOf(raider));
        entry.WinTrophy2 = Rivalry.MoveTrophies(lost ? -raider.Base.Lose : raider.Base.Lose, profile);
        if (!lost)
            return;

        var stakes = Stakes.Of(raider, profile);
        entry.WinStore2 = Rivalry.Compress(Stores.ToDictionary(
            store => store,
            store => profile.Lose(store, Robbed(store, stakes.Loot.GetValueOrDefault(store)))));
        profile.House(profile.Troops.Each().Where((_, guard) => (guard + 1) % GuardsForOneToFall > 0));
        profile.Troops.ShieldUntil =
            new ServerTime(when.AddHours(rules.ShieldHours) + RaidRule.ShieldMargin(player.Tunables));
    }

    /// <summary>
    /// From 0 to 1, spread evenly over any few raids in a row: there are only three a week, and whoever is told that two
    /// in three are held shall see about that.
    /// </summary>
    double NextLuck(Rand.RandClass chance)
    {
        const double GoldenRatio = 1.618033988749895;
        var rivalry = profile.State<Rivalry>();
        var luck = ((rivalry.Luck ?? chance.RandomFloat(1)) + GoldenRatio) % 1;
        rivalry.Luck = luck;
        return luck;
    }

    /// <summary>
    /// A share of the store, but not much more than the player could win back, and nothing of what the next Town Hut
    /// costs once that has been saved. All raids of an absence together leave most of the store.
    /// </summary>
    /// <param name="theirs">What a raid on the raider brings.</param>
    int Robbed(string store, int theirs)
    {
        var player = profile.Context;
        var stock = player.Commodity(store);
        var saved = player.GetHQ()!.GetBuildCost(player).Where(cost => cost.Commodity == store).Sum(cost => cost.Amount);
        var share = (int)Math.Min((long)stock * rules.LootPercent / 100, (long)theirs * rules.MostLootPercent / 100);
        var spared = leftBehind[store] - (int)((long)leftBehind[store] * rules.MostPercentWhileAway / 100);
        return Math.Min(share, stock - Math.Max(spared, stock >= saved ? saved : 0));
    }
}
