namespace Dravon.Engine;

// Goals hold for one pass of a layer marked ik. They may be given in that pass's hook, or at any time before it.
public sealed partial class Animator
{
    Limbs.HandGoal leftHand, rightHand;
    Limbs.LookGoal look;

    public void SetHand(Hand hand, Vector3 position, Quaternion rotation, float positionWeight, float rotationWeight)
    {
        if (float.IsFinite(position.LengthSquared() + rotation.W + positionWeight + rotationWeight))
            (hand == Hand.Left ? ref leftHand : ref rightHand) =
                new(position, rotation, positionWeight, rotationWeight);
    }

    /// <param name="body">The share of the turn that the spine makes. Neck and head make the rest.</param>
    public void SetLookAt(Vector3 point, float weight, float body)
    {
        if (float.IsFinite(point.LengthSquared() + weight + body))
            look = new(point, weight, body);
    }

    void SolveIk(Running run)
    {
        for (var layer = 0; layer < run.Layers.Length; layer++)
        {
            if (!run.Layers[layer].Layer.Ik)
                continue;

            // A look that was asked for earlier comes first: the hook then finds the weapon where it will be.
            Look(run.Rig);
            TellScripts(static (script, number) => script.TellAnimatorIk(number), layer, "OnAnimatorIk");
            Look(run.Rig);
            Limbs.Reach(run.Rig, Hand.Right, rightHand, Transform);
            Limbs.Reach(run.Rig, Hand.Left, leftHand, Transform);
            leftHand = rightHand = default;
        }
    }

    void Look(Rig rig)
    {
        Limbs.Look(rig, look, Transform);
        look = default;
    }
}
