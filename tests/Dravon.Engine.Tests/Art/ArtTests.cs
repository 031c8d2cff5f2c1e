using System.Text.RegularExpressions;

namespace Dravon.Engine.Tests;

/// <summary>What the scripts in art/ make, as the engine reads it.</summary>
public sealed class ArtTests : IDisposable
{
    const string Models = "Assets/Models/";

    readonly TempFolder extra = new();
    readonly LogWatch log = new();
    readonly LoopSession loop;

    public ArtTests() => loop = GameLoop.Headless(new() { Content = [extra.Path, Repository.Content] });

    public void Dispose()
    {
        loop.Dispose();
        extra.Dispose();
        log.Dispose();
    }

    [Fact]
    public void Every_model_that_the_data_names_loads()
    {
        var names = NamedInData(@"Assets/World/((?:Buildings|Characters|Machines|Map)/\w+?)(?:_show|_wild)?\.prefab");

        Assert.NotEmpty(names);
        Assert.All(names, name => Assert.True(Packaged.Load<SceneObject>(Models + name + ".glb") != null, name));
        Assert.Empty(log.Problems);
    }

    [Fact]
    public void Every_card_picture_and_sound_that_the_data_names_exists()
    {
        Assert.All(NamedInData(@"(Assets/World/Cards/\w+)"), card => Assert.True(Packaged.Exists(card + ".mat"), card));
        Assert.All(NamedInData(@"""(Wpn/\w+)"""), sound => Assert.True(Audio.Post(sound), sound));
        Assert.Empty(log.Problems);
    }

    [Theory]
    [InlineData("walk", 0, 1.3f)]
    [InlineData("run", 0, 3.41f)]
    [InlineData("sprint", 0, 5)]
    [InlineData("run_b", 0, -3.2f)]
    [InlineData("run_l", -3.2f, 0)]
    [InlineData("walk_r", 1.25f, 0)]
    public void A_figure_travels_as_fast_as_its_feet_push_it(string clip, float right, float ahead)
    {
        extra.Write("gait.controller", $"""
            <AnimatorGraph name="gait" clips="{Models}Characters/moves.glb">
              <Layer name="Base Layer"><State name="Go" clip="{clip}" /></Layer>
            </AnimatorGraph>
            """);
        var figure = Packaged.Load<SceneObject>(Models + "Characters/rig_heavy.glb")!.Copy(Vector3.Zero, Quaternion.Identity);
        var animator = figure.Add<Animator>();
        (animator.Controller, animator.ApplyRootMotion) = (Packaged.Load<AnimatorGraph>("gait.controller"), true);
        var foot = figure.Below("L_Foot")!.Transform;
        loop.Step(2);

        var (start, slowest) = (figure.Transform.Position, float.MaxValue);
        for (var step = 0; step < 60; step++)
        {
            var before = foot.Position;
            loop.Step(1);
            slowest = MathF.Min(slowest, Vector3.Distance(before, foot.Position) * 60);
        }

        Assert.Equal(0, Vector3.Distance(new(right, 0, ahead), figure.Transform.Position - start), 0.05f);
        Assert.InRange(slowest, 0, 0.15f); // a foot on the ground does not slide
    }

    static HashSet<string> NamedInData(string pattern) =>
    [
        .. Directory.EnumerateFiles(Path.Combine(Repository.Content, "server"), "*.JSON")
            .SelectMany(file => Regex.Matches(File.ReadAllText(file), pattern))
            .Select(match => match.Groups[1].Value),
    ];
}
