namespace Dravon.Tests;

public class HelperTests : CoreTest
{
    [Theory]
    [InlineData(new uint[0], 1u, 0x514E28B7)]
    [InlineData(new uint[] { 0 }, 0u, 0x2362F9DE)]
    [InlineData(new uint[] { 0x87654321 }, 0x5082EDEEu, 0x2362F9DE)]
    [InlineData(new uint[] { 0xFFFFFFFF }, 0u, 0x76293B50)]
    public void The_word_hash_agrees_with_the_published_values(uint[] words, uint seed, uint hash) =>
        Assert.Equal(hash, Helper.GenerateHash32(words, words.Length, seed));

    [Fact]
    public void A_preserved_layer_stays_but_does_not_shield_what_is_below()
    {
        var top = new SceneObject("Top");
        var middle = Child(top, "Middle");
        var bottom = Child(middle, "Bottom");
        middle.Layer = 3;
        Helper.SetLayerWithPreserve(top, 9, preserveLayer: 3, recursive: true);

        Assert.Equal((9, 3, 9), (top.Layer, middle.Layer, bottom.Layer));
    }

    [Fact]
    public void The_safe_walk_visits_those_who_were_there_and_still_are()
    {
        var top = new SceneObject("Top");
        var (moved, gone) = (Child(top, "Moved"), Child(top, "Gone"));
        Child(top, "Last");
        var visited = new List<string>();
        Hierarchy.TraverseApplyFunctorSafe(top, go =>
        {
            visited.Add(go.Name);
            if (go == moved)
            {
                moved.Transform.SetParent(null);
                EngineObject.DestroyNow(gone);
            }

            return true;
        });

        Assert.Equal(["Top", "Moved", "Last"], visited);
    }
}
