/*
 * Lines up one viewer for each defined skin in front of a fixed camera and takes a single picture
 * of them all. Colours and guns are dealt round by index, so the grid mixes them without a table.
 * After enough steps for loading, the test checks that nothing was logged, that each animation
 * runs and that each hand holds a weapon.
 */
namespace Dravon.Game.Tests;

public sealed class ParadeTests() : FigureFixture(pictures: true)
{
    [Fact]
    public void Every_skin_stands_animated_tinted_and_armed()
    {
        const int Columns = 6;
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.CullingMask) = (true, 9.6f, -1);
        (camera.Clear, camera.Background) = (Clearing.Colour, Colour.Parse("#bfeaf7"));
        camera.Transform.Position = new Vector3(0, 0, -20);
        new SceneObject("Sun").Add<Light>().Transform.EulerAngles = new Vector3(40, 20, 0);

        var skins = CharacterManager.Instance.SkinDefinitions();
        var guns = WeaponDatabase.WeaponList.Where(gun => gun.FriendlyID!.StartsWith("foe_", StringComparison.Ordinal)).ToList();
        // Rounds up, so a last row that is not full still counts: 13 skins need 3 rows.
        var rows = (skins.Count + Columns - 1) / Columns;
        List<CharacterViewer> viewers = [];
        foreach (var (index, skin) in skins.Index())
        {
            var viewer = new SceneObject(skin.FriendlyID).Add<CharacterViewer>();
            // Centres the six columns around x = 0 and spreads the rows over 19 units, just inside
            // the camera's height of 2 x 9.6. Figures shrink from the ninth row on, as 8.5 / 9 is
            // below 1.
            var place = new Vector3((index % Columns - 2.5f) * 1.75f, 9.4f - (index / Columns + 1) * 19f / rows, 0);
            viewer.Transform.SetLocal(place, Quaternion.Euler(0, 165, 0), Vector3.One * MathF.Min(8.5f / rows, 1));
            viewer.SetSkin(skin.FriendlyID, $"skinColour{(DamageElement)(index % 5)}", guns[index % guns.Count].FriendlyID);
            viewers.Add(viewer);
        }

        Loop.Step(40);
        Assert.True(Problems.Count == 0, string.Join('\n', Problems.Take(3)));
        // Saved before the checks on each viewer, so that the picture exists when one of them
        // fails.
        Loop.Screenshot(Path.Combine(Repository.Pictures, "figures-parade.png"));

        Assert.All(viewers, viewer => Assert.True(viewer.Animator()!.Current().Time > 0, viewer.Name));
        Assert.All(viewers, viewer => Assert.True(viewer.Host.Need(CharController.WeaponHand).Below<Weapon>() != null, viewer.Name));
    }
}
