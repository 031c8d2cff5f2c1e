using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class RaidFireTests
{
    [Fact]
    public void The_squad_shoots_the_guards_of_the_first_hut_until_it_falls()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.StartMission("tut1");
        var (hut, player) = (game.WaitForFight(), new FairPlayer());

        PlayUntil(() => ProjectileManager.Instance.EnemyProjectiles.Count > 0, "the guards' fire");
        PlayUntil(() => ProjectileManager.Instance.FriendlyProjectiles.Count > 1, "the squad's fire");
        game.Run("screenshot guns-tut1.png");
        PlayUntil(() => hut.GetCurrentHealth() <= 0, "the fall of the hut");

        Assert.Contains(WeaponStatManager.CopyKillList(), kill => kill.WeaponID.Length > 0);

        void PlayUntil(Func<bool> done, string what) => game.WaitUntil(() =>
        {
            player.Step();
            return done();
        }, what);
    }
}
