namespace Dravon.Game.Tests;

public class GameTypesTests
{
    [Fact]
    public void Content_can_name_every_component_and_asset_and_no_two_alike()
    {
        var types = typeof(GameTypes).Assembly.GetTypes().Concat(typeof(TypeTable).Assembly.GetTypes())
            .Where(type => type is { IsNested: false, IsGenericTypeDefinition: false })
            .Where(type => type.IsSubclassOf(typeof(Component)) || type.IsSubclassOf(typeof(DataAsset)));

        Assert.All(types, type => Assert.Same(type, TypeTable.Find(type.Name)));
    }

    [Theory]
    [InlineData("")]
    [InlineData("GameTypes")] // a class, but no component
    [InlineData("Camera[]")]
    [InlineData("Camera, Elsewhere")]
    public void Other_names_find_nothing(string name) => Assert.Null(TypeTable.Find(name));
}
