/*
 * Tries several unrelated helpers: splitting argument lines, cleaning broken UTF-16, the position
 * in a reader's error, and the key chain, whose static Init selects the application that later
 * calls read and write.
 */
namespace Dravon.Util.Tests;

public class UtilsTests
{
    /// <summary>
    /// A quote opens only at the start of an argument. Doubled quotes inside stay doubled, and an
    /// unclosed quote takes the rest of the line, comma included.
    /// </summary>
    [Theory]
    [InlineData("a, \"b c\",d", false, "a|b c|d")]
    [InlineData("x \"\" y", false, "x|y")]
    [InlineData("x \"\" y", true, "x|\"\"|y")]
    [InlineData("\"say \"\"hi\"\" now\" in\"side", false, "say \"\"hi\"\" now|in\"side")]
    [InlineData("a \"never closed, b", false, "a|\"never closed, b")]
    public void Arguments_part_at_delimiters_outside_quotes(string line, bool keepEmpty, string arguments) =>
        Assert.Equal(arguments.Split('|'), Utils.SplitArgString(line, null, keepEmpty));

    [Fact]
    public void Only_lone_surrogates_are_stripped() =>
        Assert.Equal("a\U0001F600", Utils.StripInvalidUnicodeCharacters("\uDC00a\U0001F600\uD800"));

    [Fact]
    public void An_error_of_a_reader_names_its_file_and_line()
    {
        using var folder = new TempFolder();
        // Closed before the folder goes, as using declarations end in reverse order; Windows would
        // not delete an open file.
        using var reader = new Utils.JEXStreamReader(folder.Write("list.txt", "one\ntwo\n"));
        reader.ReadLine();
        reader.ReadLine();

        Assert.Equal(
            $"File: {folder["list.txt"]}\nLine: 2\n\nodd",
            Assert.Throws<Utils.QORException>(() => reader.Error("odd")).Text);
    }

    [Fact]
    public void The_key_chain_keeps_what_is_written_apart_for_each_application()
    {
        QORKeyChain.Init("one", 0);
        QORKeyChain.WriteFloat("share", 0.1f);
        QORKeyChain.Init("other", 0);
        Assert.False(QORKeyChain.ContainsKey("share"));

        QORKeyChain.Init("one", 0);
        // The value was written as a float, so ReadInt falls back to 7.
        Assert.Equal((0.1f, 7), (QORKeyChain.ReadFloat("share", 0), QORKeyChain.ReadInt("share", 7)));

        QORKeyChain.DeleteAllKeyChainData();
        Assert.False(QORKeyChain.ContainsKey("share"));
    }
}
