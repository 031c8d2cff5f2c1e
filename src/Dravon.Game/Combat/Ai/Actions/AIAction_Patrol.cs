using MovementMode = Dravon.AIAction_MoveTo.MovementMode;

namespace Dravon;

/// <summary>Leads a character from point to point of its spawn node, with a rest at each. Needs "moveto".</summary>
public sealed class AIAction_Patrol : AIAction
{
    static readonly StateSet Walking = new("Walk", "WalkB", "WalkStop");

    /// <summary>A rest lasts at least the first, and up to the second longer.</summary>
    public float IdleMin = 2, IdleRange;

    /// <summary>The same as the shortest and the longest rest.</summary>
    public List<float> Idle = [];

    public bool RandomPath, Loop;

    /// <summary>It appears on the first point.</summary>
    public bool SetStartPos = true;

    /// <summary>It comes in beside a trigger marker of the usage <see cref="PvpPos"/>, and stays on that.</summary>
    public bool IsPVP;

    public string PvpPos = "";

    /// <summary>It walks straight ahead, whatever the points.</summary>
    public bool PatrolLong;

    public bool DeleteAtEnd = true, ForceFacing = true;

    float idleTimeOutCounter, currentStandPosAngle;

    public override string ActionTokenName => "patrol";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        idleTimeOutCounter = 0;
        OwnerBrain.SetMovementMode(MovementMode.Walk);
    }

    public override void LateInit()
    {
        if (Idle is [var least, var most])
            (IdleMin, IdleRange) = (least, most - least);

        if (PatrolLong || OwnerBrain.PathNodeCount() == 0)
        {
            var ahead = OwnerBrain.SpawnNode.Alive?.Transform.Forward ?? OwnerBrain.Transform.Forward;
            OwnerBrain.SetMoveToPosition(OwnerBrain.Transform.Position + ahead * 2000);
            OwnerBrain.ForceRotationToNextPoint();
        }
        else if (SetStartPos)
        {
            OwnerBrain.SetInitialMoveToTransforms(RandomPath);
        }
        else
        {
            if (IsPVP)
                InitialisePVPMovement(OwnerBrain.SpawnNode!);
            if (RandomPath)
                OwnerBrain.GetNextStandPos(bRandomPoint: true, bLoop: false);
            else
                OwnerBrain.SetMoveToIndex(0);
            if (ForceFacing)
                OwnerBrain.ForceRotationToNextPoint();
        }
    }

    public override int EvaluateWeight() => ActionWeights.PATROL;

    public override void BrainActiveUpdate()
    {
        if (!IsPVP && OwnerBrain.MoveMode == MovementMode.Idle)
            IdleUpdate();
    }

    public override void Message_LocationReached(bool lastNode)
    {
        ResetIdleTimeOutCounter();
        if (lastNode && DeleteAtEnd)
            OwnerBrain.HandleRemoval();
        else if (lastNode && !Loop && !RandomPath)
            idleTimeOutCounter = 3600;
        if (idleTimeOutCounter > 0)
            OwnerBrain.SetMovementMode(MovementMode.Idle);

        SetStopStartAngle(OwnerBrain.Transform.EulerAngles.Y, OwnerBrain.StandPosAngle, straightThreshold: 30);
        currentStandPosAngle = OwnerBrain.StandPosAngle;
        if (!IsPVP)
            OwnerBrain.GetNextStandPos(RandomPath, Loop);
    }

    public override string ActionStatus() =>
        $"{BasicStatus()}Idle {idleTimeOutCounter:0.0}s"
        + $" point {OwnerBrain.MoveToPointIndex}/{OwnerBrain.PathNodeCount()} ";

    void IdleUpdate()
    {
        if (AIAction_Fire.Firing.Has(CurrentState))
            OwnerBrain.AdjustAimToTargetPoint(OwnerBrain.VFireAtPos, 1, AIBrain.AimRate);
        idleTimeOutCounter -= Clock.Delta;
        if (idleTimeOutCounter > 0)
            return;

        ResetIdleTimeOutCounter();
        StartMove();
    }

    void StartMove()
    {
        var way = OwnerBrain.VStandPos - OwnerBrain.Transform.Position;
        if (way.LengthSquared() < 1)
        {
            OwnerBrain.GetNextStandPos(RandomPath, Loop); // he is there already, and would wait for ever to arrive
            return;
        }

        SetStopStartAngle(way.Heading, currentStandPosAngle, straightThreshold: 50);
        OwnerBrain.SetMovementMode(MovementMode.Walk);
    }

    void ResetIdleTimeOutCounter() => idleTimeOutCounter = Rng.Range(IdleMin, IdleMin + IdleRange);

    /// <summary>Tells the animation to which side it starts or stops.</summary>
    void SetStopStartAngle(float ang1, float ang2, float straightThreshold)
    {
        var turn = Walking.Has(CurrentState) ? 0 : Maths.DeltaAngle(ang2, ang1);
        Anim.Alive?.SetFloat(
            AIAction_MoveTo.AnimID_StopStartDir, MathF.Abs(turn) > straightThreshold ? -MathF.Sign(turn) : 0);
    }

    void InitialisePVPMovement(CharBaseSpawn spawn)
    {
        if (OwnerBrain.TakeTriggerMarker(PvpPos).Alive is not { } marker)
            return;

        var outwards =
            marker.Transform.Right * (marker.Entry == PVPEnemyTriggerMarker.EntryDirection.FromLeft ? -1 : 1);
        var start = marker.Transform.Position + outwards * Rng.Range(3f, 5);
        spawn.Transform.Position = start;
        OwnerBrain.Transform.Position = start;
        foreach (var (index, point) in spawn.PositionPoints.Index())
            point.Position = index == 0 ? marker.Transform.Position : start + outwards * 10;
    }
}
