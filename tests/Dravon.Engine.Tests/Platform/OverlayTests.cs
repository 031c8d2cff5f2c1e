/*
 * Draws the engine's own text line, spinner and question in an offscreen loop with no content
 * folder, saves the picture and samples one pixel of an answer button.
 */
namespace Dravon.Engine.Tests;

public sealed class OverlayTests
{
    [Fact]
    public void Text_line_spinner_and_question_are_drawn_without_any_content()
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(new() { Display = Display.Offscreen });
        TextEntry.Open("Captain Juna");
        Window.ShowSpinner(0.5f, 0.2f);
        Window.Ask("Connection lost", "The server did not answer. Check that nothing blocks it, then try again.",
            ["Quit", "Try again"], _ => { });

        var picture = loop.Picture();
        File.WriteAllBytes(Path.Combine(Repository.Pictures, "overlay.png"), picture.ToPng());
        var button = Window.LocateAnswer("Try again")!.Value;
        // Twelve pixels in from the left edge, at mid height, the sample should meet the button's
        // fill and not its caption.
        var colour = picture.GetPixels(new RectInt((int)button.X + 12, (int)button.Center.Y, 1, 1))[0];
        Assert.True(colour is { B: > 0.8f, R: < 0.3f }, $"the button is {colour}, not blue");
        Assert.Empty(log.Problems);
    }
}
