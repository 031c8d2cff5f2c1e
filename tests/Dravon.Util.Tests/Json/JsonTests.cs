/*
 * Covers two ways into JSON: Json, which throws a JsonException for bad text, and the ToObject and
 * ToJson methods of QORJson, which take a JsonLib and answer null or an empty text for what does
 * not fit. Weapon is the sample type; as a record it compares by value, so whole lists can be
 * asserted at once.
 */
using System.Text.Json;
using static Dravon.Util.QORJson;

namespace Dravon.Util.Tests;

public class JsonTests
{
    public enum Kind
    {
        Rifle,
        Rocket,
    }

    [Fact]
    public void Reading_fills_fields_and_properties_keeps_defaults_and_passes_over_the_rest()
    {
        // A byte order mark, names in another case, a trailing comma and enums by name or by
        // number must all be accepted.
        var read = Json.ReadData<List<Weapon>>("\uFEFF" + """
            { "data": [{ "friendlyID": "a", "kind": "Rocket", "new": {} }, { "Kind": 1, "range": 2.5 },] }
            """);

        Assert.Equal(
            [new Weapon { FriendlyID = "a", Kind = Kind.Rocket }, new Weapon { Kind = Kind.Rocket, Range = 2.5f }],
            read);
    }

    [Fact]
    public void Writing_keeps_names_and_the_symbols_of_Base85() => Assert.Equal(
        """{"FriendlyID":"+'=`","Kind":0,"Range":10}""", Json.Write(new Weapon { FriendlyID = "+'=`" }));

    [Theory]
    [InlineData("")]
    [InlineData("null")]
    [InlineData("{}")]
    [InlineData("""{"data":[{"kind":"Sword"}]}""")]
    [InlineData("""{"data":[{"kind":1.5}]}""")]
    [InlineData("""{"data":[{"kind":null}]}""")]
    [InlineData("""{"data":[{"friendlyID":"\ud800"}]}""")]
    [InlineData("""{"data":[{"range":""")]
    public void Whatever_is_wrong_is_one_kind_of_exception(string text) =>
        Assert.ThrowsAny<JsonException>(() => Json.ReadData<List<Weapon>>(text));

    [Fact]
    public void A_tree_keeps_whole_numbers_whole_and_writes_back_the_same()
    {
        // The first number is 2^53 + 1, which a double cannot hold, so whole numbers have to
        // become long.
        const string Text = """{"a":[9007199254740993,1.5,"x",true,null],"b":{"a":{}}}""";
        var tree = ToObject<Dictionary<string, object?>>(Text, JsonLib.TreeJson)!;

        Assert.Equal([9007199254740993L, 1.5, "x", true, null], (List<object?>)tree["a"]!);
        Assert.Equal(Text, Json.Write(tree));
        // Has to end in an exception, since recursion this deep could end the whole process with a
        // stack overflow.
        Assert.ThrowsAny<JsonException>(() => Json.ReadTree(new string('[', 100_000)));
        Assert.ThrowsAny<JsonException>(() => Json.ReadTree("""{"\ud800":1}"""));
    }

    [Fact]
    public void The_facade_unwraps_lists_and_answers_nothing_for_what_does_not_fit()
    {
        Assert.Equal([], ToObject<List<Weapon>, Weapons>("""{"data":[]}""", JsonLib.VessaJson)!);
        Assert.Null(ToObject<Dictionary<string, object?>>("[]", JsonLib.TreeJson));
        Assert.Null(ToObject<Weapon>("not looked at", (JsonLib)7));
        Assert.Equal("", ToJson(new Weapon(), (JsonLib)7));
    }

    public sealed record Weapon
    {
        public float Range = 10;

        public string FriendlyID { get; init; } = "";

        public Kind Kind { get; init; }
    }

    public sealed record Weapons(List<Weapon> Data);
}
