/*
 * Covers ragdoll, shadow plane and crown with rendering switched on, and saves pictures beside the
 * checks. The constructor lays a floor once the base class has started the loop. Each test then
 * takes a guard, changes it, steps the loop and measures positions. The pictures are only written
 * for a person to look at; the assertions alone decide the result.
 */
namespace Dravon.Game.Tests;

/// <summary>What figures can do that no raid asks of them, on a lit floor and in pictures.</summary>
public sealed class FigureSampleTests : FigureFixture
{
    public FigureSampleTests()
        : base(pictures: true)
    {
        Packaged.Load<SceneObject>("Fight/Floor.prefab")!.Copy();
    }

    [Fact]
    public void A_blast_throws_a_ragdoll_and_it_lies_in_one_piece()
    {
        var guard = Guard();
        guard.Host.Below<Animator>()!.Controller = GameAssetManager.Instance.AnimController("SQUADUI_HEVY");
        var ragdoll = guard.Host.Add<CharacterExplodeRagdoll>();
        ragdoll.CharacterExplodeAnim = guard.Host.Below<Animator>();
        Loop.Step(5);

        // The first picture is taken after 20 steps, while the body is still moving, and the
        // second when it has come to rest, for which it has 1200 steps.
        ragdoll.ApplyWorldExplosion(new Vector3(0.5f, 0, 1), fForce: -1, fUpMod: -1);
        Loop.Step(20);
        Picture("ragdoll-thrown");
        Assert.True(Loop.StepUntil(ragdoll.IsAtRest, 1200));
        Picture("ragdoll-lying");

        // Height alone would also pass for limbs strewn across the floor, so the second check
        // keeps each within 1.3 of the head.
        Assert.All(guard.Host.AllBelow<RagdollPart>(), limb => Assert.InRange(limb.Transform.Position.Y, 0, 0.7f));
        Assert.All(
            guard.Host.AllBelow<RagdollPart>(),
            limb => Assert.InRange(Vector3.Distance(limb.Transform.Position, guard.GetHeadPos()), 0, 1.3f));
    }

    [Fact]
    public void A_shadow_plane_and_a_crown_go_where_their_figure_goes()
    {
        var guard = Guard();
        // Turns off the figure's own shadows, so that the plane is the one shadow in the picture.
        guard.AssetInstance()!.SetShadowCastReceive(cast: false, receive: false);
        var plane = Packaged.Load<SceneObject>("Assets/World/Characters/Shared/ShadowPlane.prefab")!.Copy(guard.Host);
        guard.CreateShadow();
        // Both feet share one plane, and each has to be given it along with its radius.
        foreach (var foot in (CharacterShadow[])[
            guard.TransformLeftFoot!.Host.Add<CharacterShadowLeft>(), guard.TransformRightFoot!.Host.Add<CharacterShadowRight>()])
            (foot.ShadowPlane, foot.ObjectRadius) = (plane, 0.5f);
        guard.DoMaintainCrowns(doPersonalCrown: true, doCartelCrown: false, layer: -1, frontend: false);

        // The move comes after everything is attached, so the plane can only be right if it
        // follows. The steps give it time to do so.
        guard.Transform.Position = new Vector3(0.5f, 0, 1);
        Loop.Step(3);
        Picture("shadow-plane");

        Assert.InRange(Vector3.Distance(plane.Transform.Position, new Vector3(0.5f, 0.05f, 1)), 0, 0.05f);
        // The material is told where the left foot is in world space, and this has to match the
        // foot's own position.
        Assert.Equal(guard.TransformLeftFoot.Position.X, plane.Get<Renderer>()!.Material!.GetVector("_CenterLeft").X, 0.001);
        Assert.Equal((true, false), (guard.Host.Need("Solo Crown").Active, guard.Host.Need("Cartel Crown").Active));
        Assert.Empty(Problems);
    }

    void Picture(string name) => Loop.Screenshot(Path.Combine(Repository.Pictures, $"figures-{name}.png"));
}
