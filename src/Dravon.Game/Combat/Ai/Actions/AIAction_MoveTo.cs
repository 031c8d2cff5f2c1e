namespace Dravon;

/// <summary>Steers a character to its brain's stand position and stops it there. The clips do the walking.</summary>
public class AIAction_MoveTo : AIAction
{
    public enum MovementMode
    {
        Cower = -1,
        Idle,
        StartStop,
        Walk,
        Run,
    }

    public static readonly int AnimID_StopStartDir = Animator.Hash("StopStartDir");

    static readonly StateSet Walking = new("Walk", "WalkB"), Sprinting = new("Sprint");
    static readonly StateSet Moving = new("WalkStart", "Walk", "WalkB", "Sprint", "Stumble", "SprintTurn");
    static readonly StateSet Stopping = new("WalkStop", "SprintStop");

    /// <summary>So near counts as there. Walking and sprinting put their own distances in its place.</summary>
    public float CloseProximity = 2;

    /// <summary>The share of a turn that it makes in a second: standing, and at 2.5 m/s.</summary>
    public float TurnRate = 4, MaxTurn = 12;

    public bool InitFacing = true;

    Vector3 vStopPoint;
    float stopPointAngle;
    bool locationReached, matchTargetInitialised;

    public override string ActionTokenName => "moveto";

    protected float DistanceToTarget { get; private set; } = -1;

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        Anim.Alive?.SetFloat(AnimID_StopStartDir, 0);
    }

    public override void LateInit()
    {
        if (InitFacing)
            OwnerBrain.ForceFacingTarget();
    }

    public override int EvaluateWeight() => OwnerBrain.IsDead ? 0 : ActionWeights.BACKGROUND;

    public override void BrainAwakeUpdate()
    {
        OwnerBrain.SetRender(bRender: true, bForce: false);
        Anim.Alive?.ApplyRootMotion = true; // each change of controller switches it off
        CloseProximity = StoppingDistance(CurrentState) ?? StoppingDistance(NextState) ?? CloseProximity;
        DistanceToTarget = (OwnerBrain.VStandPos - OwnerBrain.Transform.Position).Flat.Length();
        var reached = DistanceToTarget > 0 && DistanceToTarget <= CloseProximity;
        if (reached && !locationReached)
        {
            // A patrol moves the stand position on as soon as it hears.
            (vStopPoint, stopPointAngle) = (OwnerBrain.VStandPos, OwnerBrain.StandPosAngle);
            matchTargetInitialised = false;
            OwnerBrain.Message_LocationReached();
        }

        locationReached = reached;
        if (!UpdateStop() && !reached && Moving.Has(CurrentState))
            UpdateRotation();
    }

    public override string ActionStatus() =>
        $"{BasicStatus()}{DistanceToTarget:0.00}m vs {CloseProximity:0.00} {OwnerBrain.CurrentMoveSpeed:0.00}m/s";

    protected virtual void UpdateRotation()
    {
        var rate = Maths.Lerp(TurnRate, MaxTurn, OwnerBrain.CurrentMoveSpeed / 2.5f);
        OwnerBrain.OwnerChar.Alive?.RotateTowardsDest(Clock.Delta * rate, OwnerBrain.VStandPos, out _);
    }

    /// <summary>Bends the stop so that it ends on the point, facing as the point does.</summary>
    /// <returns>Whether a stop is under way.</returns>
    protected virtual bool UpdateStop()
    {
        if (Stopping.Has(NextState))
            return true;
        if (!Stopping.Has(CurrentState))
            return false;

        if (!matchTargetInitialised)
            Anim.Alive?.MatchTarget(vStopPoint, Quaternion.Euler(0, stopPointAngle, 0), Vector3.One, 1, 0.05f, 0.75f);
        return matchTargetInitialised = true;
    }

    static float? StoppingDistance(int state) => Sprinting.Has(state) ? 2.5f : Walking.Has(state) ? 0.3f : null;
}

/// <summary>Does nothing: it only keeps its key valid.</summary>
public sealed class AIAction_RouteFollow : AIAction;
