namespace Dravon.Engine;

public sealed partial class Animator
{
    Transform? motionRoot;
    Match? match;

    /// <summary>
    /// Moves <see cref="MotionRoot"/> as the clips move the root bone. Else the deltas are only reported.
    /// </summary>
    public bool ApplyRootMotion { get; set; }

    /// <summary>By itself the animator's own object.</summary>
    public Transform MotionRoot
    {
        get => motionRoot.Alive ?? Transform;
        set => motionRoot = value;
    }

    /// <summary>The root motion of the last step, in the world.</summary>
    public Vector3 DeltaPosition { get; private set; }

    public Quaternion DeltaRotation { get; private set; } = Quaternion.Identity;

    public bool Matching => LayerAt(0) is { } layer && MatchedPlay(layer) != null;

    /// <summary>
    /// Bends the root motion between two shares of the state that is playing or fading in, so that
    /// <see cref="MotionRoot"/> stands on the point at the second.
    /// </summary>
    public void MatchTarget(
        Vector3 position, Quaternion rotation, Vector3 positionWeight, float rotationWeight, float from, float to)
    {
        if (LayerAt(0) is not { } layer || !float.IsFinite(position.LengthSquared() + rotation.W + from + to))
            return;

        var play = layer.Next.State != null ? layer.Next : layer.Current;
        var pass = play.Loop ? Math.Floor(play.Time - to) + 1 : 0;
        match = new(position, rotation, positionWeight, rotationWeight, pass + from, pass + to, play.Serial,
            layer.Interruptions);
    }

    /// <summary>It stays where it is.</summary>
    public void StopMatching() => match = null;

    StatePlay? MatchedPlay(LayerPlay layer)
    {
        if (match is not { } goal || goal.Interruptions != layer.Interruptions)
            return null;
        if (goal.Serial == layer.Next.Serial)
            return layer.Next;
        return goal.Serial == layer.Current.Serial ? layer.Current : null;
    }

    void MoveRoot(LayerPlay layer)
    {
        var step = layer.RootMotion();
        if (step != RootStep.None)
            (DeltaPosition, DeltaRotation) = InWorld(step, Transform.Rotation);
        if (MatchedPlay(layer) is { } play)
            Bend(play);

        if (ApplyRootMotion && DeltaPosition != default)
            MotionRoot.Position += DeltaPosition;
        if (ApplyRootMotion && !DeltaRotation.IsIdentity)
            MotionRoot.Rotation = DeltaRotation * MotionRoot.Rotation;
        TellScripts(static (script, _) => script.TellRootMotion(), 0, "OnRootMotion");
    }

    RootStep InWorld(RootStep step, Quaternion facing) =>
        new(facing * (step.Way * Transform.WorldScale), facing * step.Turn * Quaternion.Conjugate(facing));

    // Each step makes up its share of what will be missing at the end, given what the clip has still to travel.
    void Bend(StatePlay play)
    {
        var goal = match!.Value;
        if (play.Time <= goal.From && play.Time < goal.To)
            return;

        var begun = Math.Max(play.Before, goal.From);
        var share = play.Time >= goal.To ? 1 : (float)Math.Max((play.Time - begun) / (goal.To - begun), 0);
        var rest = InWorld(play.RootMotion(Math.Min(play.Time, goal.To), goal.To), DeltaRotation * Transform.Rotation);
        var endPosition = MotionRoot.Position + DeltaPosition + rest.Way;
        var endRotation = rest.Turn * DeltaRotation * MotionRoot.Rotation;

        // A weight means a point part of the way there. It is fixed once, or the steps would creep up on the whole.
        goal = goal with
        {
            Position = endPosition + (goal.Position - endPosition) * goal.PositionWeight,
            Rotation = Quaternion.SlerpClamped(endRotation, goal.Rotation, goal.RotationWeight),
            PositionWeight = Vector3.Round(goal.PositionWeight, MidpointRounding.ToPositiveInfinity),
            RotationWeight = MathF.Ceiling(goal.RotationWeight),
        };

        DeltaPosition += (goal.Position - endPosition) * share;
        var missingTurn = goal.Rotation * Quaternion.Conjugate(endRotation);
        DeltaRotation = Quaternion.Slerp(Quaternion.Identity, missingTurn, share) * DeltaRotation;
        match = share < 1 ? goal : null;
    }

    readonly record struct Match(
        Vector3 Position, Quaternion Rotation, Vector3 PositionWeight, float RotationWeight,
        double From, double To, int Serial, int Interruptions);
}
