namespace Dravon.Cards;

/// <summary>A set of cards to collect, with a reward at each of several ranks.</summary>
public sealed class CollectionCardDefinition : CardDefinition
{
    /// <param name="Reward">What waits, or else what the next rank brings; empty when all is done.</param>
    public readonly record struct Progress(bool RewardsWaiting, bool AllComplete, int Rank, string Reward);

    public string[]? CollectionIDs;
    public int[]? CollectionRanks;

    /// <summary>From the lowest rank upwards.</summary>
    public string[]? CollectionRewards;

    public int Tree;
    public string? CardIcon;

    public Progress GetUIInfo(RuleContext player)
    {
        int[] ranks = [.. (CollectionRanks ?? []).Order()];
        var card = player.CardByFriendlyID(CardTypes.Collection, FriendlyID);
        var collected = card?.CollectedRanks ?? [];
        var reached = collected.Length == 0 ? -1 : Array.IndexOf(ranks, collected.Max());

        if (card?.Rewards is [var first, ..] waiting)
        {
            var commodity = Pairs.Name(first);
            var sum = Pairs.Numbers(waiting).Where(reward => reward.Name == commodity).Sum(reward => reward.Number);
            return new Progress(true, false, ranks.ElementAtOrDefault(Math.Max(reached, 0)), $"{commodity}:{sum}");
        }

        var next = Math.Min(reached + 1, ranks.Length - 1);
        var complete = collected.Length > 0 && ranks.All(collected.Contains);
        var prize = complete ? null : CollectionRewards?.ElementAtOrDefault(next);
        return new Progress(false, complete, ranks.ElementAtOrDefault(next), prize ?? "");
    }
}
