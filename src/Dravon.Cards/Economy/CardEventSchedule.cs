namespace Dravon.Cards;

/// <summary>Which sale runs in which slot of the shop at any time.</summary>
public sealed class CardEventSchedule
{
    /// <summary>For each slot, its rows by their start.</summary>
    readonly Dictionary<string, ILookup<DateTime, CardEventScheduleItem>> cardEventGroupToDateAndScheduleMap;

    /// <exception cref="FormatException">A row's date cannot be read.</exception>
    public CardEventSchedule(params CardEventScheduleItem[] rows) => cardEventGroupToDateAndScheduleMap = rows
        .GroupBy(row => row.GroupName)
        .ToDictionary(slot => slot.Key, slot => slot.ToLookup(row => row.StartDate().Time));

    /// <summary>In the order in which the rows first name them.</summary>
    public IEnumerable<string> Groups => cardEventGroupToDateAndScheduleMap.Keys;

    /// <summary>The slot has one row only, so its sale never ends.</summary>
    public bool IsInfinite(string groupName) =>
        cardEventGroupToDateAndScheduleMap.GetValueOrDefault(groupName)?.Sum(block => block.Count()) == 1;

    /// <returns>Null before the slot's first start, and for rows that last no time at all.</returns>
    public (CardEventScheduleItem Row, DateTime End)? Current(string groupName, DateTime now)
    {
        var block = cardEventGroupToDateAndScheduleMap.GetValueOrDefault(groupName)
            ?.Where(rows => rows.Key <= now)
            .MaxBy(rows => rows.Key);
        var cycle = block?.Sum(row => row.TotalMinutes()) ?? 0;
        if (block == null || cycle <= 0)
            return null;

        var end = now.AddTicks(-((now - block.Key).Ticks % (cycle * TimeSpan.TicksPerMinute)));
        foreach (var row in block)
        {
            end = end.AddMinutes(row.TotalMinutes());
            if (end >= now)
                return (row, end);
        }

        return null;
    }
}
