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

    /// <param name="body">The share of the turn that the spine makes.</param>
    /// <param name="head">The share of the rest that neck and head make.</param>
    /// <param name="eyes">The figures' eyes are painted on: it changes nothing.</param>
    /// <param name="clamp">0 lets it look behind itself, 0.5 to either side, 1 only ahead.</param>
    public void SetLookAt(Vector3 point, float weight, float body = 0, float head = 1, float eyes = 0,
        float clamp = 0.5f)
    {
        if (float.IsFinite(point.LengthSquared() + weight + body + head + clamp))
            look = new(point, weight, body, head, clamp);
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
