/*
 * Draws the sample island once for each render profile and judges it by the colours at a few
 * places in the world. The island is built after the profile is set, then stepped 150 times before
 * the picture is taken. Two pictures are written to the repository's picture folder for people to
 * look at, and nothing may have been logged as a problem.
 */
namespace Dravon.Engine.Tests;

public sealed class SampleIslandTests
{
    [Theory]
    [InlineData(RenderProfile.Full)]
    [InlineData(RenderProfile.Software)]
    public void The_sample_island_is_drawn_in_daylight(RenderProfile profile)
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(
            new() { Content = [Repository.Content, Repository.Samples], Display = Display.Offscreen });
        Quality.Render = profile;
        SampleIsland.Build();
        loop.Step(150);

        var picture = loop.Picture();
        // Written before the colours are checked, so a failing run leaves its picture behind.
        File.WriteAllBytes(Path.Combine(Repository.Pictures, $"sample-island-{profile}.png".ToLowerInvariant()),
            picture.ToPng());

        var camera = Camera.Main!;
        Assert.True(At(0, -1, -60) is { R: < 0.4f, B: > 0.6f }, "the sea is blue");
        Assert.True(At(0, 0, 27) is { R: > 0.85f, G: > 0.75f, B: < 0.8f }, "the path is sunlit sand");
        // Samples heights from 1.0 to 2.9 in tenths; one strongly red pixel is enough.
        Assert.Contains(Enumerable.Range(10, 20), height =>
            At(0.6f, height / 10f, 17) is { R: > 0.6f, G: < 0.3f }); // his tint

        // From here on At would no longer match the picture, because it projects through the
        // camera as it stands now.
        camera.Transform.Position = new Vector3(3, 9, 33);
        camera.Transform.LookAt(new Vector3(-1, 1, 17));
        camera.FieldOfView = 50;
        loop.Screenshot(Path.Combine(Repository.Pictures, $"sample-close-{profile}.png".ToLowerInvariant()));
        Assert.Empty(log.Problems);

        Colour At(float x, float y, float z)
        {
            var pixel = camera.WorldToScreen(new Vector3(x, y, z));
            return picture.GetPixel((int)pixel.X, (int)pixel.Y);
        }
    }
}
