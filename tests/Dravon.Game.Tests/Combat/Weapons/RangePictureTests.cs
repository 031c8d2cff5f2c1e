namespace Dravon.Game.Tests;

public sealed class RangePictureTests() : FiringRange(pictures: true)
{
    [Fact]
    public void All_seven_guns_of_the_squad_flash_sound_and_hit_through_a_whole_burst()
    {
        string[] models = ["popgun", "carbine", "scatter", "rattler", "burner", "needle", "lobber"];
        var lanes = models.Select((model, lane) =>
        {
            var kinds = WeaponDatabase.WeaponList.Where(gun => gun.FriendlyID!.StartsWith(model, StringComparison.Ordinal)).ToList();
            var x = (lane - 3) * 1.8f;
            return (Gun: Gun(kinds[lane % kinds.Count].FriendlyID!, x: x), Target: Dummy(x, 10), Heard: new List<bool>());
        }).ToList();

        foreach (var (gun, target, heard) in lanes)
        {
            gun.OnFireEvent += (_, _) => heard.Add(Audio.IsPlaying(gun.AudioShot!, gun.Host));
            gun.FireMultiple(ChestOf(target), 99);
        }

        foreach (var (shot, steps) in (ReadOnlySpan<(int, int)>)[(0, 3), (1, 5), (2, 16)])
        {
            Loop.Step(steps);
            Loop.Screenshot(Path.Combine(Repository.Pictures, $"range-{shot}.png"));
        }

        Loop.Step(120);
        Assert.All(lanes, lane => Assert.True(
            Lost(lane.Target) > 0 && lane.Gun.WeaponTipLocator!.Transform.ChildCount > 0 && lane.Heard.Count > 1 && !lane.Heard.Contains(false),
            lane.Gun.Name));
        Assert.Empty(Problems);
    }
}
