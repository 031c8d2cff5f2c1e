namespace Dravon.Server.Tests;

public sealed class BoardTests : IDisposable
{
    readonly TestPlayer player = new();

    public void Dispose() => player.Dispose();

    [Theory]
    [InlineData("TR")]
    [InlineData("XP")]
    [InlineData("PG")]
    [InlineData("PA")]
    [InlineData("LP")]
    public void A_board_is_sorted_and_has_the_player_between_two_neighbours_on_either_side(string name)
    {
        player.Edit(profile =>
        {
            PreparedPlayers.Captain(profile);
            profile.Give(Commodities.Gold, 200_000, PlayerProfile.Source.PvP);
            profile.Give(Leaderboards.WonRaids, 60, PlayerProfile.Source.PvP);
            profile.Give(Leaderboards.LegendPoints, 300);
        });

        var board = player.Send("PLBQ", [name]).Answer<MetaPersonalLB>();

        var values = board.TopN!.Concat(board.AroundUs!).Select(slot => slot.Value).ToList();
        Assert.Equal(205, values.Count);
        Assert.Equal(values.OrderDescending(), values);
        Assert.Equal(player.Read(profile => profile.PublicID), board.AroundUs![2].ProfileID);
    }

    [Theory]
    [InlineData(199, 202, false)]
    [InlineData(201, 204, false)] // the rows around would repeat the last of the top
    [InlineData(210, 200, true)]
    public void Nobody_is_listed_twice_where_the_player_is_just_below_the_top(int betterCaptains, int topRows, bool around)
    {
        player.Edit(profile => profile.Give(
            Commodities.Trophy,
            profile.World.Captains.Select(one => one.Trophies).OrderDescending().ElementAt(betterCaptains)));

        var board = player.Send("PLBQ", ["TR"]).Answer<MetaPersonalLB>();

        Assert.InRange(board.TopN!.Count, topRows - 4, topRows); // the player goes before equals
        Assert.Equal(around, board.AroundUs != null);
        Assert.Distinct(board.TopN.Concat(board.AroundUs ?? []).Select(slot => slot.ProfileID));
    }

    [Fact]
    public void A_cartel_has_the_trophies_on_the_board_that_its_page_shows()
    {
        player.Edit(profile =>
        {
            PreparedPlayers.Captain(profile);
            CartelMembership.Enter(profile, new("cartel0"));
        });

        var board = player.Send("CLBQ", ["TR"]).Answer<MetaCartelLB>();

        var (own, cartel) = (board.TopN![board.OurPosition], player.Read(profile => profile.Cartel()!));
        Assert.Equal(
            (cartel.InternalID, cartel.Trophies, cartel.NumMembers), (own.CartelID, (int)own.Value, own.NumMembers));
    }

    [Theory]
    [InlineData(49, 0)]
    [InlineData(50, 1)]
    [InlineData(100_000, 22)]
    public void The_league_follows_the_trophies(int trophies, int league)
    {
        player.Edit(profile => profile.Give(Commodities.Trophy, trophies));

        player.Send("PostBoxNumQ");

        Assert.Equal(league, player.Amount("miscLeagueLevel"));
    }
}
