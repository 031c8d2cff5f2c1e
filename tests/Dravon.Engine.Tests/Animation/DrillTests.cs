namespace Dravon.Engine.Tests;

public sealed class DrillTests
{
    [Fact]
    public void A_soldier_walks_to_a_point_aims_is_hit_and_comes_to_rest_as_a_ragdoll()
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(new()
        {
            Content = [Repository.Content, Repository.Samples],
            Display = Display.Offscreen,
            PictureSize = (270, 480),
        });
        Scene.Load("Drill");
        var (soldier, target) = (SceneObject.Named("Soldier")!, SceneObject.Named("Target")!.Transform);
        var (animator, head, bones) =
            (soldier.Get<Animator>()!, soldier.Below("Head")!.Transform, soldier.AllBelow<Body>());
        Dress(soldier, "heavy_head1");

        var point = new Vector3(0.2f, 0, 1.5f);
        animator.SetBool(Animator.Hash("Walk"), true);
        Assert.True(loop.StepUntil(() => Vector3.Distance(soldier.Transform.Position, point) < 0.8f, 300));
        Picture("1-walks");
        animator.SetBool(Animator.Hash("Walk"), false);
        loop.Step();
        animator.MatchTarget(point, Quaternion.Euler(0, 20, 0), Vector3.One, 1, 0.05f, 0.75f);
        Assert.True(loop.StepUntil(() => animator.Current().Name == Animator.Hash("Aim"), 120));
        Assert.True(soldier.Transform.Position.Near(point, 0.01f), $"{soldier.Transform.Position}");

        for (var step = 0; step <= 60; step++)
        {
            target.Position = new(1.8f - step * 0.035f, step * 0.02f, 3.5f);
            animator.SetLookAt(target.Position + Vector3.Up * 1.7f, 1, body: 1);
            if (step % 60 == 0)
                Picture($"2-aims-{step}");
            else
                loop.Step();
            Assert.InRange(head.Forward.AngleTo(target.Position + Vector3.Up * 1.7f - head.Position), 0, 12);
        }

        animator.SetTrigger(Animator.Hash("Hit"));
        loop.Step(8);
        Assert.True(Physics.Ray(new(point + new Vector3(0, 1, 5), Vector3.Back), 9, ~0, out var hit));
        animator.Enabled = false;
        Array.ForEach(bones, bone => bone.IsKinematic = false);
        hit.Collider.Body!.PushAt(new(0, 60, -160), hit.Point, ForceMode.Impulse);
        loop.Step(14);
        Picture("3-falls");

        Assert.True(loop.StepUntil(() => bones.All(bone => bone.IsSleeping), 300));
        Picture("4-rests");
        Assert.All(bones, bone => Assert.InRange(bone.WorldCenterOfMass.Y, 0.05f, 0.6f));
        Assert.InRange(Vector3.Distance(head.Position, soldier.Below("Spine")!.Transform.Position), 0.4f, 0.5f);
        Assert.Empty(log.Problems);

        void Picture(string name) => loop.Screenshot(Path.Combine(Repository.Pictures, $"drill-{name}.png"));
    }

    static void Dress(SceneObject figure, string part)
    {
        var model = Packaged.Load<SceneObject>($"Assets/Models/Characters/{part}.glb")!.Copy()
            .Below<SkinnedRenderer>()!;
        model.Bones = [.. model.Bones.Select(bone => figure.Below(bone!.Name)!.Transform)];
        model.RootBone = model.Bones[0];
    }
}
