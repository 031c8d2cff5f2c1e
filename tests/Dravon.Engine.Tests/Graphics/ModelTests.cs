namespace Dravon.Engine.Tests;

public sealed class ModelTests
{
    [Fact]
    public void A_damaged_model_is_read_as_far_as_it_makes_sense_or_replaced()
    {
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples] });
        using var log = new LogWatch();
        var sound = Packaged.ReadBytes("Picture/sample_soldier.glb")!;
        for (var i = 0; i < 400; i++)
        {
            // Mostly within the description, where one byte does the most harm.
            var bytes = (byte[])sound.Clone();
            bytes[i * 37 % bytes.Length] ^= (byte)(1 + (i * 11 % 60));
            Assert.True(new ModelReader(new ContentFile("damaged.glb", bytes)).Read() != null);
            Assert.True(new ModelReader(new ContentFile("cut.glb", sound[..(sound.Length * i / 400)])).Read() != null);
        }

        Assert.NotEmpty(log.Problems);
    }
}
