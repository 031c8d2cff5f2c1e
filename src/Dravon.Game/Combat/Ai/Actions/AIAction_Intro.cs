using EntryDirection = Dravon.PVPEnemyTriggerMarker.EntryDirection;
using Events = Dravon.AIBrain.AnimEventActions;
using SpawnType = Dravon.EnemyBaseSpawn.SpawnType;

namespace Dravon;

/// <summary>Brings a character on. By itself it only shows him; other intros hold him through an entrance.</summary>
public class AIAction_Intro : AIAction
{
    static readonly StateSet Entering = new("SpawnAnim");

    /// <summary>The share of the animation after which it is over.</summary>
    public float NormalisedEnd = 0.9f;

    public bool UseFaceToTarget = true;

    bool introFirstFrame = true;

    public override string ActionTokenName => "intro";

    public override void InitialiseAction()
    {
        (OwnerBrain.OkToShoot, OwnerBrain.OkToHitReact, OwnerBrain.OkToDieReact) = (true, false, true);
        introFirstFrame = true;
        base.InitialiseAction();
    }

    public override bool RemoveActionOnDeactivate() => true;

    public override void PostWeaponAdd()
    {
        OwnerBrain.SetRender(bRender: false, bForce: false);
        SetupIntroAnim();
        SetInitialPosition();
    }

    public override int EvaluateWeight()
    {
        if (!RemoveMeFromBrain && !OwnerBrain.OkToHitReact && Anim != null && Anim.Current().Time <= NormalisedEnd)
            return ActionWeights.INTRO;

        OwnerBrain.OkToHitReact |= OwnerBrain.IsDead;
        return ActionWeights.NEVER;
    }

    public override void BrainActiveUpdate()
    {
        SetInitialPosition();
        OwnerBrain.SetRender(bRender: true, bForce: false);
        OwnerBrain.OkToShoot = OwnerBrain.IsOnScreen(0.1f, 0.1f);
    }

    public override void OnAnimEvent_AIBrainHandler(int i)
    {
        var news = (Events)i;
        if (news == Events.OPEN_DOOR)
            OpenDoor();
        else if (news == Events.FACE_TARGET)
            OwnerBrain.OkToHitReact = true;
        else if (news == Events.INTRO_HITREACT_OFF)
            OwnerBrain.OkToHitReact = OwnerBrain.OkToDieReact = false;
        else if (news == Events.INTRO_HITREACT_ON)
            OwnerBrain.OkToDieReact = OwnerBrain.OkToShoot = true;
    }

    protected virtual void SetupIntroAnim()
    {
        OwnerBrain.OkToHitReact = OwnerBrain.OkToDieReact = RemoveMeFromBrain = true;
        if (UseFaceToTarget)
            OwnerBrain.AdjustAimToTargetPoint(OwnerBrain.VFireAtPos, 1, 1);
        OwnerBrain.SetRender(bRender: true, bForce: false);
    }

    protected virtual void SetInitialPosition()
    {
        if (!introFirstFrame || !Entering.Has(CurrentState))
            return;

        OwnerBrain.SetInitialPositionFromPositioningBone();
        introFirstFrame = false;
    }

    void OpenDoor()
    {
        var doors = InteractManager.Instance;
        if ((OwnerBrain.SpawnNode == null || !doors.ProcessInteractMessage(OwnerBrain.SpawnNode.Transform.Position))
            && OwnerBrain.OwnerChar != null)
            doors.ProcessInteractMessage(OwnerBrain.OwnerChar.GetHeadPos());
    }
}

/// <summary>Enters at a free trigger marker, from the marker's side. Without one it is the plain intro.</summary>
public sealed class AIAction_IntroPVP : AIAction_Intro
{
    static readonly int AnimID_SpawnTrigger = Animator.Hash("SpawnTrigger"), SpawnAnimID = Animator.Hash("SpawnAnim");

    public string PvpPos = "normal";

    public override string ActionTokenName => "intropvp";

    protected override void SetupIntroAnim()
    {
        if (OwnerBrain.TakeTriggerMarker(PvpPos).Alive is not { } marker)
        {
            base.SetupIntroAnim();
            return;
        }

        SpawnType[] entrances = marker.Entry switch
        {
            EntryDirection.FromLeft =>
                [SpawnType.StCornerR_A, SpawnType.CornerStep_R_B, SpawnType.StStepOutR, SpawnType.StStepOutR],
            EntryDirection.FromRight =>
                [SpawnType.StCornerL_A, SpawnType.CornerStep_L_B, SpawnType.StStepOutL, SpawnType.StStepOutL],
            EntryDirection.PopUp or EntryDirection.CalculateFromColumn => [SpawnType.Ambush_A, SpawnType.Ambush_B],
        };
        OwnerBrain.OkToDieReact = true;
        Anim.Alive?.SetFloat(SpawnAnimID, (int)entrances[Rng.Range(0, marker.NearScreenEdge ? entrances.Length : 2)]);
        Anim.Alive?.SetTrigger(AnimID_SpawnTrigger);
    }

    protected override void SetInitialPosition()
    {
        if (OwnerBrain.PvpTriggerMarker != null)
            OwnerBrain.SpawnNode.Alive?.Transform.Position = OwnerBrain.PvpTriggerMarker.Transform.Position;
        base.SetInitialPosition();
    }
}

/// <summary>An intro that holds the bone "Camera_Prop" on the spawn node throughout.</summary>
public sealed class AIAction_IntroNew : AIAction_Intro
{
    /// <summary>The bone's height does not count.</summary>
    public bool HackHeight;

    SceneObject? camBone, rootBone;

    public override string ActionTokenName => "intronew";

    public override void BrainActiveLateUpdate()
    {
        camBone = camBone.Alive ?? OwnerBrain.Host.Below("Camera_Prop");
        rootBone = rootBone.Alive ?? OwnerBrain.Host.Below("GameRoot");
        if (camBone == null || rootBone == null || OwnerBrain.SpawnNode == null)
            return;

        var offset = rootBone.Transform.Position - camBone.Transform.Position;
        OwnerBrain.Transform.Position = OwnerBrain.SpawnNode.Transform.Position + (HackHeight ? offset.Flat : offset);
    }
}
