/*
 * Draws the gallery scene at two picture sizes, puts a few elements into special states first,
 * saves a screenshot and then compares three pixels. The two points at x 315 lie six units apart,
 * on either side of the edge where the list is clipped.
 */
namespace Dravon.Game.Tests;

public class UiGalleryTests
{
    [Theory]
    [InlineData(540, 960, "sd")]
    [InlineData(1080, 1920, "hd")]
    public void The_gallery_draws_in_both_definitions(int width, int height, string definition)
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(new()
        {
            Content = [Repository.Content, Repository.Samples],
            Display = Display.Offscreen,
            PictureSize = (width, height),
        });
        Scene.Load("UiGallery");
        SceneObject.Named("Pressed")!.Get<UIBorder>()!.SetMaterialPressed(true);
        SceneObject.Named("Disabled")!.Get<UIBorder>()!.SetMaterialPressed(true);
        SceneObject.Named("Eye")!.SetLayer(2, below: true);
        loop.Step(2);

        loop.Screenshot(Path.Combine(Repository.Pictures, $"ui-gallery-{definition}.png"));

        var picture = loop.Picture();
        Assert.Empty(log.Problems);
        AssertColour("#f4f4e1", 5, 600);
        AssertColour("#ffffff", 315, 387); // the first row of the list, just inside
        AssertColour("#f4f4e1", 315, 381); // and where it is cut off

        void AssertColour(string colour, float x, float y)
        {
            // Points are given for a width of 640 and scaled to the real one: at 540 wide and 960
            // high, y 387 becomes 326 and reads row 633 from the bottom.
            var found = picture.GetPixel((int)(x * width / 640), height - 1 - (int)(y * width / 640));
            Assert.True(Vector4.Distance(Colour.Parse(colour), found) < 0.02f, $"{found} at {x}, {y}");
        }
    }
}
