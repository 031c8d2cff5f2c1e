namespace Dravon.Server;

/// <summary>Sells a shield against raids, which begins where the present one ends.</summary>
sealed class PvPBuyShield : Command
{
    /// <summary>The client takes this off the end before it shows the time that is left.</summary>
    public static TimeSpan Margin(MetaConsts tunables) =>
        TimeSpan.FromSeconds(tunables.PvpGraceTime + tunables.PvpHeartbeatTime + tunables.PvpShieldTimeUITolerance);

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

        var start = profile.Now + Margin(tunables);
        if (profile.Troops.ShieldUntil is { } running && running.Time > start)
            start = running.Time;
        profile.Troops.ShieldUntil = new ServerTime(start.AddSeconds(int.Parse(seconds)));
    }
}
