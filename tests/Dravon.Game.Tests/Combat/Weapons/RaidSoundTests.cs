using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class RaidSoundTests
{
    [Fact]
    public void The_loop_of_an_automatic_gun_sounds_while_it_fires_and_no_longer()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("tut1");
        var (player, faults) = (new FairPlayer(), new SortedSet<string>());
        Dictionary<WeaponProjectile, float> lastShots = [];
        var hut = game.WaitForFight();
        var (heard, end) = (new SortedSet<Weapon.OwnerType>(), float.MaxValue);

        game.WaitUntil(() =>
        {
            player.Step();
            foreach (var gun in SceneObject.All<WeaponProjectile>(inactive: false).Where(gun => gun.AudioShotLooping))
            {
                // A gun forgets its listeners when it changes hands.
                gun.OnFireEvent -= Fired;
                gun.OnFireEvent += Fired;
                lastShots.TryAdd(gun, Clock.Now);
                if (!Audio.IsPlaying(gun.AudioShot!, gun.Host))
                    continue;

                heard.Add(gun.Owner);
                if (Clock.Now - lastShots[gun] > 1 / gun.GetBulletsPerSecond() + 0.2f)
                    faults.Add(gun.Name);
            }

            end = hut.GetCurrentHealth() > 0 ? Clock.Now + 8 : end;
            return Clock.Now > end;
        }, "the way to the second building", seconds: 120);

        Assert.Empty(faults);
        Assert.Equal([Weapon.OwnerType.PlayerHuman, Weapon.OwnerType.Enemy], heard);

        void Fired(int _, WeaponProjectile gun) => lastShots[gun] = Clock.Now;
    }
}
