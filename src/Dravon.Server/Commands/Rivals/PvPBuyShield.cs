namespace Dravon.Server;

/// <summary>Sells a shield against raids, which begins where the present one ends.</summary>
sealed class PvPBuyShield : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var tunables = profile.Data.Tunables;
        if (request.Ints is not [var offer]
            || tunables.ShieldCostTime.Chunk(2).ElementAtOrDefault(offer) is not [var price, var seconds])
        {
            reply.Refuse("no such shield");
            return;
        }

        if (!profile.Pay(CommodityAmount.Parse(price)))
        {
            reply.Refuse(Refusals.CannotPay);
            return;
        }

        var start = profile.Now + RaidRule.ShieldMargin(tunables);
        if (profile.Troops.ShieldUntil is { } running && running.Time > start)
            start = running.Time;
        profile.Troops.ShieldUntil = new ServerTime(start.AddSeconds(int.Parse(seconds)));
    }
}
