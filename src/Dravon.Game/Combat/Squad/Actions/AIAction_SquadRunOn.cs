namespace Dravon;

/// <summary>While the camera swings in on a new building, the active member runs up to his place before it.</summary>
public sealed class AIAction_SquadRunOn : AIAction_SquadMove2
{
    const float RunSpeed = 15;

    static bool toCoverPoint;

    /// <summary>How far short of the stand point he stops, at buildings of one cell and of three.</summary>
    public float Off1, Off3 = 4;

    /// <summary>Without it the members are only put in their places.</summary>
    public bool Updatepos;

    Vector3 vTargetPos;
    bool bReachedTarget;

    public override string ActionTokenName => "squadrunon";

    public override void InitialiseAction()
    {
        toCoverPoint = false;
        base.InitialiseAction();
    }

    public override void OnNewCoverPoint(BuildingController building)
    {
        if (OwnerBrain.IsDead)
            return;

        base.OnNewCoverPoint(building);
        toCoverPoint |= IsActiveSquadMember();
        if (StandAt(building) is not var (place, facing))
            return;

        vTargetPos = place - facing * building.GetBuildingHexCount() switch { 1 => Off1, 3 => Off3, _ => 0 };
        StandBack(building, IsActiveSquadMember() ? 5 : 20);
        bReachedTarget = false;
    }

    public override int EvaluateWeight()
    {
        if (!Updatepos || !toCoverPoint || bReachedTarget || CameraSettled || !IsActiveSquadMember()
            || OwnerBrain.IsDead)
            return 0;

        base.EvaluateWeight();
        vTargetPos = ClampTargetPosition(vTargetPos);
        if ((vTargetPos - Position).Flat.Length() < 0.5f)
            (bReachedTarget, toCoverPoint) = (true, false);
        return ActionWeights.FORCE_ACTIVE;
    }

    protected override void UpdateTargetPositionFromTouch() => VTargetPosition = vTargetPos;

    protected override float GetMoveSpeed() => TakeInstantMove() ? float.MaxValue : RunSpeed;
}
