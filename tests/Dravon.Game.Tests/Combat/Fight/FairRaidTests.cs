using Dravon.Server;
using Reason = Dravon.LevelController.LevelExitReason;

namespace Dravon.Game.Tests;

/// <summary>Whole raids, from the landing to their end, by the mouse alone.</summary>
public sealed class FairRaidTests
{
    public static TheoryData<int> Seeds => [.. Enumerable.Range(1, 10)];

    /// <summary>A player with the first four members, to whom the island has just opened.</summary>
    public static Action<PlayerProfile> Arriving(string isle, int squadLevel) => player =>
    {
        PreparedPlayers.Raider(player, squadLevel);
        foreach (var other in player.Data.Missions.Missions.Where(one => one.Hash.HasPrefix("isle") && one.Hash != isle))
            player.MissionStat(other.Hash).TotalWon = 1;
    };

    /// <summary>A squad gets a beginner's help only in the lesson that is due.</summary>
    static void AtTheThirdLesson(PlayerProfile player)
    {
        PreparedPlayers.LessonsDone(player);
        PreparedPlayers.Reopen(player, "playMission3_1");
        player.Holds(Cards.Commodities.Lessons, 2);
    }

    static Reason Play(PlayedGame game, string mission, int seed, Action? play)
    {
        Rng.Seed(seed);
        game.StartMission(mission);
        game.WaitUntil(
            () =>
            {
                play?.Invoke();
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

        Assert.Equal(Reason.MissionComplete, Play(game, "tut1", seed, new FairPlayer().Step));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("tut1")]
    [InlineData("tut3")]
    public void A_beginner_who_only_sweeps_from_side_to_side_wins_the_lessons(string lesson)
    {
        using var game = lesson == "tut1" ? PlayedGame.Start() : PlayedGame.Start(AtTheThirdLesson, tutorial: true);
        var steps = 0;

        Assert.Equal(Reason.MissionComplete, Play(game, lesson, seed: 1, () =>
        {
            Input.SimulateMouse(new(Window.Width * (0.5f + 0.3f * MathF.Sin(++steps / 70f)), Window.Height * 0.2f));
            Input.SimulateButton(MouseButton.Left, down: true);
        }));
    }

    [Theory]
    [InlineData("isle01", 1)]
    [InlineData("isle05", 2)]
    [InlineData("isle12", 11)]
    public void A_squad_of_the_level_that_an_island_asks_for_wins_it_but_not_unhurt(string isle, int level)
    {
        using var game = PlayedGame.Start(Arriving(isle, level));

        Assert.Equal(Reason.MissionComplete, Play(game, isle, seed: 1, new FairPlayer().Step));
        var health = SquadController.Instance.GetSquad().Sum(member => member.HealthComponent!.MaxHealth);
        Assert.InRange(MissionManager.Instance.Mission_dmgtk / health, 0.05, 0.9);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("isle01")]
    [InlineData("isle08")]
    public void A_squad_that_nobody_leads_is_beaten(string isle)
    {
        using var game = PlayedGame.Start(Arriving(isle, squadLevel: 1));

        Assert.Equal(Reason.MissionFail_squadDead, Play(game, isle, seed: 1, play: null));
    }
}
