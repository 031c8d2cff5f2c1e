using Letter = Dravon.Server.Inbox.Letter;

namespace Dravon.Server;

/// <summary>The player's league, and what the end of a month brings: the hall of fame, and prizes.</summary>
static class Seasons
{
    const int SeasonsInHall = 12, WinnersInHall = 3;
    const int GemsPerLeague = 5, TrophiesPerLegendPoint = 10;

    /// <summary>The captains have played up to so many seasons before the player came.</summary>
    const int MostEarlierSeasons = 6;

    public static void PlaceInLeague(PlayerProfile profile) =>
        profile.Card(MiscCards.League).Value = profile.Data.LeagueOf(profile.Context.Commodity(Commodities.Trophy));

    /// <summary>Only the season in which the player was last seen pays; later ones just go into the hall.</summary>
    public static void CatchUp(PlayerProfile profile, DateTime since, DateTime lastSeen)
    {
        var ownEnd = Leaderboards.SeasonEnd(lastSeen);
        for (var end = Leaderboards.SeasonEnd(since); end <= profile.Now; end = end.AddMonths(1))
        {
            if (end != ownEnd && end.AddMonths(SeasonsInHall) <= profile.Now)
                continue;

            var (lastDay, trophies) = (end.AddDays(-1), profile.Context.Commodity(Commodities.Trophy));
            var captains = new Board(
                Board.Everybody(profile, trophies, captain => captain.TrophiesOn(lastDay)), profile.PublicID);
            var cartels = Board.OfCartels(captains.Rows, profile);
            var hall = profile.State<MetaHallOfFame>();
            hall.Seasons =
            [
                new(lastDay.Year, lastDay.Month, WinnersOf(captains), WinnersOf(cartels)),
                .. hall.Seasons.Take(SeasonsInHall - 1),
            ];
            profile.Ledger.Champions = [.. cartels.Rows.Take(WinnersInHall).Select(row => row.ID)];
            if (end == ownEnd)
                Pay(profile, captains, cartels, wasMember: profile.Ledger.OwnJoined <= end.AddMonths(-1));
        }
    }

    public static long LegendPointsOf(Captain captain, PlayerProfile profile)
    {
        var earlier = captain.ChanceFor("seasons").RandomInt(MostEarlierSeasons + 1);
        var (firstEnd, points) = (Leaderboards.SeasonEnd(profile.World.Founded).AddMonths(-earlier), 0L);
        for (var end = firstEnd; end <= profile.Now; end = end.AddMonths(1))
            points += captain.TrophiesOn(end.AddDays(-1)) / TrophiesPerLegendPoint;
        return points;
    }

    static MetaHallOfFame.Winner[] WinnersOf(Board board) =>
        [.. board.Rows.Take(WinnersInHall).Select(row => new MetaHallOfFame.Winner(new(row.Name), row.Value))];

    /// <param name="wasMember">Of the present cartel, for the whole season: who joins the winners late wins nothing.</param>
    static void Pay(PlayerProfile profile, Board captains, Board cartels, bool wasMember)
    {
        var (own, tunables) = (captains.Rows[captains.OwnPosition], profile.Data.Tunables);
        if (profile.Data.LeagueOf((int)own.Value) is > 0 and var league)
        {
            // No reveal shows a counter, so the letter says how many points there are.
            var points = $"{own.Value / TrophiesPerLegendPoint}";
            Post(
                "INBOX_SeasonPrize_League", captains.OwnPosition,
                [$"{Commodities.Gem}:{league * GemsPerLeague}", $"{Leaderboards.LegendPoints}:{points}"], points);
        }

        var betterMates =
            captains.Rows.Take(captains.OwnPosition).Count(row => row.Cartel?.CartelID == own.Cartel?.CartelID);
        if (wasMember
            && tunables.LeaderboardsCartelTrophyRewards.ElementAtOrDefault(cartels.OwnPosition) is { } prize
            && betterMates < tunables.LeaderboardsCartelTrophyNumber)
            Post("INBOX_SeasonPrize_Cartel", cartels.OwnPosition, [prize]);

        void Post(string text, int position, string[] rewards, params string[] more) => Inbox.Of(profile).Post(
            Letter.Gift("INBOX_SeasonPrize_Title", text, rewards, [$"{position + 1}", .. more]), profile);
    }
}
