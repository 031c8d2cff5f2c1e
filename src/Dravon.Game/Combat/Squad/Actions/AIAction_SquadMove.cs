using GameMode = Dravon.DravonGameController.GameMode;
using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon;

/// <summary>
/// The active member follows the finger over a band of ground, at buildings that are seen from above.
/// </summary>
public class AIAction_SquadMove : AIAction_SquadMember
{
    /// <summary>In pixels: a touch so low means the foot of the band.</summary>
    const float BottomEdge = 0.1f;

    /// <summary>Half his width as a share of the playfield's, whose edge is that of an upright window.</summary>
    const float BodyShare = 0.06f;

    /// <summary>What glue on the ground leaves of his speed.</summary>
    const float GluedShare = 0.2f;

    /// <summary>Shared, so that a member who is swapped in goes on from the same touch.</summary>
    static Vector3 vPreviousTouchPos;

    /// <summary>Once the camera has settled, before that, and outside the picture.</summary>
    public float MoveSpeed = 25, MoveSpeedIntro = 25, MoveSpeedOffscreen = 25;

    /// <summary>The band, in shares of the picture's height. A building's limiters take their place.</summary>
    public float Top = 0.4f, Bottom = 0.025f;

    /// <summary>One who is not the active member can be hurt.</summary>
    public bool HitSquad;

    /// <summary>The next move is a jump.</summary>
    public bool InstantMove;

    /// <summary>Stays at the foot of the band until the camera has settled.</summary>
    public bool RunInBottom = true;

    /// <summary>Without a finger it walks under the best target by itself.</summary>
    public bool SelfAware;

    BuildingController? buildingController;
    (Vector3 Place, Vector3 Facing)? stand;
    AIAction_SquadSurfaceMods? surfaceMods;
    Vector3 vDeltaLerp;
    float speed, cameraPan, cameraPanVelocity;

    public override string ActionTokenName => "squadmove";

    protected Vector3 VTargetPosition { get; set; }

    protected float Dist2target { get; set; }

    protected Vector3 Position
    {
        get => OwnerBrain.Transform.Position;
        set => OwnerBrain.Transform.Position = value;
    }

    public override void InitialiseAction()
    {
        AIBrain.MechDefeated = false;
        base.InitialiseAction();
        surfaceMods = OwnerBrain.FindAIAction("squadsurfacemods") as AIAction_SquadSurfaceMods;
        vPreviousTouchPos = new Vector3(Window.Width / 2, 0, 0);
    }

    public override int EvaluateWeight() => IsFromAbove(GetCameraMode()) ? MoveBaseEvaulation() : 0;

    public override void OnNewCoverPoint(BuildingController building)
    {
        Squad.SetSlowMoAllowed(true);
        (buildingController, stand) = (building, StandAt(building));
        if (IsActiveSquadMember())
            Squad.EnableSingleSquadMember(SquadIndex);
        StandBack(building, IsActiveSquadMember() ? 5 : 25);
    }

    public override void BrainAwakeUpdate()
    {
        if (!UpdateTargetPosition())
            return;

        UpdateStrafeMovement2D();
        MoveToTargetPosition();
    }

    public override void BrainAwakeLateUpdate()
    {
        if (!IsActiveSquadMember())
        {
            OwnerBrain.OkToDamage = HitSquad;
        }
        else if (AIBrain.Press(0))
        {
            if (HUD_UI2D.OnBoardingLevel == 1)
                HUD_UI2D.HideOnboarding(false);
            UpdateCameraFromPosition();
            if (CameraSettled && Dist2target < 0.05f && !AIBrain.PressDown(0)) // then he has yet to set out
                PlayfieldEdge.Feel(InputManager.TouchPosition(0), Position);
        }
    }

    public override string ActionStatus() => $"{BasicStatus()} dist {Dist2target} dynamic camera norm {cameraPan}";

    protected CameraManager.ShooterCamMode GetCameraMode() =>
        buildingController.Alive?.GetCameraViewType() ?? CameraManager.ShooterCamMode.TopDown;

    protected int MoveBaseEvaulation()
    {
        if (DravonGameController.Instance.FightIsOver)
        {
            StopPlayerRunningOnTheSpot();
            return 0;
        }

        if (!IsActiveSquadMember())
            return 0;

        if (Clock.Scale >= 0.15f && !OwnerBrain.IsDead && Mode == GameMode.SectionPlay)
            return ActionWeights.BACKGROUND;

        // Between two fights he would otherwise go on running on the spot.
        if (Clock.Scale >= 0.15f)
            VTargetPosition = Position;
        UpdateStrafeMovement2D();
        return 0;
    }

    /// <summary>Puts the member so far behind the building's stand point, facing as that does.</summary>
    protected void StandBack(BuildingController building, float distance)
    {
        if (StandAt(building) is not var (place, facing))
            return;

        VTargetPosition = Position = Grounded(place - facing * distance, place.Y);
        OwnerBrain.Transform.Rotation = Quaternion.Look(facing);
    }

