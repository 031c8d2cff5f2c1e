namespace Dravon.Server;

/// <summary>What the player and the invented captains have to show on each of the standing boards.</summary>
static class Careers
{
    /// <summary>Before the player came, a captain had won a raid for so many of their trophies.</summary>
    const double TrophiesPerEarlyWin = 6;

    const double MostWinsPerDay = 3, MostRevengeShare = 0.15;

    /// <summary>The gold of a won raid at strength 1, and how it grows with the strength.</summary>
    const double FirstLoot = 350, LootGrowth = 2.2;

    const double OilPerGold = 0.6, ElixirPerGold = 0.2;

    /// <returns>Null if there is no such board.</returns>
    public static IEnumerable<Standing>? On(string board, PlayerProfile profile)
    {
        var player = profile.Context;
        return board switch
        {
            "TR" => Of(player.Commodity(Commodities.Trophy), captain => captain.Trophies),
            "XP" => Of(profile.TotalXP, captain => captain.XP),
            "LP" => Of(player.Commodity(Leaderboards.LegendPoints), captain => Seasons.LegendPointsOf(captain, profile)),
            "PG" => Plunder(Commodities.Gold, share: 1),
            "PO" => Plunder(Commodities.Oil, OilPerGold),
            "PE" => Plunder(Commodities.Elixir, ElixirPerGold),
            "PA" => Of(FromRaids(Leaderboards.WonRaids), captain => (long)Wins(captain)),
            "PR" => Of(
                FromRaids(Leaderboards.WonRevenges), captain => (long)(Wins(captain) * MostRevengeShare * Knack(captain))),
            _ => null,
        };

        IEnumerable<Standing> Of(long own, Func<Captain, long> ofCaptain) => Board.Everybody(profile, own, ofCaptain);

        IEnumerable<Standing> Plunder(string commodity, double share) => Of(
            FromRaids(commodity),
            captain => (long)(Wins(captain) * share * FirstLoot * Math.Pow(captain.Strength, LootGrowth) * Knack(captain)));

        int FromRaids(string commodity) => profile.FindByFID(commodity)?.ValuePvP ?? 0;

        // From a half to one, and another on each board.
        double Knack(Captain captain) => captain.ChanceFor(board).RandomFloat(0.5f, 1);

        double Wins(Captain captain)
        {
            var (world, zeal) = (profile.World, captain.ChanceFor("raids").RandomFloat(0.2f, 1));
            var days = Math.Max((world.Today - world.Founded).Days, 0);
            return zeal * (captain.TrophiesOn(world.Founded) / TrophiesPerEarlyWin + days * MostWinsPerDay * zeal);
        }
    }
}
