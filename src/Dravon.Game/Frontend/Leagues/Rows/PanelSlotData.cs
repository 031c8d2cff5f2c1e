using Content = Dravon.LeaderboardEntryItemBase.Content;

namespace Dravon;

/// <summary>What one row of a leaderboard is to show.</summary>
public abstract record PanelSlotData(Content ContentToShow)
{
    public int VisiblePosition { get; init; }

    public int SpaceAbove { get; init; }

    public string? Subtitle { get; init; }

    /// <summary>The player, or their cartel.</summary>
    public abstract bool IsOwn { get; }

    /// <summary>What the row is ranked by, and what decides between equals.</summary>
    public abstract (long Value, long Value2) Values { get; }

    /// <summary>Numbers a board as the server has ordered it: its top, then the rows around the player.</summary>
    public static IEnumerable<PanelSlotData> InServerOrder<TSlot>(
        List<TSlot>? topN, List<TSlot>? aroundUs, int ourPosition, Func<TSlot, PanelSlotData> toData) =>
        topN == null
            ? []
            : Numbered(topN.Select(toData), first: 1).Concat(Numbered(
                (ourPosition >= topN.Count ? aroundUs : null)?.Select(toData) ?? [], ourPosition - 1,
                LeaderboardEntryItemBase.SpacerAroundUs));

    /// <param name="row">One that was made for a slot of the same kind, or null for a new one in the list.</param>
    /// <returns>The row; null if none could be made.</returns>
    public abstract LeaderboardEntryItemBase? Populate(LeaderboardEntryItemBase? row, UIPanel list);

    /// <param name="spacer">The gap above the first.</param>
    protected static IEnumerable<PanelSlotData> Numbered(IEnumerable<PanelSlotData> slots, int first, int spacer = 0) =>
        slots.Select((slot, index) => slot with { VisiblePosition = first + index, SpaceAbove = index == 0 ? spacer : 0 });
}
