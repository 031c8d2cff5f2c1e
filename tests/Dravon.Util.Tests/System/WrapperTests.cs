/*
 * Checks that the QORSystem wrappers for files, folders and delegates work like their .NET
 * namesakes, from which the aliases keep them apart.
 */
using Files = QORSystem.IO.File;
using Folders = QORSystem.IO.Directory;

namespace Dravon.Util.Tests;

public class WrapperTests
{
    [Fact]
    public void A_text_goes_through_a_new_folder_in_its_encoding_and_leaves_nothing()
    {
        using var temp = new TempFolder();
        var folder = Path.Join(temp.Path, "a", "b");
        var file = Path.Join(folder, "note.txt");

        Folders.CreateDirectory(folder);
        Files.WriteAllText(file, "zwölf", QORSystem.Text.Encoding.Unicode);
        Assert.Equal([file], Folders.GetFiles(folder, "*.txt"));
        // UTF-16 takes 2 bytes for the byte order mark and 2 for each of 5 letters, 12 in all; the
        // mark also tells ReadAllText the encoding.
        Assert.Equal(("zwölf", 12), (Files.ReadAllText(file), Files.ReadAllBytes(file).Length));
        Assert.Throws<IOException>(() => Folders.Delete(folder));

        Files.Delete(file);
        Folders.Delete(folder);
        Assert.False(Folders.Exists(folder));
    }

    [Fact]
    public void A_method_becomes_a_delegate_that_takes_its_instance_first()
    {
        // The empty parameter list picks one Trim overload; by name alone the search would be
        // ambiguous.
        var trim = typeof(string).GetMethod(nameof(string.Trim), [])!;

        var open = (Func<string, string>)QORSystem.Delegate.CreateDelegate(typeof(Func<string, string>), trim);

        Assert.Equal("a", open(" a "));
    }
}
