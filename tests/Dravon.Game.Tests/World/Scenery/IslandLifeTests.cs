using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>The scenery where the game places it.</summary>
public sealed class IslandLifeTests
{
    [Fact]
    public void At_home_gulls_and_a_boat_go_their_rounds_and_stay_with_the_island()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.Run("wait 2\nscreenshot life-home-0.png\nwheel -12\nwait 2\nscreenshot life-home-1.png");
        game.Run("wait 1\nscreenshot life-home-2.png");
        var followers = SceneObject.All<ObjectPathFollower>(inactive: false);
        var before = Array.ConvertAll(followers, one => one.PathNodeIndex);
        var advanced = new HashSet<ObjectPathFollower>();

        game.WaitUntil(() =>
        {
            advanced.UnionWith(followers.Where((one, i) => one.PathNodeIndex != before[i]));
            return advanced.Count == followers.Length;
        }, "all at their next node");

        Assert.Contains(followers, one => one.Host.Name == "Sailboat");
        Assert.All(followers, one => Assert.True(one.Transform.LocalPosition.Length() < 80));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void In_a_raid_the_surf_is_heard_and_the_drums_at_a_hut_can_be_shot_to_wrecks()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.StartMission("tut1");
        game.Run("wait 1\nscreenshot life-raid-0.png\nwait 1.5\nscreenshot life-raid-1.png");
        Assert.True(Audio.IsPlaying("Amb/Surf"));
        Assert.True(Audio.Listener!.Position.Near(CameraManager.GetMainCamera()!.Transform.Position, 3));

        var hut = game.WaitForFight();
        var drum = hut.Host.Need("Drum0").Transform.Position;
        game.Run("press 0.5 0.2\nwait 1\nscreenshot life-raid-2.png");
        foreach (var stage in (string[])["burning", "wreck"])
        {
            game.WaitUntil(() =>
            {
                game.Driver.Move(CameraManager.GetMainCamera()!.WorldToViewport(drum).X, 0.2f, 0.1f);
                return hut.Host.Below($"drum_{stage}(Clone)") != null;
            }, stage, seconds: 15);
            game.Run($"wait 0.2\nscreenshot life-raid-{stage}.png");
        }

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void In_a_raid_a_deck_sets_a_drums_worth_and_an_effect_in_the_air_leaves_out_its_floor()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("tut1").MissionDecks.AddDestructionDeck("soft", new(["H:450|VAL:25.9|DMG:60"]));
        var foot = game.WaitForFight().Transform.Position;
        var car = new SceneObject("Car").Add<DamageLevel>();
        car.DestructionDeck = "veh_car";
        game.Loop.Step(2);
        Assert.Equal((450, 25, 60, true), (car.Health, car.CashValue, car.SplashDamage, car.IsVehicle));

        var (effect, dust) = (new SceneObject("Blast").Add<FloorParticles>(), new SceneObject("Dust"));
        effect.EnableIfFloor.Add(dust);
        foreach (var (height, shown) in ((float, bool)[])[(1, false), (0.2f, true)])
        {
            effect.Transform.Position = foot + (Vector3.Up * height);
            effect.PoolObject_Start();
            Assert.Equal(shown, dust.Active);
        }
    }

    [Fact]
    public void Whoever_stays_in_first_gear_loses_the_race_and_the_level()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("tut1");
        var race = Packaged.Load<SceneObject>("Yard/Race.prefab")!.Copy().Get<RaceController>()!;

        game.WaitUntil(() => LevelController.LevelExiting, "the end of the level");

        Assert.Equal(RaceController.RaceMode.Lost, race.Mode);
        Assert.Equal(LevelController.LevelExitReason.MissionFail_timeOut, LevelController.Instance.ExitReason);
    }
}
