namespace Dravon.Server;

/// <summary>What a raid on a captain can win and lose from the best of their piers.</summary>
public sealed record Stakes(Dictionary<string, int> Loot, int Win, int Lose, int Piers)
{
    /// <summary>A captain's stores are fuller on some days than on others, by up to this share.</summary>
    const float Fortune = 0.3f;

    /// <summary>
    /// A player so many trophies ahead of a captain still wins all of theirs, and from the second lead on only one.
    /// Else whoever never loses would soon have ten times as many as everybody else.
    /// </summary>
    const float FairLead = 500, MostLead = 1500;

    public static Stakes Of(Captain captain, PlayerProfile profile)
    {
        var (model, chance) = (captain.Base, captain.ChanceFor("stores", profile.Now.Date.Ticks));
        var loot = CommodityLists.MergeCommoditiesMap(model.Loot)
            .ToDictionary(goods => goods.Key, goods => (int)(goods.Value * chance.RandomFloat(1 - Fortune, 1 + Fortune)));
        var trophies = profile.Context.Commodity(Commodities.Trophy);
        var share = Math.Clamp((MostLead - (trophies - captain.Trophies)) / (MostLead - FairLead), 0, 1);
        return new Stakes(
            loot, Math.Max((int)(model.Win * share), 1), Math.Min(model.Lose, trophies), model.Land.Length);
    }

    public PierShare From(int pier) => new(Math.Clamp(pier, 0, Piers - 1), PierShare.ShuntOf(Piers));
}
