namespace Dravon;

/// <summary>The squad's move for a member who hovers, at buildings that are seen from above.</summary>
public class AIAction_SquadMoveFlight : AIAction_SquadMove
{
    const float HoverHeight = 0.5f;

    /// <summary>Of the spring that trails him, and by which he leans.</summary>
    public float SpringC = 0.05f, SpringI = 0.83f;

    readonly MovementSpring movespring = new(0.95f, 0.95f);
    bool hovers, burns = true; // a jetpack is lit as it is put on

    public override string ActionName => nameof(AIAction_SquadMove);

    public override void OnNewCoverPoint(BuildingController building)
    {
        base.OnNewCoverPoint(building);
        hovers = true; // in the boat and on the pier he sat and walked like the others
    }

    /// <summary>His jetpack burns only in the air: not where he has fallen, nor where the squad poses.</summary>
    public override void BrainLateUpdate()
    {
        var flies = hovers && !OwnerBrain.IsDead && CameraManager.GetMode() != CameraManager.CameraMode.Proxy;
        if (flies != burns)
            Fighter.Alive?.BurnEquipment(burns = flies);
    }

    protected override float GetYHeightOffset() => OwnerBrain.IsDead ? 0 : HoverHeight;

    protected override void UpdateStrafeMovement2D()
    {
        movespring.SetSpringProperties(SpringC, SpringI);
        var lead = (Position - movespring.UpdateSpring(Position, maxSpeed: 99999.9f)).Flat;
        Dist2target = lead.Length();
        var lean = lead.ClampLength(1);
        Anim.Alive?.SetFloat(AnimVAR_DirLR, lean.X);
        Anim.Alive?.SetFloat(AnimVAR_DirFB, lean.Z);
    }
}

/// <summary>The same in the shallow view and against vehicles. There he drops to the ground when he is beaten.</summary>
public sealed class AIAction_SquadMoveFlight2 : AIAction_SquadMoveFlight
{
    public override string ActionName => nameof(AIAction_SquadMoveFlight2);

    public override string ActionTokenName => "squadflight2";

    public override int EvaluateWeight()
    {
        if (IsFromAbove(GetCameraMode()))
            return 0;

        Top = 0.3f;
        if (OwnerBrain.IsDead && ActiveBuilding.Alive is { } building)
            Position = VTargetPosition = Grounded(Position, building.Transform.Position.Y);
        return MoveBaseEvaulation();
    }

    public override string ActionStatus() => $"{base.ActionStatus()} dist {Dist2target}";
}
