namespace Dravon.Game.Tests;

/// <summary>The machine shows a wrong date for a while.</summary>
public sealed class WrongClockTests
{
    const string Mine = "buildingGoldMine";

    MetaCard Producer => ProfileManager.Instance.GetCards().First(card => card.FID.StartsWith(Mine, StringComparison.Ordinal));

    [Fact]
    public void No_promotion_ends_because_a_wrong_date_is_set_right()
    {
        const string Member = "squad0001_1_1";
        using var game = PlayedGame.Start(player => player.Owns(Member, upgradeLeft: TimeSpan.FromDays(2)));

        game.Driver.AdjustClock(TimeSpan.FromDays(-6000));
        game.Driver.Wait(1);
        game.Driver.AdjustClock(TimeSpan.FromDays(6000));
        game.Driver.Wait(1);

        Assert.True(game.Player.FindCard(Member)?.UnderConstruction());
        Assert.Null(game.FindDisagreement());
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(1, true)]
    [InlineData(400, false)]
    [InlineData(400, true)]
    [InlineData(-6000, false)] // its battery is empty
    [InlineData(-6000, true)]
    public void An_island_goes_on_when_the_machines_date_was_wrong(int days, bool whilePlaying)
    {
        using var game = PlayedGame.Start(player => player.Add($"{Mine}_1"));

        MoveClock(days);
        Collect(game);
        game.Pass(TimeSpan.FromHours(2));
        Assert.True(Collect(game) > 0);

        MoveClock(-days);
        Collect(game);
        game.Pass(TimeSpan.FromHours(2));
        Assert.True(Collect(game) > 0);
        game.Restart(TimeSpan.FromHours(20));
        Assert.True(Collect(game) > 0);
        Assert.Null(game.FindDisagreement());

        void MoveClock(int by)
        {
            if (whilePlaying)
                game.Driver.AdjustClock(TimeSpan.FromDays(by));
            else
                game.Restart(TimeSpan.FromDays(by));
            game.Driver.Wait(1);
        }
    }

    [Fact]
    public void An_island_goes_on_after_a_wrong_date_also_for_who_plays_a_few_minutes_a_day()
    {
        using var game = PlayedGame.Start(player => player.Add($"{Mine}_1"));
        game.Restart(TimeSpan.FromDays(400));
        Collect(game);

        game.Restart(-TimeSpan.FromDays(400) - TimeSpan.FromHours(1));
        Collect(game);
        game.Restart(TimeSpan.FromHours(23));

        Assert.True(Collect(game) > 0);
    }

    int Collect(PlayedGame game)
    {
        var before = game.Player.Commodity(Commodities.Gold);
        game.Succeed(done => game.Profile.RequestCollectCommodity([Producer.IID], done));
        return game.Player.Commodity(Commodities.Gold) - before;
    }
}
