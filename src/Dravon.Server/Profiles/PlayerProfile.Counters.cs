namespace Dravon.Server;

public sealed partial class PlayerProfile
{
    /// <summary>Where goods come from, for the counters that conditions and events read.</summary>
    public enum Source
    {
        Other,
        Building,
        ResourceBase,
        PvE,
        PvP,
    }

    static int Sum(int held, int more) => (int)Math.Min((long)held + more, int.MaxValue);

    void CountGain(MetaCard goods, int amount, Source source)
    {
        int From(Source counted) => source == counted ? amount : 0;

        goods.ValuePvE = Sum(goods.ValuePvE, From(Source.PvE));
        goods.ValuePvP = Sum(goods.ValuePvP, From(Source.PvP));
        if (!JoinEvent(goods))
            return;

        goods.ValueEvent += amount;
        goods.ValueEventBuildings += From(Source.Building);
        goods.ValueEventIslands += From(Source.ResourceBase);
        goods.ValueEventPvE += From(Source.PvE);
        goods.ValueEventPvP += From(Source.PvP);
    }

    void CountUse(MetaCard goods, int amount)
    {
        goods.ValueUsed = Sum(goods.ValueUsed, amount);
        if (JoinEvent(goods))
            goods.ValueEventUsed = Math.Max(goods.ValueEventUsed + amount, 0); // paid back, it may be of an earlier event
    }

    /// <summary>Stamps the card with the running event; what it has counted for an earlier one goes.</summary>
    /// <returns>False if there is nothing to count for.</returns>
    bool JoinEvent(MetaCard goods)
    {
        if (goods.FID == Commodities.Stars || Data.Events.RunningSince(Now) is not { } start)
            return false;

        if (goods.EventTS?.Time != start)
        {
            goods.EventTS = new ServerTime(start);
            goods.EV = goods.EVU = goods.EVB = goods.EVI = goods.EVP = goods.EVE = 0;
        }

        return true;
    }
}
