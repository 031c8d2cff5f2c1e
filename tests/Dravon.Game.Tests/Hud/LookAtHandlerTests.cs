/*
 * Leads a LookAtHandler through three overriding targets and back to its own LookAtTargetPos,
 * checking in each frame that the shown point has moved by no more than 2.5 units.
 */
namespace Dravon.Game.Tests;

public sealed class LookAtHandlerTests : CoreTest
{
    readonly LookAtHandler handler = new() { LookAtTargetPos = new Vector3(0, 6, 0) };
    Vector3 shown = new(0, 6, 0);

    [Fact]
    public void The_view_glides_from_target_to_target_and_back_without_a_jump()
    {
        Look(45, new Vector3(10, 0, 0), id: 1);
        Look(25, new Vector3(0, 0, 10), id: 2);
        Look(70, new Vector3(-10, 0, 0), id: 3);
        Assert.Equal(new Vector3(-10, 0, 0), shown);
        handler.BlendRadii(out var radius, out _);
        Assert.Equal(3, radius);

        Look(62, null, id: 0);
        Assert.Equal(handler.LookAtTargetPos, shown);
    }

    void Look(int steps, Vector3? target, int id)
    {
        for (var i = 0; i < steps; i++)
        {
            Loop.Step();
            // The override is renewed in each frame; a null target skips the call, and the view
            // then glides home to LookAtTargetPos.
            if (target is { } point)
                handler.UpdateOverride(point, id, id, id);
            handler.Update();
            handler.Disable();

            var before = shown;
            handler.BlendTargets(out shown);
            Assert.InRange(Vector3.Distance(before, shown), 0, 2.5f);
        }
    }
}
