namespace Dravon.Server;

/// <summary>Finds the player a captain to raid, for the price of a search.</summary>
sealed class PvPFindEnemy : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (!Rivalry.IsUnlocked(profile))
        {
            reply.Refuse(Refusals.Locked);
            return;
        }

        if (!profile.Pay([Price(profile)], out var paid))
        {
            reply.Refuse(Refusals.CannotPay);
            return;
        }

        var (rivalry, rules) = (profile.State<Rivalry>(), profile.Data.Rules.Searches);
        var odds = rivalry.LostLast ? rules.OddsAfterLoss : rules.Odds;
        var enemy = profile.World.Find(rivalry.PaidBack) is { } known
            && !Rivalry.AreComrades(known, profile) && Rivalry.ShieldOf(known, profile) == null
            ? known
            : Rivalry.DrawNear(Rivalry.MatchFor(profile), profile, odds, profile.NewChance(), rivalry.Offered);
        rivalry.PaidBack = null;
        reply.Answer(rivalry.Offer(enemy, profile, paid));
    }

    static CommodityAmount Price(PlayerProfile profile)
    {
        var data = profile.Data;
        if (ClipRule.RewardWaits(Commodities.SearchClip, profile.Context)
            || VIPInfo.Granted(data.Privileges, VIPInfo.PvPFreeEnemy, profile.Context.VIP()) != null)
            return CommodityAmount.Free;

        return RaidRule.SearchPrice(data.Leagues[Rivalry.LeagueOf(profile)], data.Tunables);
    }
}
