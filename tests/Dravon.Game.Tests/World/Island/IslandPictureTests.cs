/*
 * Builds islands with offscreen display, saves screenshots of them and fails if a pixel shows the
 * camera's magenta background. The home island is photographed new, then with a strong base under
 * several themes and weathers, and a raid island from above and from its stops. Frame places the
 * camera by the current route's pier, so an island must be shown before it is called. Photograph
 * both saves and checks.
 */
using Mode = Dravon.RenderSettingsComponent.Mode;

namespace Dravon.Game.Tests;

/// <summary>
/// Leaves pictures of islands in artifacts/pictures. Wherever the camera's magenta shows, there is a hole.
/// </summary>
public sealed class IslandPictureTests
{
    [Fact]
    public void The_home_island_is_whole_from_the_first_day_to_the_last_in_every_theme_and_weather()
    {
        // The log is watched before the game starts, so problems during boot count too.
        using var log = new LogWatch();
        using var game = new IslandGame(pictures: true);
        game.ShowHome();
        Photograph(game, "home-new");
        Frame(game, game.Home);
        Photograph(game, "home-new-far");

        game.Rewrite(IslandGame.BaseOf(strength: 7));
        foreach (var (theme, weather) in new[] { ("TRO", "Day"), ("TRO", "Dusk"), ("TRO", "Night"), ("ICE", "Overcast"),
            ("DES", "Day") })
        {
            game.Edit(profile =>
            {
                // Theme and weather are each written four times, so that all four entries agree.
                var island = profile.FindByFID("islandHome")!;
                (island.GSA, island.GSA2) = ([.. Enumerable.Repeat(theme, 4)], [.. Enumerable.Repeat(weather, 4)]);
            });
            game.ShowHome();
            Assert.Equal(weather, RenderSettingsController.Instance.GetRenderSettingsMode().ToString());
            Photograph(game, $"home-{theme}-{weather}");
        }

        Assert.True(log.Problems.Count == 0, string.Join('\n', log.Problems.Distinct()));
    }

    [Fact]
    public void A_raid_shows_no_hole_from_above_or_from_any_of_its_stops()
    {
        using var log = new LogWatch();
        using var game = new IslandGame(pictures: true);
        Frame(game, game.Show(game.Choose("isle05")));
        Photograph(game, "raid-scouted");

        game.Raid("isle05");
        // A section that must be attacked gives one stand per attack, any other gives its own
        // single stand.
        var stands = game.Builder.RouteSections!
            .SelectMany(section =>
                section.AttackRequired ? section.AttackInfo.Select(attack => attack.Positioner) : [section.Positioner]);
        foreach (var (index, stand) in stands.Index())
        {
            // The first three stops are in daylight, then the modes rotate: stop 3 gets Day + 3,
            // stop 4 gets Day again and stop 5 gets Day + 1.
            RenderSettingsController.Instance.SetRenderSettingsMode(
                index < 3 ? Mode.Day : Mode.Day + (index % 4), false);
            game.LookFrom(stand);
            Photograph(game, $"raid-stop{index}");
        }

        Assert.True(log.Problems.Count == 0, string.Join('\n', log.Problems.Distinct()));
    }

    static void Frame(IslandGame game, IslandCards island)
    {
        // The helper only computes a pose, so the camera has to be moved by hand afterwards.
        var pier = game.Builder.Route!.CurrentRoute!.PierID;
        Assert.True(
            IslandManager.GetPierCameraPosRot(game.Camera, island, pier, 0, out var position, out var rotation, out _));
        (game.Camera.Transform.Position, game.Camera.Transform.Rotation) = (position, rotation);
    }

    static void Photograph(IslandGame game, string name)
    {
        // The picture is saved before it is checked, so a failing one is there to look at.
        game.Loop.Screenshot(Path.Combine(Repository.Pictures, $"island-{name}.png"));
        Assert.DoesNotContain(
            game.Loop.Picture().GetPixels(), pixel => pixel is { R: > 0.95f, G: < 0.05f, B: > 0.95f });
    }
}
