namespace Dravon.Game.Tests;

public sealed class YardPictureTests() : Yard(pictures: true)
{
    [Fact]
    public void Guns_set_a_drum_on_fire_burst_it_and_bring_down_a_crate()
    {
        var crate = Place("Crate").Get<ParachutePickup>()!;
        crate.Transform.Position = new(1.5f, 0, 7);
        var (left, right) = (Gun("carbine_RED", x: -4), Gun("carbine_RED", x: 1.5f));

        left.FireMultiple(new Vector3(-4, Chest, 8), 3);
        Assert.True(Loop.StepUntil(() => Find("drum_burning(Clone)") != null, 200));
        Assert.True(Loop.StepUntil(() => crate.Transform.Position.Y < 5, 200));
        Picture("burning");

        Assert.True(Loop.StepUntil(() => FireAt(right, crate.Transform.Position) && !crate.DoUpdates, 100));
        Loop.Step(6);
        Assert.True(crate.Host.Need("Collected").Active);
        Assert.True(Loop.StepUntil(() => FireAt(left, new(-4, Chest, 8)) && Find("drum_wreck(Clone)") != null, 600));
        Loop.Step(8);
        Picture("burst");
        Loop.Step(70);
        Picture("wreck");
        Assert.Empty(Problems);

        static bool FireAt(WeaponProjectile gun, Vector3 point)
        {
            gun.FireMultiple(point, 1);
            return true;
        }
    }

    [Fact]
    public void Whoever_changes_up_on_the_hint_wins_the_race()
    {
        var (race, driver) = (Place("Race").Get<RaceController>()!, new Driver(Loop));
        Find("Yard(Clone)")!.Active = false;
        Loop.Step(60);
        Assert.Equal(RaceController.RaceMode.Intro, race.Mode);
        Picture("race-intro");

        for (var gear = 1; gear <= 4; gear++)
        {
            Assert.True(Loop.StepUntil(() => race.PlayerCar.Hint == "Change up" || race.PlayerCar.HasCompleted()));
            driver.Tap(0.8f, 1 - 530f / Window.Height);
            Assert.StartsWith("Perfect  60", race.PlayerCar.Result, StringComparison.Ordinal);
        }

        Picture("race");
        Assert.True(Audio.IsPlaying("Vehicles/Car_Engine1"));
        Assert.True(Loop.StepUntil(() => race.Mode == RaceController.RaceMode.Won));
        Assert.True(race.Get<ActionElement>()!.Complete);
        Assert.Empty(Problems);
    }

    void Picture(string name) => Loop.Screenshot(Path.Combine(Repository.Pictures, $"yard-{name}.png"));
}
