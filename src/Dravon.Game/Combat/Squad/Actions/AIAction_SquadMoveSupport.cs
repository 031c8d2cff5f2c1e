using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon;

/// <summary>A pet keeps at its keeper's side or, if it is self-aware, walks under the best target.</summary>
public class AIAction_SquadMoveSupport : AIAction_SquadMove
{
    /// <summary>The layer of what the squad brings along.</summary>
    const int PetLayer = 25;

    /// <summary>The share of the picture by which one may be outside it and still count as in it.</summary>
    protected const float Margin = 0.1f;

    /// <summary>How far to his side it keeps when the keeper is at the picture's edge, and when in its middle.</summary>
    public float XOff1 = 2, XOff2 = 1;

    /// <summary>How far ahead of him it keeps while it is active, and while it is not.</summary>
    public float YOff = -1, YOffCut = -20;

    public float MoveHeight;

    /// <summary>So many seconds after it last saw its keeper, it stops picking targets.</summary>
    public float SelfAwareTime = 3;

    /// <summary>It is active only while this skill is.</summary>
    public string ActiveOnSkill = "";

    float selfAwareTimer;
    TargetMarker? selfAwareTarget;

    public override string ActionTokenName => "squadmovesupport";

    protected AIBrain? KeeperBrain { get; private set; }

    protected static bool Landing => CameraManager.GetMode() == CameraManager.CameraMode.Proxy;

    /// <summary>Makes the pet one of the squad, with weapons as strong as its keeper's.</summary>
    public void SetKeeperBrain(AIBrain keeper)
    {
        KeeperBrain = keeper;
        OwnerBrain.Host.SetLayer(PetLayer, below: true);

        // Each weapon takes its share of what the one before it got.
        var dps = keeper.EnemyCard?.DPSMin ?? 0;
        foreach (var weapon in Weapons)
        {
            if (weapon.Alive?.WeaponDBInstance is not { } entry)
                continue;

            dps *= entry.DamageSplit;
            EnemyManager.SetWeaponDPS(
                weapon!.Host, dps, entry.GetDamageElement(), [BuffManager.SquadAttackHash],
                OwnerBrain.EnemyCard?.DamageWeaponString ?? "", DamageHandlerBase.Owner.Player, OwnerBrain.OwnerBuilding);
        }

        foreach (var marker in OwnerBrain.Host.AllBelow<TargetMarker>())
            marker.Type = TargetType.Squad;
    }

    public override int EvaluateWeight()
    {
        var wanted = ActiveOnSkill.Length == 0 || SquadSkillManager.Instance.IsSkillActive(ActiveOnSkill);
        OwnerBrain.IAmActive = wanted && KeeperBrain.Alive is null or { ActiveAndEnabled: true };
        return ActionWeights.BACKGROUND;
    }

    public override void BrainAwakeUpdate()
    {
        VTargetPosition = GetTargetPosition();
        UpdateStrafeMovement2D();
        MoveToTargetPosition();
    }

    public override string ActionStatus() =>
        $"{base.ActionStatus()}\nSpeeds {MoveSpeed} {MoveSpeedIntro}\nTARGET "
        + (selfAwareTarget == null ? "NONE" : $"{selfAwareTarget.Name} {selfAwareTarget.Transform.Parent.Alive?.Name}");

    protected override float GetYHeightOffset() => MoveHeight;

    protected Vector3 GetTargetPosition()
    {
        if (KeeperBrain.Alive is { IAmActive: true } keeper && keeper.IsOnScreen(Margin, Margin))
            selfAwareTimer = 0;
        selfAwareTimer += Clock.Delta;
        if (!CameraSettled && OwnerBrain.IsOnScreen(Margin, Margin))
            return Position;

        return SelfAware && selfAwareTimer < SelfAwareTime && OwnerBrain.IAmActive && KeeperBrain.Alive is null or { IAmActive: true }
            ? GetTargetPosition_SelfAware()
            : GetTargetPosition_NotAware();
    }

    protected override Vector3 GetTargetPosition_SelfAware()
    {
        selfAwareTarget = SquadAiming.GetBestTargetMarker(
            Position, OwnerBrain.VNormalisedScreen, AIAction_SquadFire2.Prey,
            TargetType.EnemyTroop | TargetType.Projectile, 0);
        if (selfAwareTarget == null)
            return Position;

        foreach (var weapon in Weapons)
            weapon.Alive?.UpdateTargetPosition(selfAwareTarget.VWorldPos);
        var row = Window.Height * (IsFromAbove(GetCameraMode()) ? 0.1f : 0.025f);
        var level = (ActiveBuilding.Alive?.Transform.Position ?? Position).Y;
        return OnGround(selfAwareTarget.VScreenPos.X, row, level) + Vector3.Up * MoveHeight
            ?? GetTargetPosition_NotAware();
    }

