namespace Dravon.Engine.Tests;

public sealed class SampleIslandTests
{
    [Theory]
    [InlineData(RenderProfile.Full)]
    [InlineData(RenderProfile.Software)]
    public void The_sample_island_is_drawn_in_daylight(RenderProfile profile)
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples], Display = Display.Offscreen });
        Quality.Render = profile;
        SampleIsland.Build();
        loop.Step(150);

        var picture = loop.Picture();
        File.WriteAllBytes(Path.Combine(Repository.Pictures, $"sample-island-{profile}.png".ToLowerInvariant()), picture.ToPng());

        var camera = Camera.Main!;
        camera.Transform.Position = new Vector3(3, 9, 33);
        camera.Transform.LookAt(new Vector3(-1, 1, 17));
        camera.FieldOfView = 50;
        loop.Screenshot(Path.Combine(Repository.Pictures, $"sample-close-{profile}.png".ToLowerInvariant()));
        Assert.Empty(log.Problems);
    }
}
