namespace Dravon.Cards;

/// <summary>The gift for coming back on one day, counted from the first login.</summary>
public sealed class RetentionGift
{
    public int DayToPull;

    /// <summary>Each "commodity:amount".</summary>
    public string[] Reward = [];
}
