/*
 * Checks building prefabs one at a time, without an island, on a loop session that each test owns
 * and disposes. Show makes a copy of a packaged prefab, the test sets a level or plays a timeline
 * range on it, and stepping the loop lets the animation reach the state that is asserted. The
 * catalogue test needs no steps: it compares the card definitions on disk with the loaded
 * templates.
 */
namespace Dravon.Game.Tests;

public sealed class BuildingTemplateTests : IDisposable
{
    readonly LoopSession loop =
        GameLoop.Headless(new() { Content = [Repository.Content], Display = Display.Offscreen });

    public void Dispose() => loop.Dispose();

    static SceneObject Show(string name) => Packaged.Load<SceneObject>($"Assets/World/{name}.prefab")!.Copy();

    [Fact]
    public void Every_building_has_a_template_with_a_spawner_for_each_of_its_decks()
    {
        var catalog =
            CardCatalog.Parse(File.ReadAllText(Path.Combine(Repository.Content, "server", CardCatalog.FileName)));
        var definitions = catalog.CardDefinitions<BuildingCardDefinition>();
        // Definitions whose identifier has no underscore, and so no level suffix, are left out.
        foreach (var definition in definitions.Where(level => level.FriendlyID.Contains('_')))
        {
            // The asset key may carry prefixes divided by colons, and the package is asked only
            // for what follows the last one.
            var template = Packaged.Load<SceneObject>(definition.AssetKey(1).Split(':')[^1]);
            Assert.True(template != null, definition.FriendlyID);

            var building = template.Get<BuildingController>()!;
            // Both sides are made distinct and sorted, so this compares sets: a deck without a
            // spawner fails, and so does a spawner whose deck the definition does not know.
            // Several spawners may share one deck.
            Assert.Equal(
                definition.SpawnerDeckToDataDeckMap().Keys.Order(),
                template.AllBelow<EnemyBaseSpawn>().Select(spawn => spawn.EnemyDeck).Distinct().Order());
            if (definition.Attackable() != Attackable.None)
                Assert.True(building.SquadPositioner != null, definition.FriendlyID);
        }
    }

    [Fact]
    public void Stores_fill_up_each_by_itself()
    {
        // Each kind is there twice, so that an even index is an empty store and an odd one a full
        // store of the same model. If copies shared a material or a fill object, filling one would
        // change its twin.
        string[] names = ["vault_b", "vault_b", "oiltank_b", "oiltank_b", "vat_b", "vat_b"];
        var stores = Array.ConvertAll(names, name => Show($"Buildings/{name}").Below<StorageLevel>()!);
        for (var i = 0; i < stores.Length; i++)
        {
            // Pairs stand side by side at x -2.5 and 2.5, in rows at z -7, -1 and 5. Store 3, for
            // example, lands at (2.5, 0, -1).
            stores[i].Transform.Root.SetLocal(
                new Vector3(i % 2 * 5 - 2.5f, 0, i / 2 * 6 - 7), Quaternion.Euler(0, 180, 0), Vector3.One);
            stores[i].SetNormalisedLevel(i % 2);
        }

        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.SetLocal(new Vector3(0, 26, -28), Quaternion.Euler(42, 0, 0), Vector3.One);
        camera.FieldOfView = 31;
        loop.Step(300);
        loop.Screenshot(Path.Combine(Repository.Pictures, "stores.png"));

        // The three kinds show their level differently: the vault lifts an object from 0 to 2,
        // while the tank and the vat move a clip height in their material. An empty tank keeps
        // 0.01, an empty vat goes down to 0.
        Assert.Equal(0, stores[0].Host.Below("FillObject")!.Transform.LocalPosition.Y);
        Assert.Equal(2, stores[1].Host.Below("FillObject")!.Transform.LocalPosition.Y, 0.01f);
        Assert.Equal(0.01f, Clip(stores[2]));
        Assert.InRange(Clip(stores[3]), 0.89f, 1);
        Assert.Equal(90, stores[3].Host.Below("Dial")!.Transform.LocalEulerAngles.Z, 0.1f);
        Assert.Equal(0, Clip(stores[4]));

        static float Clip(StorageLevel tank) =>
            tank.Host.Below<Renderer>("ClippedFillObject")!.SharedMaterial!.GetFloat("_ClipY");
    }

    [Theory]
    [InlineData("Select")]
    [InlineData("HitGround")]
    [InlineData("Appear")]
    public void A_building_springs_back_to_its_size(string range)
    {
        var building = Show("Buildings/goldmine_a");
        var helper = Show("Effects/PF_BuildingTimeline").Get<BuildingTimelineHelper>()!;
        helper.Transform.SetParent(building.Transform);
        loop.Step();

        helper.PlayTimelineRange(range, force: false);
        loop.Step(4);
        // Four steps in, the building must be visibly squashed. Without this check a range that
        // never plays would pass, as the scale would be one all along.
        Assert.InRange(building.Transform.LocalScale.Y, 0.1f, 0.95f);

        loop.Step(40);
        // The comparison is exact, so the timeline has to end on a scale of one and not merely
        // close to it.
        Assert.Equal(Vector3.One, building.Transform.LocalScale);
    }

    [Fact]
    public void The_carrier_is_a_wreck_until_it_has_been_unlocked()
    {
        var carrier = Show("Buildings/Intact/carrier_a_intact");
        (bool, bool) Shown() =>
            (carrier.Below<Renderer>("Locked")!.Host.Active, carrier.Below<Renderer>("Unlocked")!.Host.Active);
        carrier.Get<TimelineController>()!.PlayRange("Locked");
        loop.Step(200);
        Assert.Equal((true, false), Shown());

        // Only the transition is played here. The timeline has to run on into the Unlocked range
        // by itself, which the last assertion checks.
        carrier.Get<TimelineController>()!.PlayRange("Unlocking");
        loop.Step(200);
        Assert.Equal((false, true), Shown());
        Assert.Equal("Unlocked", carrier.Get<TimelineController>()!.ActiveRange?.Identifier);
    }

    [Fact]
    public void A_swinging_part_is_back_after_its_period()
    {
        var flag = new SceneObject("Big FLAG");
        // The animator picks its object by name, and "flag" has to match "Big FLAG": part of the
        // name is enough and case does not count.
        var animator = flag.Add<BuildingAnimator>();
        (animator.ApplyToName, animator.UseSinWave, animator.RotateY) = ("flag", true, 90);

        loop.Step(30);
        // The swing is about 28.6 degrees (90 / pi) after 30 steps, and after 120 steps in all it
        // is back where it began.
        Assert.Equal(90 / MathF.PI, flag.Transform.Rotation.AngleTo(Quaternion.Identity), 1.5f);
        loop.Step(90);
        Assert.True(flag.Transform.Rotation.Near(Quaternion.Identity, 0.2f));
    }
}
