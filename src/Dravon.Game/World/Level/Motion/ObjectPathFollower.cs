namespace Dravon;

/// <summary>Flies or sails from node to node for ever. It goes where it points, and can turn only so fast.</summary>
/// <remarks>Speeds and distances are the world's, whatever the scale of its parent. Blends count steps.</remarks>
public sealed class ObjectPathFollower : Script
{
    public enum PathFollowMethod
    {
        LoopPath,
        RandomPath,
    }

    public List<Transform?> PathList = [];
    public PathFollowMethod MoveMode;
    public float Speed = 10, UpDownSpeed = 10;

    /// <summary>Degrees a second. If it is too small for the speed, it circles a node without reaching it.</summary>
    public float TurnRate = 1;

    /// <summary>The pitch on a straight course, and the error of heading at which none is left.</summary>
    public float PitchMax = 20, PitchMaxAt = 3;

    /// <summary>The steepest bank, and the error of heading at which it is reached.</summary>
    public float BankMax = 20, BankMaxAt = 3;

    public float PitchInterp = 0.05f, BankInterp = 0.05f, VelocityLerp = 0.1f;
    public float PathNodeProximity = 5;
    public bool StartAtRandomNode = true;

    float pitchCurrent, bankCurrent;
    int maxPathNodes;
    Vector3 vDeltaToTarget;

    /// <summary>A step's way.</summary>
    Vector3 currentVelocity;

    /// <summary>The node that it heads for.</summary>
    public int PathNodeIndex { get; private set; }

    Vector3 NodePosition => (PathList[PathNodeIndex].Alive ?? Transform).Position;

    protected override void OnStarted()
    {
        maxPathNodes = PathList.Count;
        if (maxPathNodes == 0)
            return;

        PathNodeIndex = StartAtRandomNode ? Rng.Range(0, maxPathNodes) : 0;
        Transform.Position = NodePosition;
        SetNextNodeIndex();
    }

    protected override void OnStep()
    {
        if (maxPathNodes == 0)
            return;

        vDeltaToTarget = NodePosition - Transform.Position;
        UpdatePathTarget();
        UpdateTurn();
        UpdateMove();
    }

    void SetNextNodeIndex() => PathNodeIndex =
        (MoveMode == PathFollowMethod.RandomPath ? Rng.Range(0, maxPathNodes) : PathNodeIndex + 1) % maxPathNodes;

    void UpdatePathTarget()
    {
        if (vDeltaToTarget.LengthSquared() < PathNodeProximity * PathNodeProximity)
            SetNextNodeIndex();
    }

    void UpdateTurn()
    {
        var heading = Transform.Forward.Heading;
        var error = Maths.DeltaAngle(heading, vDeltaToTarget.Heading);
        var most = TurnRate * Clock.Delta;
        bankCurrent = Maths.Lerp(bankCurrent, ShareOf(BankMaxAt) * BankMax, BankInterp);
        pitchCurrent = Maths.Lerp(pitchCurrent, (1 - MathF.Abs(ShareOf(PitchMaxAt))) * PitchMax, PitchInterp);
        Transform.Rotation = Quaternion.Euler(pitchCurrent, heading + Maths.Clamp(error, -most, most), bankCurrent);

        float ShareOf(float full) => error == 0 ? 0 : Maths.Clamp(error / full, -1, 1);
    }

    void UpdateMove()
    {
        var wanted = (Transform.Forward.Flat.Normalized * Speed) with { Y = vDeltaToTarget.Normalized.Y * UpDownSpeed };
        currentVelocity = Vector3.LerpClamped(currentVelocity, wanted * Clock.Delta, VelocityLerp);
        Transform.Position += currentVelocity;
    }
}
