namespace Dravon;

// The points of its spawn node, between which a character walks.
public sealed partial class AIBrain
{
    static readonly int AnimID_MoveMode = Animator.Hash("MoveMode");
    static readonly List<Transform> NoPoints = [];

    Vector3 vPreviousPosition;

    /// <summary>Where it is heading.</summary>
    public Vector3 VStandPos { get; private set; }

    public Vector3 VStandPosFwd { get; private set; }

    public float StandPosAngle { get; private set; }

    public int MoveToPointIndex { get; private set; }

    public AIAction_MoveTo.MovementMode MoveMode { get; private set; }

    /// <summary>Over the ground.</summary>
    public float CurrentMoveSpeed { get; private set; }

    List<Transform> Points => SpawnNode.Alive?.PositionPoints ?? NoPoints;

    /// <summary>A symmetric ease through 0, 0.5 and 1, the steeper the greater the factor.</summary>
    public static float EaseNormalised(float xNorm, float easeFactor)
    {
        var rising = MathF.Pow(xNorm, easeFactor);
        return rising / (rising + MathF.Pow(1 - xNorm, easeFactor));
    }

    public int PathNodeCount() => OwnerChar == null ? 0 : Points.Count;

    public bool AtFinalPathNode() => MoveToPointIndex >= Points.Count - 1;

    public int MakePointIndexSafe(int index, bool bLoop) =>
        Points.Count == 0 ? 0 : bLoop ? index % Points.Count : Math.Min(index, Points.Count - 1);

    public void SetMoveToIndex(int newIndex) => HeadFor(MakePointIndexSafe(newIndex, bLoop: true));

    public void SetMoveToPosition(Vector3 position) => VStandPos = position;

    /// <param name="bRandomPoint">On a loop this never picks the present point again.</param>
    public void GetNextStandPos(bool bRandomPoint, bool bLoop)
    {
        var stride = bRandomPoint && Points.Count > 1 ? Rng.Range(1, Points.Count) : 1;
        HeadFor(MakePointIndexSafe(MoveToPointIndex + stride, bLoop));
    }

    /// <summary>Stands the character on the first point, facing the next.</summary>
    public void SetInitialMoveToTransforms(bool nextPointIsRandom)
    {
        if (Points.Count == 0)
            return;

        SetMoveToIndex(0);
        SetTransformToStandPos();
        vPreviousPosition = VStandPos;
        GetNextStandPos(nextPointIsRandom, bLoop: false);
        ForceRotationToNextPoint();
    }

    public void ForceRotationToNextPoint() =>
        Transform.Rotation = Quaternion.Euler(0, (VStandPos - Transform.Position).Heading, 0);

    public void ForceFacingTarget() => OwnerChar.Alive?.RotateTowardsDest(1, VStandPos, out _);

    public void SetTransformToStandPos() => (Transform.Position, CurrentMoveSpeed) = (VStandPos, 0);

    /// <summary>Close to its point, the character is drawn a little nearer in each step.</summary>
    public void InterpToStandPos(float maximumInterpDistanceSquared)
    {
        if ((VStandPos - Transform.Position).Flat.LengthSquared() < maximumInterpDistanceSquared)
            Transform.Position = Vector3.Lerp(Transform.Position, VStandPos, 0.05f);
    }

    public void SetMovementMode(AIAction_MoveTo.MovementMode mode)
    {
        OwnerAnim.Alive?.SetInt(AnimID_MoveMode, (int)mode);
        MoveMode = mode;
    }

    /// <summary>For entrances whose clip says by the bone "Camera_Prop" where the spawn node is.</summary>
    public void SetInitialPositionFromPositioningBone()
    {
        if (SpawnNode != null && Host.Below("Camera_Prop").Alive is { } bone)
            Transform.Position += SpawnNode.Transform.Position - bone.Transform.Position;
    }

    public RouteHandler? GetRouteHandler() => OwnerEnemyController.Alive?.RouteHandler;

    void HeadFor(int index)
    {
        if (index >= Points.Count)
            return;

        var point = Points[MoveToPointIndex = index];
        (VStandPos, VStandPosFwd, StandPosAngle) = (point.Position, point.Forward, point.EulerAngles.Y);
    }

    void MeasureSpeed()
    {
        var position = Transform.Position;
        if (Clock.Delta > 0)
            CurrentMoveSpeed = (position - vPreviousPosition).Flat.Length() / Clock.Delta;
        vPreviousPosition = position;
    }
}
