namespace Dravon.Cards.Tests;

public class MissionCatalogTests
{
    static readonly DateTime Start = new(2030, 1, 7);

    [Fact]
    public void A_stage_edits_the_placements_of_the_one_before_on_the_same_island()
    {
        var stages = Mission(
            new() { IslandCardFID = "i", PlacementCardXYAs = ["a:1:1:0", "b:2:2:0"] },
            new() { IslandCardFID = "i", PlacementCardXYAs = ["a:1:1:0", "c:2:2:0", "d:3:3:0"] },
            new() { VisSched = 5 },
            new() { IslandCardFID = "other" }).Stages;

        Assert.Equal(
            ["ab", "cd", ""],
            stages.Select(stage => string.Concat(stage.Placements.Select(placed => placed.CardFID))));
    }

    [Theory]
    [InlineData(0, false, 0, 3600)]
    [InlineData(3599, true, 3599, 1)]
    [InlineData(3600, false, 0, 3600)]
    [InlineData(7200, true, 0, 3600)]
    public void Open_and_closed_periods_take_turns(int seconds, bool visible, int elapsed, int left)
    {
        var mission = Mission(new() { VisSched = 60 }, new() { VisSched = 60 });

        Assert.Equal(
            (visible, seconds > 0),
            (mission.IsVisible(Start.AddSeconds(seconds)), mission.IsPlayable(Start.AddSeconds(seconds))));
        Assert.Equal(
            (TimeSpan.FromSeconds(elapsed), TimeSpan.FromSeconds(left)),
            (mission.GetPeriodElapsed(mission.VisCycle, mission.VisSched, Start.AddSeconds(seconds)),
                mission.GetPeriodLeft(mission.VisCycle, mission.VisSched, Start.AddSeconds(seconds))));
    }

    [Theory]
    [InlineData(6, 18)]
    [InlineData(30, 0)]
    [InlineData(72, 120)]
    [InlineData(100 * 366 * 24, 0)] // long over
    public void A_tuesday_market_says_how_long_it_takes_to_the_next(int hours, int expected)
    {
        const int Day = 24 * 60;
        var mission = Mission(
            new() { VisSched = 0 }, new() { VisSched = Day }, new() { VisSched = Day }, new() { VisSched = 5 * Day });

        // Years later, and in the midst of a second, where rounding shows.
        var now = Start.AddDays(7 * 313).AddHours(hours).AddSeconds(0.3);
        Assert.Equal(TimeSpan.FromHours(expected), mission.TimeUntilVisible(now));
    }

    static MetaMissionData Mission(params RawMissionData[] rows)
    {
        (rows[0].Hash, rows[0].StartDate, rows[0].EndDate) = ("m", "2030-1-7", "2099-1-1");
        return new MissionCatalog(rows).Find("m")!;
    }
}
