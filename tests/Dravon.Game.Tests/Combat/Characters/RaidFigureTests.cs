using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class RaidFigureTests
{
    static List<EnemyBaseController> Guards =>
        EnemyManager.Instance.EnemyList.FindAll(figure => figure != null && !figure.IsSquad() && !figure.IsDead());

    [Fact]
    public void The_squad_lands_in_order_guards_come_in_waves_and_the_chief_comes_last_in_every_raid()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        for (var raid = 0; raid < 2; raid++)
        {
            game.StartMission("tut1");

            // The squad holds its fire, so that every guard is beaten by the test.
            game.WaitUntil(() => SquadController.Instance.GetSquad().Count > 0, "the landing");
            foreach (var member in SquadController.Instance.GetSquad())
                member.AiBrain!.SetAIActions("squadhit squadmove squadmove2 squadrunon:updatepos=true");

            var hut = game.WaitForFight();
            Assert.Equal(
                MissionManager.Instance.SelectedSquadCards,
                EnemyManager.Instance.EnemyList.Where(figure => figure.IsSquad()).Select(member => member.MetaCard));

            var guards = Beat(game, hut, raid == 0 ? "hut" : null);
            Assert.Equal(hut.Defenders.AtFirst, guards.Count);
            Assert.All(guards, guard => Assert.True(guard is { Element: "BLUE", Medals: > 0 }, $"{guard}"));

            var building = game.WaitForFight();
            while (!building.GetBuildingCardDefinition()!.IsHeadquarters)
            {
                Beat(game, building, null);
                building = game.WaitForFight();
            }

            Assert.Equal([false, false, false, false, true], Beat(game, building, raid == 0 ? "hq" : null).Select(guard => guard.IsBoss));
            game.LeaveResults();
        }

        Assert.Empty(game.Problems);
    }

    static List<(string Element, int Medals, bool IsBoss)> Beat(PlayedGame game, BuildingController building, string? picture)
    {
        List<(string, int, bool)> beaten = [];
        while (!building.IsBuildingDead())
        {
            game.WaitUntil(() => building.IsBuildingDead() || Guards.Exists(Ready), "the next guard", seconds: 15);
            if (Guards.Find(Ready).Alive is not { } guard)
                break;

            beaten.Add((guard.GetDamageElementString(), guard.GetMedalCount(), guard.IsBoss()));
            foreach (var element in (DamageElement[])[DamageElement.RED, DamageElement.GREEN, DamageElement.BLUE])
            {
                var shot = FigureFixture.Shot(element, element == DamageElement.BLUE ? guard.GetHealth() * 2 : 10);
                shot.HitPoint = guard.GetHeadPos() + guard.Transform.Right * ((int)element - 1) * 1.5f;
                guard.Hit(shot);
            }

            var until = Clock.Now + 0.3f;
            game.WaitUntil(() => Clock.Now > until, "the fall");
            if (picture != null && (beaten.Count == 1 || guard.IsBoss()))
                game.Run($"screenshot figures-{picture}-{beaten.Count}.png");
        }

        game.WaitUntil(() => !building.ActionScene!.Host.ActiveInHierarchy, "the end of the fight", seconds: 30);
        return beaten;

        static bool Ready(EnemyBaseController guard) => guard.Age > 1.2f && guard.CanBeHit(false) && guard.CanTakeDamage();
    }
}
