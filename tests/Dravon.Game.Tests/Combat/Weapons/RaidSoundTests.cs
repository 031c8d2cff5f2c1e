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
        Dictionary<WeaponProjectile, double> lastShots = [];
        var hut = game.WaitForFight();
        var (heard, end) = (new SortedSet<Weapon.OwnerType>(), double.MaxValue);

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
        Assert.Contains(Weapon.OwnerType.PlayerHuman, heard);

        void Fired(int _, WeaponProjectile gun) => lastShots[gun] = Clock.Now;
    }

    [Fact]
    public void A_building_collapses_once_however_often_the_camera_comes_by()
    {
        const string Collapse = "Explosion/Collapse";
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("tut1");
        var hut = game.WinFight();
        game.WaitUntil(() => Audio.IsPlaying(Collapse), "the hut's fall");
        game.WaitUntil(() => !Audio.IsPlaying(Collapse), "its end");

        hut.Host.Active = false;
        game.Loop.Step();
        hut.Host.Active = true;

        Assert.False(Audio.IsPlaying(Collapse));
    }

    [Fact]
    public void After_a_lost_raid_the_waves_are_heard_once_and_nobody_falls_in_the_dark()
    {
        const string Cry = "Squad/Fall", Hit = "Bullet_Impact/FleshPLR";
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("tut1");
        game.WaitForFight();
        SquadController.Instance.KillSquad();
        game.WaitUntil(() => LevelController.LevelFailed, "the end");
        Assert.Equal((true, false), (Audio.IsPlaying("Amb/Frontend"), Audio.IsPlaying("Amb/Island")));
        game.WaitUntil(() => !Audio.IsPlaying(Cry) && !Audio.IsPlaying(Hit), "silence");

        LevelController.SetMode(LevelController.Mode.Exit);
        game.WaitUntil(() =>
        {
            Assert.False(Audio.IsPlaying(Cry) || Audio.IsPlaying(Hit));
            return PlayedGame.FrontEndIsOpen;
        }, "the front end");
    }

    [Fact]
    public void Who_fell_on_the_way_to_a_victory_does_not_fall_again_when_the_squad_has_cheered()
    {
        const string Cry = "Squad/Fall";
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("tut1");
        game.WaitForFight();
        var fallen = SquadController.Instance.GetActiveSquadMember()!;
        fallen.Hit(new HitInfo { Damage = HitInfo.REMOVE_DAMAGE, Type = HitInfo.DamageType.RemoveHit, NoXP = true });
        game.WaitUntil(() => Audio.IsPlaying(Cry, fallen.Host), "his cry");

        while (game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
        {
        }

        game.WaitUntil(
            () => LevelController.LevelExiting && LevelController.Instance.ExitResponseValid && !Audio.IsPlaying(Cry),
            "the result");
        game.Driver.Wait(5);
        LevelController.SetMode(LevelController.Mode.Exit);
        game.WaitUntil(() =>
        {
            Assert.False(Audio.IsPlaying(Cry));
            return PlayedGame.FrontEndIsOpen || ModalCardRewardDialog.IsActive();
        }, "the front end");
    }
}
