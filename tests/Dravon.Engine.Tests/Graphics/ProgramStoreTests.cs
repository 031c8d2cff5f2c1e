/*
 * Checks that compiled shaders are stored in the data folder and used again by a later run. Each
 * call of DrawRed is a whole run of its own on the same folder: it draws a red quad, checks a
 * pixel and closes the loop. Between runs the test inspects or spoils the one stored file.
 */
using static Dravon.Engine.Tests.Studio;

namespace Dravon.Engine.Tests;

public sealed class ProgramStoreTests
{
    static readonly DateTime Earlier = new(2020, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    [Fact]
    public void A_later_run_draws_with_stored_shaders_and_compiles_the_spoilt_ones_again()
    {
        using var data = new TempFolder();
        DrawRed(data);
        var stored = Assert.Single(Directory.GetFiles(Path.Combine(data.Path, "shaders")));

        // An old write time serves as a marker: had the second run written the file again, the
        // time would have changed.
        File.SetLastWriteTimeUtc(stored, Earlier);
        DrawRed(data);
        Assert.Equal(Earlier, File.GetLastWriteTimeUtc(stored));

        var whole = File.ReadAllBytes(stored);
        // The file is halved, zeroed from byte 4 to 102 at unchanged length, and emptied. The
        // picture must still come out red each time.
        foreach (var spoilt in (byte[][])[whole[..(whole.Length / 2)], [.. whole[..4], .. new byte[99], .. whole[103..]], []])
        {
            File.WriteAllBytes(stored, spoilt);
            DrawRed(data);
            Assert.Equal(whole.Length, new FileInfo(stored).Length);
        }
    }

    static void DrawRed(TempFolder data)
    {
        using var loop = GameLoop.Headless(new()
        {
            Content = [Repository.Content],
            DataFolder = data.Path,
            Display = Display.Offscreen,
            PictureSize = (Size, Size),
        });
        AddCamera();
        Quad(Flat(Colour.Red), new Rect(0, 0, Size, Size));
        Assert.Equal(Colour.Red, loop.Picture().GetPixel(8, 8));
    }
}
