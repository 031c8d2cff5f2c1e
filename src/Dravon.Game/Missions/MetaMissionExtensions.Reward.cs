namespace Dravon;

public static partial class MetaMissionExtensions
{
    const int MostShownRewards = 5;

    /// <summary>What a prize of the mission may bring: of a pack, those among whom its member will be.</summary>
    public static List<FriendlyIDData> CardsOfPrize(this MetaMissionData mission, string prize) =>
        MetaGachaManager.FindGachaItem(prize)?.Rewards is { Length: > 1 } pack
            ? IslandPrize.Members(pack, mission.Hash, CardDefinitionManager.Instance.Catalog)
                .ConvertAll(member => new FriendlyIDData(member, guaranteed: false))
            : MetaGachaManager.ExpandRewards(1, MostShownRewards, prize, mission.Hash, addOnlyVisible: true);

    /// <summary>
    /// The one reward that stands for a stage: the one that its data asks for, else its best. Once the stage is won,
    /// it is a member whom the player has, because nobody notes who came out of a pack.
    /// </summary>
    public static FriendlyIDData? GetDisplayReward(this MetaMissionData mission, int stageIndex)
    {
        if (mission.GetStage(stageIndex) is not { } stage)
            return null;

        var stat = ProfileManager.Instance.GetMissionStatOrBlank(mission.Hash);
        var prize = stage.Rewards(stat)?.FirstOrDefault()
            ?? (mission.IsRaidMissionBossHealth ? stage.WinReward.FirstOrDefault() : null);
        var prizes = prize == null ? [] : mission.CardsOfPrize(prize);

        if (stageIndex < stat.Stage && prizes.Find(IsMet) is { } member)
            return member;

        // The map asks for every plot when it opens, and few need to know what lies on the paths of an island.
        if (prizes.Count > 0 && stage.DisplayReward.Length == 0)
            return prizes[0];

        if (prizes.Find(card => IsFeatured(card.CardID)) is { } featuredPrize)
            return featuredPrize;

        var onPaths = new IslandCards(mission, stageIndex, assetLOD: 0).MaxPathRewards().ConvertAll(loot => $"{loot}");
        if (onPaths.Find(IsFeatured) is { } featuredOnPath)
            return new FriendlyIDData(featuredOnPath);

        foreach (var entry in stage.DisplayReward)
        {
            if (FriendlyIDData.DecodeCustomCard(entry, out var described))
                return described;
        }

        return prizes.FirstOrDefault() ?? (onPaths is [var first, ..] ? new FriendlyIDData(first) : null);

        static bool IsMet(FriendlyIDData card) =>
            SquadCardDefinition.GetOwnedCard(card.CardID, ProfileManager.Instance.Rules) != null;

        bool IsFeatured(string id) => stage.DisplayReward.Any(entry => id.HasPrefix(entry));
    }
}
