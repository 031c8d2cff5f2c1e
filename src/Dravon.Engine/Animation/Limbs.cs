namespace Dravon.Engine;

/// <summary>Bends the arms and the back of the skeleton that all people share. Its bones rest unturned.</summary>
static class Limbs
{
    public static readonly string[] Bones =
        ["L_Arm", "L_Forearm", "L_Hand", "R_Arm", "R_Forearm", "R_Hand", "Spine", "Neck", "Head"];

    // A quite straight arm has no side for its elbow, and snaps when it gets one.
    const float FullReach = 0.999f;

    /// <summary>Nobody looks behind himself.</summary>
    const float MostTurn = 90;

    public static void Reach(Rig rig, Hand side, in HandGoal goal, Transform figure)
    {
        var first = side == Hand.Left ? 0 : 3;
        if ((goal.PositionWeight <= 0 && goal.RotationWeight <= 0) || rig.Bone(Bones[first]).Alive is not { } arm
            || rig.Bone(Bones[first + 1]).Alive is not { } forearm || rig.Bone(Bones[first + 2]).Alive is not { } hand)
        {
            return;
        }

        var handRotation = Quaternion.SlerpClamped(hand.Rotation, goal.Rotation, goal.RotationWeight);
        var (shoulder, elbow, wrist) = (arm.Position, forearm.Position, hand.Position);
        var way = Vector3.LerpClamped(wrist, goal.Position, goal.PositionWeight) - shoulder;
        var (upper, lower) = (Vector3.Distance(shoulder, elbow), Vector3.Distance(elbow, wrist));
        if (goal.PositionWeight > 0 && way.Normalized is var direction && direction != default && upper > 0
            && lower > 0)
        {
            var distance = Maths.Clamp(way.Length(), MathF.Abs(upper - lower) + 1e-3f, (upper + lower) * FullReach);
            var along = (upper * upper + distance * distance - lower * lower) / (2 * distance);

            // The elbow stays on the side that the clip gives it; a straight arm bends down and back.
            var bent = (elbow - shoulder).OnPlane(wrist - shoulder) - (figure.Up + figure.Forward) * (0.02f * upper);
            var outwards = bent.OnPlane(direction).Normalized * MathF.Sqrt(MathF.Max(0, upper * upper - along * along));
            Swing(arm, elbow - shoulder, direction * along + outwards);
            Swing(forearm, hand.Position - forearm.Position, shoulder + direction * distance - forearm.Position);
        }

        hand.Rotation = handRotation;
    }

    public static void Look(Rig rig, in LookGoal goal, Transform figure)
    {
        if (goal.Weight <= 0 || rig.Bone("Head").Alive is not { } head)
            return;

        // As heading and pitch, not as the shortest turn: that one would tilt the figure sideways.
        var wanted = Vector2.Clamp(Angles(goal.Point - head.Position, figure), new(-MostTurn), new(MostTurn));
        var present = Angles(head.Forward, figure);
        wanted = Vector2.Lerp(present, wanted, Maths.Clamp01(goal.Weight));

        var afterBody = Vector2.Lerp(present, wanted, Maths.Clamp01(goal.Body));
        Aim(rig.Bone("Spine"), head, afterBody, figure);
        Aim(rig.Bone("Neck"), head, (afterBody + wanted) / 2, figure);
        Aim(head, head, wanted, figure);
    }

    /// <summary>Pitch and heading of a direction, seen from the figure.</summary>
    static Vector2 Angles(Vector3 direction, Transform figure)
    {
        var local = figure.DirectionToLocal(direction);
        return new(MathF.Atan2(-local.Y, local.Flat.Length()) * Maths.RadToDeg, local.Heading);
    }

    /// <summary>Turns a bone so that the head above it looks at these angles.</summary>
    static void Aim(Transform? bone, Transform head, Vector2 angles, Transform figure)
    {
        if (bone == null)
            return;

        var present = Angles(head.Forward, figure);
        var from = figure.Rotation * Quaternion.Euler(present.X, present.Y, 0);
        var to = figure.Rotation * Quaternion.Euler(angles.X, angles.Y, 0);
        bone.Rotation = to * Quaternion.Conjugate(from) * bone.Rotation;
    }

    static void Swing(Transform bone, Vector3 from, Vector3 to) =>
        bone.Rotation = Quaternion.FromTo(from, to) * bone.Rotation;

    public readonly record struct HandGoal(
        Vector3 Position, Quaternion Rotation, float PositionWeight, float RotationWeight);

    public readonly record struct LookGoal(Vector3 Point, float Weight, float Body);
}
