namespace Dravon.Server.Tests;

public sealed class RewardTests
{
    const string FreePack = "miscPackFree";

    [Fact]
    public void The_free_pack_opens_once_in_eight_hours_and_not_before_the_Town_Hut_allows()
    {
        using var player = new TestPlayer();
        Assert.NotNull(player.Send("PullFreeGacha", [FreePack]).Refusal);
        player.Edit(PreparedPlayers.LessonsDone);
        Assert.NotNull(player.Send("PullFreeGacha", ["miscQuest"]).Refusal);

        Assert.Null(player.Send("PullFreeGacha", [FreePack]).Refusal);
        player.Clock.Advance(TimeSpan.FromHours(8) - TimeSpan.FromSeconds(5));
        Assert.NotNull(player.Send("PullFreeGacha", [FreePack]).Refusal);
        player.Clock.Advance(TimeSpan.FromSeconds(5));
        Assert.Null(player.Send("PullFreeGacha", [FreePack]).Refusal);
    }

    [Fact]
    public void A_quest_pays_when_it_is_done_and_only_once()
    {
        using var player = new TestPlayer();
        Assert.NotNull(player.Send("QuestFinish", ["q02"]).Refusal);
        player.Edit(PreparedPlayers.LessonsDone);
        var gems = player.Amount(Commodities.Gem);

        Assert.NotNull(player.Send("QuestFinish", ["nonsense"]).Refusal);
        Assert.Null(player.Send("QuestFinish", ["q02"]).Refusal);
        Assert.NotNull(player.Send("QuestFinish", ["q02"]).Refusal);
        Assert.Equal(gems + 10, player.Amount(Commodities.Gem));
        Assert.Equal(["q02"], player.Card(QuestItem.Logbook).Collection!);
    }

    [Theory]
    [InlineData("packCommon", 80, 20, 0, 0, 0)]
    [InlineData("packRare", 0, 88, 12, 0, 0)]
    [InlineData("packEpic", 0, 0, 88, 12, 0)]
    [InlineData("packLegendary", 0, 0, 0, 94, 6)]
    [InlineData("packGreen", 55, 35, 9, 1, 0)]
    [InlineData("packFestival", 0, 0, 100, 0, 0)]
    public void Ten_thousand_draws_keep_the_odds(string pack, params int[] percent)
    {
        const int Draws = 10_000;
        using var player = new TestPlayer();
        var drawn = new int[percent.Length];
        player.Edit(profile =>
        {
            profile.Seed(1);
            var odds = profile.Data.Rules.FindPack(pack)!;
            for (var draw = 0; draw < Draws; draw++)
                drawn[odds.Draw(profile.Data.Definitions, profile.NewChance())!.RarityInt - 1]++;
        });

        foreach (var (count, share) in drawn.Zip(percent.Select(part => part / 100.0)))
            Assert.Equal(share * Draws, count, tolerance: 4 * Math.Sqrt(Draws * share * (1 - share)));
    }
}
