namespace Dravon.Cards;

/// <summary>A card of its own kind: a chest, a barge, the island's paths, a timer.</summary>
public sealed class MiscCardDefinition : CardDefinition
{
    public delegate void RewardDelegate(string commodity, int amount);

    public int LevelUpTime;
    public string[]? StringData;
    public string? BackgroundColour;
    public string? CardIcon;
    public string[]? SellReward;

    public List<(string Commodity, int Amount)>? GetSellRewards() => SellReward == null ? null : [.. Named(SellReward)];

    /// <summary>Tells what opening the card gives: the definition's reward, or else what the card holds.</summary>
    public void ProcessAnyRewards(MetaCard? card, bool firstRewardOnly, RewardDelegate? take)
    {
        foreach (var (commodity, amount) in Named(SellReward ?? card?.Rewards))
        {
            if (amount <= 0)
                continue;

            take?.Invoke(commodity, amount);
            if (firstRewardOnly)
                return;
        }
    }

    static IEnumerable<(string, int)> Named(string[]? rewards) =>
        Pairs.Numbers(rewards).Where(reward => reward.Name.Length > 0);
}
