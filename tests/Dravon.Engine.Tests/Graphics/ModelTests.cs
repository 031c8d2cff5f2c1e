/*
 * Checks the model reader in two ways. One test loads the same crab model with and without step
 * evening and compares text summaries of its meshes and clips, so differences in names, counts,
 * lengths or bounds show. The other feeds the reader 400 altered and 400 shortened copies of a
 * soldier and expects a result each time, plus at least one logged problem.
 */
namespace Dravon.Engine.Tests;

public sealed class ModelTests
{
    const string Crab = "Assets/Models/Machines/mech_crab.glb";

    [Fact]
    public void A_model_that_another_core_prepares_is_the_same() => Assert.Equal(Read(ahead: false), Read(ahead: true));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_damaged_model_is_read_as_far_as_it_makes_sense_or_replaced(bool besideTheGame)
    {
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples] });
        GameLoop.EvensSteps = besideTheGame;
        using var log = new LogWatch();
        var sound = Packaged.ReadBytes("Picture/sample_soldier.glb")!;
        for (var i = 0; i < 400; i++)
        {
            // Mostly within the description, where one byte does the most harm.
            var bytes = (byte[])sound.Clone();
            // The mask runs from 1 to 60 and is never 0, so the byte really changes: i = 6 flips
            // byte 222 with 1 + 66 % 60 = 7.
            bytes[i * 37 % bytes.Length] ^= (byte)(1 + (i * 11 % 60));
            Read("damaged.glb", bytes);
            // Lengths grow from an empty file at i = 0 to 399/400 of the whole.
            Read("cut.glb", sound[..(sound.Length * i / 400)]);
        }

        Assert.NotEmpty(log.Problems);

        static void Read(string name, byte[] bytes)
        {
            var file = new ContentFile(name, bytes);
            Assert.True(new ModelReader(file).Read() != null);
            Assert.All(file.Parts.OfType<Mesh>(), mesh => Assert.InRange(mesh.VertexCount, 0, int.MaxValue));
        }
    }

    static List<string> Read(bool ahead)
    {
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content] });
        GameLoop.EvensSteps = ahead;
        // The read-ahead runs as steps on an object, so the loop must be stepped until it ends
        // before anything is compared.
        var reading = new SceneObject("reader").Add<Idle>().Run(Packaged.ReadAhead(Crab, Packaged.Room));
        Assert.True(loop.StepUntil(() => !reading.Running));
        return
        [
            .. Packaged.LoadAll<Mesh>(Crab).Select(mesh =>
                $"{mesh.Name} {mesh.VertexCount} {mesh.Triangles().Length} {mesh.Bounds} {mesh.Skin?.BoneNames.Count}"),
            .. Packaged.LoadAll<Clip>(Crab).Select(clip => $"{clip.Name} {clip.Length} {clip.Bones.Count}"),
        ];
    }
}