    /// <summary>Beside the keeper, towards the middle of the picture.</summary>
    Vector3 GetTargetPosition_NotAware()
    {
        if (KeeperBrain.Alive is not { Transform: var body } keeper)
            return Position;

        var currentNorm = keeper.VNormalisedScreen.X * 2 - 1;
        var ahead = (Landing ? YOffCut : 0) + (OwnerBrain.IAmActive ? YOff : YOffCut);
        var side = Maths.Lerp(XOff2, XOff1, Maths.Clamp01(MathF.Abs(currentNorm))) * (currentNorm < 0 ? -1 : 1);
        return body.Position + body.Forward * ahead - body.Right * side + Vector3.Up * MoveHeight;
    }
}

/// <summary>A pet that flies: it follows on a spring, and banks as it turns.</summary>
public sealed class AIAction_SquadMoveSupportFly : AIAction_SquadMoveSupport
{
    /// <summary>From further away it does not fly but jumps.</summary>
    const float LongestFlight = 50;

    static readonly Vector3 Parked = new(99999.9f, 0, 0);

    public float SpringC = 0.05f, SpringI = 0.83f;

    /// <summary>It rolls by so much when its target lies so far to its right.</summary>
    public float BankAmount = -45, BankMaxDist = 2;

    public float MaxSpeed = 10;

    readonly MovementSpring movespring = new(0.95f, 0.95f);
    string dbgState = "UNKNOWN";

    public override string ActionTokenName => "squadmovesupportfly";

    public override void BrainAwakeUpdate()
    {
        VTargetPosition = GetTargetPosition();
        UpdateStrafeMovement2D();
        if (Landing)
            VTargetPosition = KeeperBrain.Alive?.Transform.Position + Parked ?? Position;

        var jump = Landing ? "PROXY"
            : OwnerBrain.IsOffScreen(Margin, Margin) ? "OFFSCREEN"
            : Vector3.Distance(Position, VTargetPosition) > LongestFlight ? "DISTANCE"
            : null;
        dbgState = jump ?? "DEFAULT MOVE TO";
        if (jump != null)
            InstantMoveToTargetPosition();
        else
            MoveToTargetPosition();
    }

    public override string ActionStatus() => $" {base.ActionStatus()} Speeds {MoveSpeed} {MoveSpeedIntro}\nSTATE {dbgState}";

    protected override void MoveToTargetPosition()
    {
        movespring.SetSpringProperties(SpringC, SpringI);
        Position = movespring.UpdateSpring(VTargetPosition, MaxSpeed * Clock.Delta);
        if (KeeperBrain.Alive is not { } keeper)
            return;

        var roll = Maths.Clamp(OwnerBrain.Transform.ToLocal(VTargetPosition).X / BankMaxDist, -1, 1) * BankAmount;
        OwnerBrain.Transform.Rotation = keeper.Transform.Rotation * Quaternion.Euler(new Vector3(0, 0, roll));
    }

    void InstantMoveToTargetPosition()
    {
        movespring.InitialiseSpringPosition(VTargetPosition);
        Position = VTargetPosition;
        if (KeeperBrain.Alive is { } keeper)
            OwnerBrain.Transform.Rotation = keeper.Transform.Rotation;
    }
}

/// <summary>On a member who brings a pet: waits for it to spawn, and tells it whom to follow.</summary>
public sealed class AIAction_SquadPetKeeper : AIAction
{
    /// <summary>The key of the pet's move.</summary>
    public string MoveAction = "squadmovesupportfly";

    bool foundPet;

    public override string ActionTokenName => "squadpetkeeper";

    public override int EvaluateWeight()
    {
        if (!foundPet && OwnerBrain.SpawnNode.Alive is PlayerBaseSpawn node
            && node.SidekickController().Alive?.AiBrain.Alive?.FindAIAction(MoveAction) is AIAction_SquadMoveSupport move)
        {
            move.SetKeeperBrain(OwnerBrain);
            foundPet = true;
        }

        return foundPet ? ActionWeights.FORCE_REMOVE : ActionWeights.BACKGROUND;
    }
}
