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

        var (rivalry, match) = (profile.State<Rivalry>(), Rivalry.MatchFor(profile));
        var enemy = profile.World.Find(rivalry.PaidBack) is { } known
            && !Rivalry.AreComrades(known, profile) && Rivalry.ShieldOf(known, profile) == null
            ? known
            : Rivalry.DrawNear(match, profile, OddsFor(match, rivalry, profile), profile.NewChance(), rivalry.Offered);
        rivalry.PaidBack = null;
        reply.Answer(rivalry.Offer(enemy, profile, paid));
    }

    /// <summary>Islands of one strength are mostly alike, and nobody wants to pay for what they have just seen.</summary>
    static int[] OddsFor(int match, Rivalry rivalry, PlayerProfile profile)
    {
        var rules = profile.Data.Rules.Searches;
        var odds = rivalry.LostLast ? rules.OddsAfterLoss : rules.Odds;
        var (seen, strongest) =
            (profile.World.Find(rivalry.Offered.LastOrDefault())?.Strength, profile.Data.Opponents[^1].Strength);
        return [.. odds.Select((weight, place) => Math.Min(match - 1 + place, strongest) == seen ? 0 : weight)];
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
