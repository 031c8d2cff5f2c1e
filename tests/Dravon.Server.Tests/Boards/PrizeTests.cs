using static Dravon.Server.PlayerProfile;

namespace Dravon.Server.Tests;

/// <summary>The first day is a Monday, the third day of a solo event. Each week has another kind.</summary>
public sealed class PrizeTests : IDisposable
{
    const int CartelWar = 5, SoloWar = 12, Match = 19, CartelEvent = 33;

    readonly TestPlayer player = new();

    public PrizeTests() => player.Edit(profile =>
    {
        PreparedPlayers.Captain(profile);
        profile.Troops.ShieldUntil = new ServerTime(profile.Now.AddYears(5));
    });

    public void Dispose() => player.Dispose();

    [Fact]
    public void Points_pay_at_once_and_only_once_also_after_a_restart_and_again_in_the_next_round()
    {
        PrizesAfter(days: 0.1);
        WinRaids(3);
        var first = PrizesAfter(days: 0);
        WinRaids(20);
        var more = PrizesAfter(days: 0.1);
        player.Server.Restart();
        player.LogIn();

        Assert.Equal(["Points commodityGem:10"], first);
        Assert.Equal(["Points packRare", "Points commodityTicket:3"], more);
        Assert.Empty(PrizesAfter(days: 42));
        WinRaids(3);
        Assert.Equal(first, PrizesAfter(days: 30)); // earned just before leaving
    }

    [Fact]
    public void An_event_whose_start_has_moved_still_pays()
    {
        PrizesAfter(days: 0.1);
        player.Edit(profile => profile.State<EventPrizes>().EventTS += 2 * 24 * 60 * 60);
        WinRaids(3);

        Assert.Equal(["Points commodityGem:10"], PrizesAfter(days: 0));
    }

    [Theory]
    [InlineData(SoloWar, false, 100_000, "Rank packLegendary commodityGem:300")]
    [InlineData(SoloWar, false, 0, null)]
    [InlineData(CartelWar, true, 1_000_000, "Rank packLegendary commodityGem:150")]
    [InlineData(CartelWar, false, 1_000_000, null)] // joined after the start
    [InlineData(Match, true, 10_000, "Won packEpic packRare commodityGem:40")]
    [InlineData(Match, false, 10_000, null)]
    public void A_place_pays_once_at_the_end(int day, bool joinsInTime, int wins, string? prize)
    {
        Join(joinsInTime, day);
        WinRaids(wins);

        Assert.Empty(PrizesAfter(days: 1));
        Assert.Equal(prize, PrizesAfter(days: 4).SingleOrDefault());
        Assert.Empty(PrizesAfter(days: 1));
    }

    [Fact]
    public void A_cartels_members_work_for_its_event_and_the_players_part_is_added()
    {
        Join(inTime: true, CartelEvent);
        var mates = Progress();
        WinRaids(100);

        Assert.Equal(mates[^1] + 100, Progress()[^1]);
        Assert.Contains("Points packRare", PrizesAfter(days: 2));
        Assert.True(Progress()[0] > mates[0]);

        long[] Progress() =>
            player.Read(profile => profile.Data.Events.ShownAt(profile.Now)!.ValuesOf(profile.CartelMembers()));
    }

    [Fact]
    public void Members_do_not_leave_with_their_points_before_the_event_is_over()
    {
        PrizesAfter(days: CartelEvent - 1);
        player.Edit(profile => CartelMembership.Enter(profile, new("cartel0")));
        var crew = Crew(); // who comes after the start has no points, and may go

        PrizesAfter(days: 6);
        Assert.Empty(crew.Except(Crew()));
        for (var week = 0; week < 12; week++)
            PrizesAfter(days: 7);
        Assert.NotEmpty(crew.Except(Crew()));

        List<MetaID?> Crew() => player.Read(profile => profile.CartelMembers().ConvertAll(member => member.ProfileID));
    }

    [Fact]
    public void Years_away_fill_the_hall_with_the_last_twelve_seasons_and_pay_for_one()
    {
        player.Edit(profile =>
        {
            profile.FindByFID(Commodities.Trophy)!.Value = 500_000;
            CartelMembership.Enter(profile, new("cartel0"));
        });
        PrizesAfter(days: 0.1);
        Assert.Single(PrizesAfter(days: 31, "INBOX_SeasonPrize_")); // who joined late gets none of the cartel's

        var prizes = PrizesAfter(days: 769, "INBOX_SeasonPrize_");

        Assert.Equal(["League commodityGem:110 commodityLegend:50000", "Cartel commodityGem:500"], prizes);
        Assert.Empty(PrizesAfter(days: 1, "INBOX_SeasonPrize_"));
        var seasons = player.Send("HallOfFameQ").Answer<MetaHallOfFame>().Seasons;
        Assert.Equal((12, 2028, 2), (seasons.Count, seasons[0].Year, seasons[0].Month));
        Assert.Equal("Mabel", seasons[0].Captains[0].Name.Text);
    }

    [Fact]
    public void The_season_pays_for_the_trophies_at_its_end_and_not_for_what_is_lost_later()
    {
        player.Edit(profile =>
        {
            profile.FindByFID(Commodities.Trophy)!.Value = 5000;
            profile.Troops.ShieldUntil = new ServerTime(Leaderboards.SeasonEnd(profile.Now));
            foreach (var defence in profile.Cards.Where(card => card.FID.HasPrefix("buildingGu")).ToList())
                profile.Remove(defence);
        });
        PrizesAfter(days: 0.1);

        Assert.EndsWith("commodityLegend:500", PrizesAfter(days: 45, "INBOX_SeasonPrize_").First());
        Assert.True(player.Amount(Commodities.Trophy) < 5000);
    }

    void WinRaids(int raids) => player.Edit(profile => profile.Give(Leaderboards.WonRaids, raids, Source.PvP));

    /// <summary>Goes on to the first day of an event, and into a cartel before or after its start.</summary>
    void Join(bool inTime, int day)
    {
        PrizesAfter(inTime ? day - 1 : day);
        player.Edit(profile => CartelMembership.Enter(profile, new("cartel0")));
        PrizesAfter(inTime ? 1 : 0);
    }

    /// <summary>Empties the inbox.</summary>
    /// <returns>For each letter of that kind, its reason and what it holds.</returns>
    List<string> PrizesAfter(double days, string kind = "INBOX_EventPrize_")
    {
        player.Clock.Advance(TimeSpan.FromDays(days));
        player.Send("PostBoxNumQ");
        List<string> prizes = [];
        player.Edit(profile =>
        {
            var letters = Inbox.Of(profile).Letters;
            prizes.AddRange(
                from letter in letters
                let body = $"{letter.Message.Strs![1]}"
                where body.HasPrefix(kind)
                select $"{body[kind.Length..]} {string.Join(' ', letter.Rewards)}");
            letters.Clear();
        });
        return prizes;
    }
}
