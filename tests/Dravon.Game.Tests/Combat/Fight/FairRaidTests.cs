using Dravon.Server;
using Reason = Dravon.LevelController.LevelExitReason;

namespace Dravon.Game.Tests;

/// <summary>Whole raids, from the landing to their end, by the mouse alone.</summary>
public sealed class FairRaidTests
{
    public static TheoryData<int> Seeds => [.. Enumerable.Range(1, 10)];

    static Reason Play(PlayedGame game, string mission, int seed, FairPlayer? player)
    {
        Rng.Seed(seed);
        game.StartMission(mission);
        game.WaitUntil(
            () =>
            {
                player?.Step();
                return LevelController.LevelExiting;
            },
            "the end of the raid",
            seconds: 400);
        return LevelController.Instance.ExitReason;
    }

    [Theory]
    [MemberData(nameof(Seeds))]
    public void A_new_player_wins_the_first_raid(int seed)
    {
        using var game = PlayedGame.Start();

        Assert.Equal(Reason.MissionComplete, Play(game, "tut1", seed, new FairPlayer()));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_squad_that_nobody_leads_loses()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.MissionStat("isle03").TotalWon = 1;
        });

        Assert.NotEqual(Reason.MissionComplete, Play(game, "isle05", seed: 1, player: null));
    }
}
