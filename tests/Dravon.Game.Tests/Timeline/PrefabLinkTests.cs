/*
 * Checks how a prefab link builds the object that it names and lays its overrides over it, through
 * two levels of links. The constructor writes Gun and Tower, which links to Gun twice; a test then
 * writes Fort on top, starts a loop on that folder alone and copies the loaded template. The links
 * are built in the copy, so whatever a test changes in a template has to be changed before Copy.
 * Problems are collected by the watch from the start.
 */
namespace Dravon.Game.Tests;

public sealed class PrefabLinkTests : IDisposable
{
    readonly TempFolder content = new();
    readonly LogWatch watch = new();
    LoopSession? loop;

    public PrefabLinkTests()
    {
        content.Write(
            "Gun.prefab", """<Object><LinkedPart name="Barrel" sizes="1,2,3" /><Light name="Lamp" /></Object>""");
        content.Write("Tower.prefab", """
            <Object>
              <PrefabLink name="Left" prefabLink="Gun">
                <overrides>
                  <Override object="Barrel" member="label" value="inner" />
                  <Override object="Barrel" member="sizes[1]" value="20" />
                </overrides>
              </PrefabLink>
              <PrefabLink name="Right" prefabLink="Gun" />
            </Object>
            """);
    }

    public void Dispose()
    {
        // Null in a test that starts no loop. The folder goes last, after the loop that reads from
        // it.
        loop?.Dispose();
        watch.Dispose();
        content.Dispose();
    }

    [Fact]
    public void Nested_links_build_and_the_outer_overrides_win_before_anything_wakes()
    {
        // On the left barrel, Tower sets the label to inner and sizes[1] to 20; Fort then replaces
        // the label, and its sizes$ cuts the list to two, which leaves 1 and 20.
        var fort = Build("""
            <PrefabLink prefabLink="Tower" prefabGameObjectContainer="Added">
              <Object name="Added" active="false"><Object name="Flag" position="0,3,0" /></Object>
              <overrides>
                <Override object="Left > Barrel" member="label" value="outer" />
                <Override object="Left > Barrel" member="sizes$" value="2" />
                <Override object="Left > Barrel" member="lamp" value="Right > Lamp" />
                <Override object="Left > Lamp" active="false" layer="9" />
                <Override object="Right > Barrel" member="localPosition.y" value="4" add="Flag" />
                <Override object="Right" component="Light" create="true" member="colour" value="#ff0000" />
              </overrides>
            </PrefabLink>
            """);

        var (left, right) = (fort.Below("Left")!, fort.Below("Right")!);
        var barrel = left.Below<LinkedPart>()!;
        Assert.Empty(watch.Problems);
        // The second value was taken in OnCreated, so it shows that the overrides were in place by
        // then.
        Assert.Equal(("outer", "outer"), (barrel.Label, barrel.LabelAtCreation));
        Assert.Equal([1, 20], barrel.Sizes);
        Assert.Same(right.Below<Light>("Lamp"), barrel.Lamp);
        Assert.Equal((false, 9), (left.Below("Lamp")!.Active, left.Below("Lamp")!.Layer));
        // Flag keeps its own height of 3 below the barrel, which was raised to 4, and so stands at
        // 7.
        Assert.Equal(new Vector3(0, 7, 0), right.Below("Flag")!.Transform.Position);
        Assert.Equal(Colour.Red, right.Get<Light>()!.Colour);
        Assert.Equal("", right.Below<LinkedPart>()!.Label);
    }

    [Fact]
    public void A_wrong_override_is_told_with_its_line_and_a_damaged_record_fails_alone()
    {
        content.Write("Fort.prefab", """
            <PrefabLink prefabLink="Gun">
              <overrides>
                <Override object="Barel" active="false" />
                <Override object="Barrel" member="label" value="lost" />
                <Override object="Barrel" member="sizes[0]" value="7" />
              </overrides>
            </PrefabLink>
            """);
        loop = GameLoop.Headless(new() { Content = [content.Path] });
        var template = Packaged.Load<PrefabLink>("Fort")!;
        // Must be emptied before the copy. The label can then no longer be set, while sizes[0]
        // still becomes 7.
        template.DataStream = [];

        var barrel = template.Host.Copy().Below<LinkedPart>()!;

        Assert.Equal(("", 7), (barrel.Label, barrel.Sizes[0]));
        Assert.Collection(
            watch.Problems, line => Assert.StartsWith("Fort.prefab(1)", line), line => Assert.Contains("label", line));
    }

    [Fact]
    public void Links_in_a_circle_are_left_out()
    {
        var holder = Build("<Object />");
        var outer = Packaged.Load<SceneObject>("Tower")!;
        // Right now builds Tower, whose Right builds Tower again, without end unless the link
        // notices. Left is not affected and still brings its barrel.
        outer.Below<PrefabLink>("Right")!.Template = outer;

        Assert.NotNull(outer.Copy(holder).Below("Barrel"));
        Assert.Contains(watch.Problems, line => line.Contains("links to itself"));
    }

    [Fact]
    public void Link_hashes_are_those_of_stored_data()
    {
        // Fixed numbers, so the hash must come out the same in each process, which HashCode of the
        // platform does not promise.
        Assert.Equal(-763775286, PrefabLink.HashOf([]));
        Assert.Equal(-193451469, PrefabLink.HashOf([(1, 2)]));
    }

    /// <summary>
    /// Call it once in a test: the loop is kept in a field, and Dispose ends only the one held
    /// there.
    /// </summary>
    SceneObject Build(string template)
    {
        content.Write("Fort.prefab", template);
        loop = GameLoop.Headless(new() { Content = [content.Path] });
        return Packaged.Load<SceneObject>("Fort")!.Copy();
    }

    sealed class LinkedPart : Script
    {
        public string Label { get; set; } = "";

        public List<int> Sizes { get; set; } = [];

        public Light? Lamp { get; set; }

        public string? LabelAtCreation { get; private set; }

        protected override void OnCreated() => LabelAtCreation = Label;
    }
}
