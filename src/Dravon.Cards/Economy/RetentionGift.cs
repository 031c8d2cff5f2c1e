namespace Dravon.Cards;

/// <summary>The gift for coming back on one day, counted from the first login.</summary>
public sealed class RetentionGift
{
    public int DayToPull;

    /// <summary>Each "commodity:amount".</summary>
    public string[] Reward = [];

    /// <summary>The gift to fetch or to wait for: none is passed over, however late the player comes.</summary>
    /// <param name="gifts">By ascending day.</param>
    /// <param name="claimed">The day of the last one that was fetched, or -1.</param>
    public static RetentionGift? Next(IReadOnlyList<RetentionGift> gifts, int claimed)
    {
        // A plain loop: the temple asks in every step.
        for (var i = 0; i < gifts.Count; i++)
        {
            if (gifts[i].DayToPull > claimed)
                return gifts[i];
        }

        return null;
    }
}
