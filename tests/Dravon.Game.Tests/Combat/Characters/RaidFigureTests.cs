using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class RaidFigureTests
{
    static List<EnemyBaseController> Guards =>
        EnemyManager.Instance.EnemyList.FindAll(figure => figure != null && !figure.IsSquad() && !figure.IsDead());

    [Fact]
    public void The_squad_lands_in_order_and_the_hut_sends_its_guards()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.StartMission("tut1");
        game.WaitForFight();
        game.WaitUntil(() => Guards.Count >= 3, "the first wave");
        game.Run("screenshot figures-tut1.png");
        Assert.Equal(
            MissionManager.Instance.SelectedSquadCards,
            EnemyManager.Instance.EnemyList.Where(figure => figure.IsSquad()).Select(member => member.MetaCard));
    }
}
