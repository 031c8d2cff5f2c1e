namespace Dravon.Cards.Tests;

public sealed class TimedEventTests
{
    static readonly TimedEvent War = TimedEvent.Read(
    [
        new()
        {
            FriendlyID = "war", EventType = "ClanWar", StartDate = "2024-5-10", Duration = 3, Rewards = ["packRare"],
            TrackCommodity = "commodityGold", TrackSource = "PvE", BaseThreshold = 1000, TargetThreshold = 100_000,
            ThresholdCurve = 2, BasePoints = 10, TargetPoints = 500, PointsCurve = 1,
        },
    ]).Single();

    [Fact]
    public void Curves_keep_two_digits_and_go_on_beyond_their_target() => Assert.Equal(
        [1000, 1300, 2100, 3500, 5400, 7900, 11_000, 100_000, 110_000],
        ((int[])[0, 1, 2, 3, 4, 5, 6, 19, 20]).Select(War.Quests[0].CalculateThreshold));

    [Theory]
    [InlineData(999, 0, 0)]
    [InlineData(7000, 5, 305)]
    [InlineData(7900, 6, 445)] // a threshold that is just met counts
    public void Each_completed_level_pays_its_points(long progress, int level, long points) =>
        Assert.Equal((level, points), (War.Quests[0].CalculateLevel(progress), War.PointsOf([progress])));

    [Theory]
    [InlineData(0, 0)]
    [InlineData(2.99, 0)]
    [InlineData(3, 7)] // the moment in which it is over
    [InlineData(9.99, 7)]
    [InlineData(10, 14)]
    public void The_next_turn_is_the_first_that_is_not_over(double day, int start) => Assert.Equal(
        War.StartDate.Time.AddDays(start), War.NextStart(War.StartDate.Time.AddDays(day), daysOfRound: 7).Time);

    [Fact]
    public void A_cartel_counts_only_what_its_members_did_in_this_event()
    {
        MetaCartelMember[] members =
        [
            Member("a", [300, 77]), Member("b", [100]), Member("idle", [0]), Member("new", null),
            Member("earlier", [5000], War.EventTS - 1),
        ];

        Assert.Equal([400], War.ValuesOf(members));
        Assert.Equal(8, War.KillsOf(members));
        Assert.Equal(
            new Dictionary<MetaID, float> { [new("a")] = 0.75f, [new("b")] = 0.25f }, War.CalculateContributions(members));
        Assert.Empty(War.CalculateContributions(members[2..]));
    }

    static MetaCartelMember Member(string id, long[]? values, long? stamp = null) =>
        new() { ProfileID = new(id), EventValues = values, EventKills = 2, EventTS = stamp ?? War.EventTS };
}