    /// <summary>Where the fight is fought from. At a straight wall the route turns that to one side.</summary>
    protected static (Vector3 Place, Vector3 Facing)? StandAt(BuildingController building)
    {
        if (building.SquadPositioner.Alive?.Transform.Alive is not { } stand)
            return null;

        var combat = DravonGameController.Instance;
        combat.GetCurrentRouteSectionAndAttack(out _, out var attack);
        return attack != null && combat.GetSectionBuilding(false) == building
            && combat.CurrentRouteSectionFacingDir(out var facing)
            ? (attack.Positioner.Pos, facing)
            : (stand.Position, stand.Forward);
    }

    /// <returns>Whether it moves in this step.</returns>
    protected bool UpdateTargetPosition()
    {
        if (!IsActiveSquadMember() && !InstantMove)
            return false;

        if (!IsFalling(buildingController))
            UpdateTargetPositionFromTouch();
        return true;
    }

    protected virtual float GetMoveSpeed() => TakeInstantMove() ? float.MaxValue
        : !CameraSettled ? MoveSpeedIntro
        : OwnerBrain.IsOffScreen(0.1f, 0.1f) ? MoveSpeedOffscreen
        : surfaceMods is { EffectGlue: true } ? MoveSpeed * GluedShare
        : MoveSpeed;

    protected bool TakeInstantMove()
    {
        var wanted = InstantMove;
        InstantMove = false;
        return wanted;
    }

    protected virtual void UpdateTargetPositionFromTouch()
    {
        if (AIBrain.PressDown(0))
        {
            if (GetTouchPosition(out var touch))
                vPreviousTouchPos = touch;
        }
        else if (AIBrain.MechDefeated || AIBrain.Press(0))
        {
            GetNewTargetPositionFingerTrack();
        }
        else if (SelfAware)
        {
            VTargetPosition = GetTargetPosition_SelfAware();
        }
        else
        {
            VTargetPosition = Position;
            if (!CameraSettled)
                GetNewTargetPositionFingerTrack();
        }
    }

    protected virtual void MoveToTargetPosition()
    {
        var step = Vector3.MoveTowards(Position.Flat, VTargetPosition.Flat, GetMoveSpeed() * Clock.Delta);
        Position = Grounded(BetweenCliffs(step, alsoBehind: false), VTargetPosition.Y);
    }

    /// <summary>Makes the nearest point of the band the target.</summary>
    protected virtual Vector3 ClampTargetPosition(Vector3 point)
    {
        VTargetPosition = point;
        if (ActiveBuilding.Alive is not { } building || CameraManager.GetMainCamera().Alive is not { } camera)
            return point;

        var (top, bottom) = building.ForwardLimiter != null && building.BackLimiter != null
            ? (camera.WorldToScreen(building.ForwardLimiter.Transform.Position).Y,
                camera.WorldToScreen(building.BackLimiter.Transform.Position).Y)
            : (Window.Height * Top, Window.Height * Bottom);
        if (Edge(top, point) is not var (onTop, beyondTop) || Edge(bottom, point) is not var (onBottom, beyondBottom))
            return point;

        return VTargetPosition = beyondTop >= 0 != beyondBottom >= 0 ? point
            : beyondTop > 0.1f ? onTop
            : beyondBottom < -0.1f ? onBottom
            : point;
    }

    protected virtual bool GetTouchPosition(out Vector3 touch)
    {
        var settled = CameraSettled;
        if (!AIBrain.PressPosition(out touch, 0))
        {
            if (settled)
                return false;
            touch = vPreviousTouchPos with { Y = BottomEdge };
        }

        var tunables = MetaConstsManager.MetaConsts;
        touch.Y +=
            Window.Height * (HUDManager.Instance.Alive?.AimAboveOn == true ? tunables.AimAboveOn : tunables.AimAboveOff);
        if (RunInBottom && !settled)
            touch.Y = BottomEdge;
        return true;
    }

    protected virtual void GetNewTargetPositionFingerTrack()
    {
        var touched = GetTouchPosition(out var touch);
        if (AIBrain.MechDefeated)
            touch = (touched ? touch : vPreviousTouchPos) with { Y = BottomEdge };
        else if (!touched)
            return;

        vPreviousTouchPos = touch;
        var level = Level;
        var foot = Playfield.Hold(touch, BodyShare);
        if (OnGround(foot.X, foot.Y, level) is { } point)
            ClampTargetPosition(point);
        VTargetPosition = BetweenCliffs(VTargetPosition, alsoBehind: true) with { Y = level + GetYHeightOffset() };
    }

    protected virtual float GetYHeightOffset() => 0;

