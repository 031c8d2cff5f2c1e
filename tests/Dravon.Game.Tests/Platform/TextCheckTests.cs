using Dravon.ContentTool;

namespace Dravon.Game.Tests;

public sealed class TextCheckTests
{
    [Theory]
    [InlineData("COST", "<NAME>:\n{0} Gold", null)] // another order is no fault
    [InlineData("YES", null, "\"de\" has no translation")]
    [InlineData("COTS", "{0} für\n<NAME>", "no such key")]
    [InlineData("COST", "{1} für\n<NAME>", "{1}")]
    [InlineData("COST", "{0} für\n<Name>", "<Name>")]
    [InlineData("COST", "{0} für\n<NAME> <NAME>", "<NAME> <NAME>")]
    [InlineData("COST", "{0} für <NAME>", @"\n")]
    [InlineData("COST", "{0} %\n<NAME>", "\"{0} %\" needs a no-break space")]
    [InlineData("COST", "{0} 𓀀\n<NAME>", "U+13000")]
    [InlineData("COST", "That is {0} for\n<NAME>", "English")]
    public void A_slip_in_a_translation_is_found_and_named(string key, string? text, string? told)
    {
        Dictionary<string, string> german = new() { ["COST"] = "{0} für\n<NAME>", ["YES"] = "Ja" };
        german.Remove(key);
        if (text != null)
            german.Add(key, text);

        var problems = TextCheck.Problems(
            new()
            {
                ["en"] = new() { ["COST"] = "That is {0} for\n<NAME>", ["YES"] = "Yes" },
                ["de"] = german,
            },
            hasGlyph: code => code is >= ' ' and <= 'ÿ');

        if (told == null)
            Assert.Empty(problems);
        else
            Assert.Contains(told, Assert.Single(problems).What);
    }
}
