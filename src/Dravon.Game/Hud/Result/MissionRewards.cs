using ChestType = Dravon.ModalCardRewardDialog.ChestType;

namespace Dravon;

/// <summary>What the server paid for a mission, split by where each part came from.</summary>
public sealed class MissionRewards
{
    public enum Context { Mission, Resource, Vip, League }

    /// <summary>The goods that the result screen has rows for.</summary>
    public static readonly string[] Shown =
        [Commodities.Gold, Commodities.Elixir, Commodities.Oil, Commodities.Trophy];

    /// <summary>Those that need room in the player's stores.</summary>
    public static readonly string[] Stored = [Commodities.Gold, Commodities.Elixir, Commodities.Oil];

    /// <summary>By commodity. They come after the loot, and need no room.</summary>
    IReadOnlyDictionary<string, int> prizes = new Dictionary<string, int>();

    /// <summary>The rows stand in the order in which their goods first appear here.</summary>
    public List<Entry> Entries { get; } = [];

    public bool Any => Entries.Exists(entry => entry.Amount != 0);

    public bool HasGoods => Entries.Exists(entry => entry.Amount != 0 && Stored.Contains(entry.Commodity));

    /// <summary>Reads the server's reply to the end of this mission from the profile.</summary>
    public static MissionRewards BuildResourceRewards(MissionInstance mission, bool win)
    {
        if (mission.IsLocalBaseTestMission || mission.IsRBaseTestMission || mission.ExitRequestGracefulFail)
            return new();

        var (profile, tunables) = (ProfileManager.Instance, MetaConstsManager.MetaConsts);
        var raw = profile.RawRewards?.Raw ?? [];
        foreach (var other in tunables.RewardHUDFilterResource.Except(Shown))
            Log.Warn($"rewardHUDFilterResource: the result screen has no row for {other}.");

        // The league pays its bonus with the barge, which comes only while a dock is free.
        var league = mission.IsPVPMission && win && profile.NewCards.Exists(UIRewardBarge.IsBargeCard)
            ? LeaderboardUIManager.Instance.GetLeagueInfo(mission.PlayerPersonalLeague)
            : null;
        var paid = tunables.RewardHUDFilterResource.Intersect(Shown).Where(raw.ContainsKey).Select(id => (id, raw[id]));
        var prizes = CommodityLists.MergeCommoditiesMap(win ? mission.StageData?.Rewards(mission.MissionStat) : []);
        return Split(mission, paid, prizes, league, profile.ProceedEndMission?.TrophiesWon ?? 0);
    }

    /// <param name="paid">In the order of the rows; the bonuses are part of it.</param>
    /// <param name="prizes">The part of it that a victory brings whatever the loot, and no boost adds to.</param>
    /// <param name="league">Null if it paid no bonus.</param>
    public static MissionRewards Split(
        MissionInstance mission, IEnumerable<(string Commodity, int Amount)> paid, IReadOnlyDictionary<string, int> prizes,
        LeagueInfo? league, int trophiesWon)
    {
        var rewards = new MissionRewards { prizes = prizes };
        var leagueBonus = Array.ConvertAll(Stored, goods => league?.BonusOf(goods) ?? 0);
        var boostBonus = new int[Stored.Length];

        rewards.AddBonus(Context.League, leagueBonus);
        foreach (var (commodity, whole) in paid)
        {
            var stored = Array.IndexOf(Stored, commodity);
            var amount = stored >= 0 ? Math.Max(0, whole - leagueBonus[stored]) : whole;
            var prize = Math.Min(prizes.GetValueOrDefault(commodity), amount);
            var own = prize + (int)Math.Round((amount - prize) / (double)mission.LootBoost.Factor);
            if (stored >= 0)
                boostBonus[stored] = amount - own;
            rewards.Entries.Add(new(Context.Mission, commodity, own));
        }

        if (mission.IsPVPMission && trophiesWon != 0)
        {
            rewards.Entries.RemoveAll(entry => entry.Commodity == Commodities.Trophy);
            rewards.Entries.Add(new(Context.Mission, Commodities.Trophy, trophiesWon));
        }

        rewards.AddBonus(mission.LootBoost.ByRank ? Context.Vip : Context.Resource, boostBonus);
        return rewards;
    }

    /// <summary>Against a captain the loot comes by barge, and the chest tells how good that one is.</summary>
    public static ChestType ResolveRewardChestType(MissionInstance mission)
    {
        foreach (var card in mission.IsPVPMission ? ProfileManager.Instance.NewCards : [])
        {
            if (UIRewardBarge.IsBargeCard(card) && UIRewardBarge.GetBargeInfoFromCard(card, out var rating, out _))
                return UIRewardBargePvP.ChestOf(rating);
        }

        return ChestType.Standard;
    }

    /// <summary>A raider has seen the island's goods dwindle, and is told why none or not all of them have come home.</summary>
    /// <returns>The key of the text; null if there is nothing to tell.</returns>
    public string? WhyGoodsAreMissing(MissionInstance mission, bool win)
    {
        if (mission.IsBaseTestMission)
            return null;

        var (player, loot) = (ProfileManager.Instance.Rules, mission.IslandCards?.MaxPathRewards() ?? []);
        var storeIsFull = loot.Exists(
            goods => goods.Amount > 0 && Stored.Contains(goods.Commodity)
                && player.Commodity(goods.Commodity) - prizes.GetValueOrDefault(goods.Commodity)
                    >= player.StorageCapacity(goods.Commodity));
        if (HasGoods)
            return storeIsFull ? "MISSIONCOMPLETE_StoreFilled" : null;
        if (!win && !mission.BossIsHurt)
            return mission.IsBossMission ? "MISSIONCOMPLETE_BossUnhurt" : "MISSIONCOMPLETE_NoVictoryNoLoot";
        if (mission.IsPVPMission && !ProfileManager.Instance.NewCards.Exists(UIRewardBarge.IsBargeCard))
            return "MISSIONCOMPLETE_HarbourFull";

        return storeIsFull ? "MISSIONCOMPLETE_StoresFull" : null;
    }

    public int Total(string commodity) => Entries.Where(entry => entry.Commodity == commodity).Sum(entry => entry.Amount);

    void AddBonus(Context context, int[] amounts) => Entries.AddRange(
        Stored.Zip(amounts, (commodity, amount) => new Entry(context, commodity, amount)).Where(entry => entry.Amount > 0));

    public readonly record struct Entry(Context Context, string Commodity, int Amount);
}