    /// <summary>Tells the animation which way it is running. It answers quickly and slows gently.</summary>
    protected virtual void UpdateStrafeMovement2D()
    {
        Dist2target = (VTargetPosition - Position).Flat.Length();
        speed = Maths.Lerp(speed, Dist2target > 0.05f ? 1 : 0, 0.6f);
        var way = OwnerBrain.Transform.ToLocal(VTargetPosition).Flat.Normalized * speed;
        vDeltaLerp = Vector3.Lerp(vDeltaLerp, way, vDeltaLerp.LengthSquared() < way.LengthSquared() ? 0.6f : 0.15f);
        Anim.Alive?.SetFloat(AnimVAR_DirLR, vDeltaLerp.X);
        Anim.Alive?.SetFloat(AnimVAR_DirFB, vDeltaLerp.Z);
    }

    protected virtual Vector3 GetTargetPosition_SelfAware()
    {
        var target = SquadAiming.GetBestTargetMarker(
            Position, OwnerBrain.VNormalisedScreen, TargetType.EnemyTroop | TargetType.Projectile,
            AIAction_SquadFire2.Prey, 0);
        return target != null && OnGround(target.VScreenPos.X, BottomEdge, Position.Y) is { } below
            ? below + OwnerBrain.Transform.Right * Rng.Range(-0.25f, 0.25f)
            : Position;
    }

    /// <summary>The point at the height of the land there, which need not be that of the building.</summary>
    protected Vector3 Grounded(Vector3 point, float otherwise) =>
        point with { Y = SquadGround.HeightAt(point) + GetYHeightOffset() ?? otherwise };

    /// <summary>
    /// The point, or the nearest one towards the middle of the building's front that is as high as that: a step onto a
    /// cliff beside it would take the member to its top, and one off its edge into the air or out of the picture.
    /// </summary>
    /// <param name="alsoBehind">Not on his way, for he may come from lower ground.</param>
    Vector3 BetweenCliffs(Vector3 point, bool alsoBehind)
    {
        if (stand is not var (place, facing))
            return point;

        var level = Level;
        var middle = place + facing * Vector3.Dot(point - place, facing);
        var aside = (point - middle).Flat;
        if (alsoBehind)
            middle = OnLevel(place, middle, level);
        return OnLevel(middle, middle + aside, level) with { Y = point.Y };
    }

    /// <summary>How far he comes without a step up or down. Who starts on another level comes all the way.</summary>
    static Vector3 OnLevel(Vector3 from, Vector3 to, float level)
    {
        const float HalfBody = 0.9f;
        var body = (to - from).Flat.Normalized * HalfBody;
        if (SquadGround.IsLevel(to + body, level) || !SquadGround.IsLevel(from, level))
            return to;

        var (free, blocked) = (0f, 1f);
        for (var halving = 0; halving < 8; halving++)
        {
            var share = (free + blocked) / 2;
            if (SquadGround.IsLevel(Vector3.Lerp(from, to, share) + body, level))
                free = share;
            else
                blocked = share;
        }

        return Vector3.Lerp(from, to, free);
    }

    void StopPlayerRunningOnTheSpot()
    {
        speed = 0;
        StopStrafeAnimations();
    }

    /// <summary>Pans towards the finger.</summary>
    void UpdateCameraFromPosition()
    {
        var side = Playfield.ShareOf(vPreviousTouchPos).X * 2 - 1;
        cameraPan = Maths.SmoothDamp(cameraPan, side, ref cameraPanVelocity, 0.25f);
        CameraManager.Instance.DynamicCameraNormalised = cameraPan;
    }

    /// <summary>
    /// The plane in which the finger moves. It must not rise with the member, or he would jitter at a step.
    /// </summary>
    float Level => ActiveBuilding.Alive?.SquadPositioner.Alive is { } stand
        ? SquadGround.HeightAt(stand.Transform.Position) ?? stand.Transform.Position.Y
        : Position.Y;

    /// <summary>
    /// The nearest point of a line across the picture, and a number that is positive for points above it.
    /// </summary>
    (Vector3 Nearest, float Beyond)? Edge(float pixelY, Vector3 point)
    {
        var level = Level;
        if (OnGround(Playfield.Left, pixelY, level) is not { } left
            || OnGround(Playfield.Right, pixelY, level) is not { } right)
            return null;

        var nearest = ClosestPointOnLine(left, right, point);
        return (nearest, Vector3.Cross((left - right).Normalized, (point - nearest).Normalized).Y);
    }
}

/// <summary>The same in the shallow view and against vehicles, where the band is lower.</summary>
public class AIAction_SquadMove2 : AIAction_SquadMove
{
    public override string ActionTokenName => "squadmove2";

    public override int EvaluateWeight()
    {
        if (IsFromAbove(GetCameraMode()))
            return 0;

        Top = 0.3f;
        return MoveBaseEvaulation();
    }
}
