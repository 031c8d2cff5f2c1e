namespace Dravon.Game.Tests;

public sealed class TextEntryTests : IDisposable
{
    readonly LoopSession loop = GameLoop.Headless();
    readonly List<string> outcomes = [];
    string shown = "";

    public void Dispose() => loop.Dispose();

    [Theory]
    [InlineData(true, "Cap", "tain Grabwick", "Captain G")]
    [InlineData(false, "Cap", "tain Grabwick", "Captain G")] // the limit holds for the whole result
    [InlineData(true, "", "e\u0301😀3456789ten", "e\u0301😀3456789")] // what looks like one character is one
    [InlineData(true, "my ", "ships", "my ship s")]
    [InlineData(true, "", "harbours", "harbours")] // the first word is never broken
    public void A_typed_name_arrives_within_its_limits(bool preload, string initial, string typed, string expected)
    {
        MetaConstsManager.MetaConsts.OskEnablePreload = preload;
        Begin(initial);

        new Driver(loop, Repository.Pictures).Type(typed);

        Assert.Equal([$"accepted {expected}"], outcomes);
        Assert.Equal(expected, shown);
        Assert.Null(TextEntry.Current);
    }

    [Fact]
    public void A_full_line_loses_nothing_to_what_is_typed_within_it()
    {
        MetaConstsManager.MetaConsts.OskEnablePreload = true;
        Begin("my ship 1");
        foreach (var key in (Key[])[Key.Home, Key.Right, Key.Right])
        {
            Input.SimulateKey(key, true);
            Input.SimulateKey(key, false);
            loop.Step(2);
        }

        Input.SimulateText("!");
        loop.Step(2);
        Assert.Equal("my ship 1", shown);

        Input.SimulateKey(Key.Backspace, true);
        Input.SimulateText("e!");
        loop.Step(2);
        Assert.Equal("me ship 1", shown);
    }

    [Fact]
    public void Digits_and_capitals_can_be_asked_for()
    {
        OSKHelper.Instance.BeginEdit(null, "", forceUpperCase: true, digitsOnly: false, 9, 9, null, outcomes.Add, null, null);
        Input.SimulateText("a1");
        loop.Step(2);
        OSKHelper.Instance.BeginEdit(null, "", forceUpperCase: false, digitsOnly: true, 5, 9, null, outcomes.Add, null, null);

        new Driver(loop, Repository.Pictures).Type("a1b23");

        Assert.Equal(["A1", "123"], outcomes);
    }

    [Fact]
    public void Each_edit_ends_once_and_in_one_way()
    {
        Begin("one");
        new Driver(loop, Repository.Pictures).Back();
        Begin("two");
        TextEntry.Current!.Close();
        loop.Step(2);
        OSKHelper.Instance.Finish(accept: true);

        Assert.Equal(["rejected one", "hidden two"], outcomes);
    }

    void Begin(string initial) => OSKHelper.Instance.BeginEdit(
        field: null,
        initial,
        forceUpperCase: false,
        digitsOnly: false,
        maxLength: 9,
        maxWordLength: 3,
        text => shown = text,
        text => outcomes.Add($"accepted {text}"),
        text => outcomes.Add($"rejected {text}"),
        text => outcomes.Add($"hidden {text}"));
}
