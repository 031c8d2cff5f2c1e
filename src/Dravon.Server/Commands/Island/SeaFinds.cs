namespace Dravon.Server;

/// <summary>
/// What turns up on the open water of the map: chests under the clouds, and crates that fall from the sky.
/// </summary>
static class SeaFinds
{
    /// <summary>From the start, or because the player has uncovered it.</summary>
    public static bool IsOpen(GridLocation cell, PlayerProfile profile) =>
        profile.Data.SeaMap.PlaneLevelFor(cell) == 0
        || (profile.FindByFID(MiscCards.Uncovered) is { X: { } columns, Y: { } rows }
            && columns.Zip(rows).Contains((cell.Column, cell.Row)));

    /// <summary>The first cell also starts the clock of the crates.</summary>
    public static void OnUncovered(GridLocation cell, MetaCard uncovered, PlayerProfile profile)
    {
        uncovered.LastCollectTime ??= new(profile.Now);
        var (rules, chance) = (profile.Data.Rules.SeaFinds, profile.NewChance());
        if (!profile.Data.SeaMap.IsWater(cell) || chance.RandomInt(100) >= rules.ChestPercent)
            return;

        var gold = profile.Data.SeaMap.GoldFor(cell) * rules.ChestGoldPercent / 100;
        var gems = 1 + chance.RandomInt(rules.MostChestGems);
        Place(MiscCards.SeaChest, cell, [$"{Commodities.Gold}:{gold}", $"{Commodities.Gem}:{gems}"], profile);
    }

    /// <summary>Lets the crates fall that were due by now. Time in which the map was full is not made up for.</summary>
    /// <param name="uncovered">Any other card has no crates.</param>
    public static void Settle(MetaCard uncovered, PlayerProfile profile)
    {
        if (uncovered is not { LastCollectTime.Time: var last, FID: MiscCards.Uncovered })
            return;

        var rules = profile.Data.Rules.SeaFinds;
        if (rules.DropHours <= 0
            || (int)((profile.Now - last).TotalHours / rules.DropHours) is not (> 0 and var due))
            return;

        uncovered.LastCollectTime = new(last.AddHours((double)due * rules.DropHours));
        var taken = profile.Cards.Where(card => card.FID is MiscCards.SeaChest or MiscCards.SeaCrate).ToList();
        var free = profile.Data.SeaMap.OpenFromTheStart
            .Concat((uncovered.Y ?? []).Zip(uncovered.X ?? [], (row, column) => new GridLocation(row, column)))
            .Where(profile.Data.SeaMap.IsWater)
            .Except(taken.Select(card => card.Location))
            .ToList();
        var chance = profile.NewChance();
        var room = rules.MostDrops - taken.Count(card => card.FID == MiscCards.SeaCrate);
        for (var left = Math.Min(due, room); left > 0 && free.Count > 0; left--)
        {
            var cell = free[chance.RandomInt(free.Count)];
            var (commodity, amount) = rules.DropPerHQLevel.ElementAt(chance.RandomInt(rules.DropPerHQLevel.Count));
            free.Remove(cell);
            Place(MiscCards.SeaCrate, cell, [profile.SizedGift($"{commodity}:{amount}")], profile);
        }
    }

    static void Place(string friendlyID, GridLocation cell, string[] rewards, PlayerProfile profile) =>
        profile.Add(new MetaCard { FID = friendlyID, X = [cell.Column], Y = [cell.Row], Rewards = rewards });
}
