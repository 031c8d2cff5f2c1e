namespace Dravon;

/// <summary>Shows a reward that is a card pack as some of the cards that it may hold.</summary>
public static class MetaGachaManager
{
    static Dictionary<string, MetaGachaBest> metaGachaBestDic = [];

    static MetaGachaManager() => GameLoop.OnReset(() => metaGachaBestDic = []);

    public static int EnumerateData() => 1;

    public static void LoadData() => ServerDataManager.Instance.RequestRecords<ListMetaGachaBest>(
        "GachaBests2.JSON",
        file => metaGachaBestDic = file.UniqueBy(pack => pack.Name));

    public static MetaGachaBest? FindGachaItem(string gacha) => metaGachaBestDic.GetValueOrDefault(gacha);

    public static List<FriendlyIDData> ExpandRewards(
        int limit, string reward, string missionUID, bool addOnlyVisible) =>
        ExpandRewards(limit, limit, [reward], missionUID, addOnlyVisible);

    public static List<FriendlyIDData> ExpandRewards(
        int limit, IEnumerable<string> rewardsIn, string missionUID, bool addOnlyVisible) =>
        ExpandRewards(limit, limit, rewardsIn, missionUID, addOnlyVisible);

    public static List<FriendlyIDData> ExpandRewards(
        int minimum, int maximum, string reward, string missionUID, bool addOnlyVisible) =>
        ExpandRewards(minimum, maximum, [reward], missionUID, addOnlyVisible);

    /// <summary>
    /// All that is certain, then the packs' best up to the maximum, then their others up to the minimum.
    /// </summary>
    /// <param name="missionUID">The same mission always shows the same cards.</param>
    public static List<FriendlyIDData> ExpandRewards(
        int minimum, int maximum, IEnumerable<string> rewardsIn, string missionUID, bool addOnlyVisible)
    {
        var cards = rewardsIn
            .Select(id => FindGachaItem(id)?.Rewards ?? [id])
            .SelectMany(ids => ids.Select(id => new FriendlyIDData(id, guaranteed: ids.Length == 1)))
            .Where(card => !addOnlyVisible || MenuMode_Helpers.ShouldShowCard(card.CardID))
            .ToList();
        var shown = cards.FindAll(card => card.IsGuaranteed);
        if (shown.Count < maximum)
        {
            SplitRewards(cards.FindAll(card => !card.IsGuaranteed), out var best, out var others);
            var chance = new Rand.RandClass((uint)GlobalStringCache.GetHashCode(missionUID));
            RandomiseRewardOrder(best, chance);
            RandomiseRewardOrder(others, chance);
            shown.AddRange(best.Take(maximum - shown.Count));
            shown.AddRange(others.Take(minimum - shown.Count));
        }

        // A card without a tier ties with every other, which is no order to sort by: such cards keep their places.
        var ranked = new Queue<FriendlyIDData>(
            shown.Where(card => Score(card) != null).OrderDescending(Comparer<FriendlyIDData>.Create(SortCards)));
        return shown.ConvertAll(card => Score(card) == null ? card : ranked.Dequeue());
    }

    /// <summary>The others are those of which the list has a higher tier or level.</summary>
    public static void SplitRewards(
        List<FriendlyIDData> rewards, out List<FriendlyIDData> rewardsBest, out List<FriendlyIDData> rewardsOthers)
    {
        var scores = rewards.ToLookup(card => FriendlyIDs.Base(card.CardID), Score);
        (rewardsBest, rewardsOthers) = ([], []);
        foreach (var card in rewards)
            (Score(card) < scores[FriendlyIDs.Base(card.CardID)].Max() ? rewardsOthers : rewardsBest).Add(card);
    }

    public static void RandomiseRewardOrder(List<FriendlyIDData> rewards, Rand.RandClass chance)
    {
        for (var i = 0; i < rewards.Count; i++)
            rewards.Swap(chance.RandomInt(rewards.Count), chance.RandomInt(rewards.Count));
    }

    /// <summary>By tier, then by level; equal if either has none.</summary>
    public static int SortCards(FriendlyIDData cardA, FriendlyIDData cardB) => Score(cardA) - Score(cardB) ?? 0;

    static int? Score(FriendlyIDData card) =>
        card.CardID.Split('_') is [_, var tierText, var levelText]
        && int.TryParse(tierText, out var tier) && int.TryParse(levelText, out var level)
            ? tier * 1000 + level
            : null;

    sealed class ListMetaGachaBest : DataList<MetaGachaBest>;
}
