namespace Dravon.Cards;

/// <summary>One stage of a mission: its island, what stands on it, its limits and its rewards.</summary>
public sealed class MetaStageData(RawMissionData row)
{
    /// <summary>A limit that is none, and the health of a boss who is not there.</summary>
    public const int Unlimited = -1;

    public int SkillLevel = row.SkillLevel;

    /// <summary>Seconds; 0 for the usual time.</summary>
    public int MissionTime = row.MissionTime;

    public string IslandCardFID = row.IslandCardFID;
    public int IslandIndex = row.IslandIndex;
    public string LightingConditions = row.LightingConditions;
    public MetaIslandPlacementData[] Placements = [];
    public MetaIslandPlacementData[] Attributes = [];
    public string[] IslandChat = row.IslandChat;
    public string ForcePierChat = row.ForcePierChat;
    public string[] VisRequirement = row.VisRequirement;
    public string[] SquadReq = row.SquadReq;
    public int PlayLimit = row.PlayLimit, WinLimit = row.WinLimit, BossLimit = row.BossLimit;
    public bool HideIfPlayed = row.HideIfPlayed, HideIfWon = row.HideIfWon, HideIfBoss = row.HideIfBoss;
    public int BossHealth = row.BossHealth;
    public CommodityAmount[] ReplayCost = row.ReplayCost;
    public CommodityAmount[] SkillResetCost = row.SkillResetCost;
    public string[] WinReward = row.WinReward;
    public string[] WinResources = row.WinResources;
    public string[] ReplayReward = row.ReplayReward;
    public string[] DisplayReward = row.DisplayReward;

    readonly CommodityAmount[] playCost = row.PlayCost;
    readonly List<CommodityAmount[]> pathRewards = MissionCatalog.ResolvePathRewards(row.PathRewards);
    readonly List<CommodityAmount[]> hqRewards = MissionCatalog.ResolvePathRewards(row.HqRewards);
    readonly int[] numPathBuildings = row.NumPathBuildings;

    /// <summary>The average level of the squad for which the island is made.</summary>
    public int SquadLevel => (2 * SkillLevel) - 3;

    public bool ThereAreBosses => BossHealth != Unlimited;

    public int PlaysLeft(MetaMissionStat stat) => Left(PlayLimit, stat.Played);

    public int WinsLeft(MetaMissionStat stat) => Left(WinLimit, stat.Won);

    public int BossesLeft(MetaMissionStat stat) => Left(BossLimit, stat.KilledBoss);

    public bool Playable(MetaMissionStat stat) =>
        PlaysLeft(stat) != 0 && WinsLeft(stat) != 0 && (!ThereAreBosses || BossesLeft(stat) != 0);

    public bool RePlayable(MetaMissionStat stat) => !Playable(stat) && ReplayCost.Length > 0;

    public bool Hidden(MetaMissionStat stat) =>
        (HideIfPlayed && PlaysLeft(stat) == 0) || (HideIfWon && WinsLeft(stat) == 0)
            || (HideIfBoss && BossesLeft(stat) == 0);

    /// <returns>Null if the stage can be neither played nor replayed.</returns>
    public CommodityAmount[]? PlayCost(MetaMissionStat stat) => Choose(stat, playCost, ReplayCost);

    /// <returns>Null if the stage can be neither played nor replayed.</returns>
    public string[]? Rewards(MetaMissionStat stat) => Choose(stat, WinReward, ReplayReward);

    public CommodityAmount[]? PathRewards(int pier) => pathRewards.ElementAtOrDefault(pier);

    public CommodityAmount[]? HQRewards(int pier) => hqRewards.ElementAtOrDefault(pier);

    /// <summary>Whether there is some to be had from any pier.</summary>
    public bool Holds(string commodity) =>
        pathRewards.Concat(hqRewards).Any(loot => Array.Exists(loot, goods => goods.Commodity == commodity));

    /// <summary>Among how many buildings the rewards of the pier's path are shared.</summary>
    public int NumPathBuildings(int pier) => numPathBuildings.ElementAtOrDefault(pier);

    /// <summary>New cards, without ids: the land first, then all that the stage puts on it.</summary>
    public List<MetaCard> BuildIsland() =>
    [
        new() { FID = IslandCardFID },
        .. Placements.Select(placed => new MetaCard
        {
            FID = placed.CardFID, X = [placed.Xya[0]], Y = [placed.Xya[1]], A = [placed.Xya[2]], G = [0],
        }),
    ];

    static int Left(int limit, int used) => limit == Unlimited ? Unlimited : Math.Max(limit - used, 0);

    T[]? Choose<T>(MetaMissionStat stat, T[] first, T[] again)
    {
        if (Playable(stat))
            return first;

        return RePlayable(stat) ? again : null;
    }
}
