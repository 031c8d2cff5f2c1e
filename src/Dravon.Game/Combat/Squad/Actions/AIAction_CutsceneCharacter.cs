using GameMode = Dravon.DravonGameController.GameMode;

namespace Dravon;

/// <summary>A member's part in a scene: its place on a timeline that all share, and a clip that follows that time.</summary>
/// <remarks>The timeline has the range "Default", and may have the places "Character01" to 04 and the props "PROP0" to 3.</remarks>
public abstract class AIAction_CutsceneCharacter : AIAction
{
    /// <summary>At 1 a looping clip would show its first pose.</summary>
    const float LastProgress = 0.999f;

    /// <summary>How much further apart they stand where a wide window has room.</summary>
    const float MostSpread = 0.55f;

    static readonly int AnimID_Cutscene = Animator.Hash("Cutscene");
    static readonly int AnimVar_CutsceneIndex = Animator.Hash("CutsceneIndex");

    static TimelineController? timelineController;

    public bool WeaponsOff = true;

    /// <summary>Which of the spawn points' timelines, and which clip.</summary>
    public int CutsceneIndex;

    /// <summary>A bit for each slot of the squad that takes part.</summary>
    public int ActivePlayers = 0b1111;

    public float ActivateDelay;

    Transform? place;
    bool hasBegunCutscene;
    float normalisedProgress;

    public override string ActionTokenName => "cutscenecharacter";

    protected static SquadController Squad => SquadController.Instance;

    /// <summary>The member's slot.</summary>
    protected int Index { get; private set; }

    /// <summary>The cell from which the last attack began.</summary>
    protected GridCell? AttackBegin { get; private set; }

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        hasBegunCutscene = false;
    }

    public override void OnRemove()
    {
        EngineObject.Destroy(timelineController.Alive?.Host);
        CameraManager.SetMode(
            ProjectGlobals.TestShooty ? CameraManager.CameraMode.Shooter : CameraManager.CameraMode.FollowRoute);
    }

    public override int EvaluateWeight()
    {
        if (!ActivateMe())
            return hasBegunCutscene ? ActionWeights.FORCE_REMOVE : 0;

        if (!hasBegunCutscene)
            InitialiseCutsceneCharacter();
        return ActionWeights.FORCE_ACTIVE;
    }

    public override void BrainAwakeUpdate() => Scrub();

    public override void BrainAwakeLateUpdate() => Scrub();

    public override void OnAnimEvent_AIBrainHandler(string s)
    {
        if (s == "activate")
            AttackBegin = DravonGameController.Instance.CurrentGridCell();
    }

    public override string ActionStatus() => $"{BasicStatus()}Index {Index}\nNorm{normalisedProgress}";

    protected abstract bool ActivateMe();

    protected bool TakesPart(int slot) => (ActivePlayers & (1 << slot)) != 0;

    /// <summary>Clears the stage.</summary>
    /// <returns>Where it is.</returns>
    protected virtual (Vector3 Position, Quaternion Rotation) PositionCutscene()
    {
        if (DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: false).Alive is not { } building)
            return (Vector3.Zero, Quaternion.Identity);

        building.HideBuilding();
        return (building.Transform.Position, building.Transform.Rotation);
    }

    protected virtual void SetAnim()
    {
        Fighter.Alive?.EnableWeapon(!WeaponsOff);
        Anim.Alive?.SetFloat(AnimVar_CutsceneIndex, CutsceneIndex);
        UpdateAnim();
    }

    protected virtual void UpdateAnim()
    {
        Anim.Alive?.Speed = float.Epsilon; // only the timeline moves the clip
        Anim.Alive?.Play(AnimID_Cutscene, at: normalisedProgress);
    }

    void InitialiseCutsceneCharacter()
    {
        for (var slot = 0; slot < SquadController.MaxSquadMembers; slot++)
        {
            if (TakesPart(slot))
                Squad.EnableSquadMember(slot, true);
        }

        ProjectileManager.Instance.ReleaseShots();
        CameraManager.SetMode(CameraManager.CameraMode.Proxy);
        var (position, rotation) = PositionCutscene();
        if (OwnerBrain.SpawnNode.Alive is PlayerBaseSpawn spawn)
        {
            Index = (int)spawn.InitialReservationId - 1;
            OwnerBrain.SetRender(TakesPart(Index), bForce: true);
            if (timelineController == null)
                InstantiateTimelineController(position, rotation);
            TakeProp();
            place = timelineController.Alive?.Host.Below($"Character{Index + 1:00}").Alive?.Transform;
        }

        (OwnerBrain.Transform.Position, OwnerBrain.Transform.Rotation) = (position, rotation);
        TakePlace();
        SetAnim();
        hasBegunCutscene = true;
    }

    /// <summary>Again in each step, for the window may change its shape.</summary>
    void TakePlace()
    {
        if (place.Alive is not { } stand)
            return;

        var aside = stand.LocalPosition.X * MostSpread * MathF.Min(1, Playfield.Beside);
        (OwnerBrain.Transform.Position, OwnerBrain.Transform.Rotation) =
            (stand.Position + stand.Parent!.Right * aside, stand.Rotation);
    }

    void InstantiateTimelineController(Vector3 position, Quaternion rotation)
    {
        if (Squad.SquadSpawners.Find(spawn => spawn.CutsceneControllers.Count > CutsceneIndex).Alive is not { } owner)
            return;

        var scene = owner.CutsceneControllers[CutsceneIndex].Host.Copy(owner.Host);
        (scene.Transform.Position, scene.Transform.Rotation) = (position, rotation);
        timelineController = scene.Get<TimelineController>()!;
        timelineController.PlayRange("Default");
        timelineController.Time += 0.01f;
        timelineController.Update();

        // The scene's camera too begins at once, or the first picture would be taken from where the fight was seen.
        foreach (var part in scene.AllBelow<TimelineController>().Where(part => part != timelineController))
            part.PlayRange(part.DefaultRangeIdentifer ?? "", forceUpdate: true);
    }

    void TakeProp()
    {
        var prop = timelineController.Alive?.Host.AllBelow<Transform>().FirstOrDefault(part => part.Name.Contains($"PROP{Index}"));
        if (prop != null)
            Fighter.Alive?.AttachWeaponToPropBone(prop, rightHandLocator: null, CharController.WeaponHand);
    }

    void Scrub()
    {
        if (timelineController == null)
            return;

        normalisedProgress = timelineController.ActiveRange is { } range
            ? Maths.Clamp(Maths.InverseLerp(range.StartTime, range.EndTime, timelineController.Time), 0, LastProgress)
            : 1;
        UpdateAnim();
        TakePlace();
    }
}

/// <summary>
/// The squad poses where the headquarters stood. The first member cheers at once; the others present their weapons, and
/// join in one by one.
/// </summary>
public sealed class AIAction_CutsceneCharacterVictory : AIAction_CutsceneCharacter
{
    static readonly int AnimID_Idle = Animator.Hash("Idle");
    static readonly int AnimID_Weapon = Animator.Hash("Weapon"), AnimID_Random = Animator.Hash("Random");
    static readonly int AnimID_Cheers = Animator.Hash("Cheers");

    public bool DebugActive;

    float activateTimer;

    public override string ActionTokenName => "cutscenecharactervictory";

    protected override bool ActivateMe()
    {
        var won = DravonGameController.Instance.GetMode() == GameMode.Complete && !Squad.IsSquadDead(healthCheck: false);
        if (!(won || DebugActive) || (activateTimer += Clock.Delta) < ActivateDelay)
            return false;

        // Those who waited get a step to wake up in.
        var allAwake = true;
        for (var slot = 0; slot < SquadController.MaxSquadMembers; slot++)
        {
            if (TakesPart(slot) && Squad.GetSquadController(slot).Alive is { Host.Active: false } member)
                (member.Host.Active, allAwake) = (true, false);
        }

        return allAwake;
    }

    protected override void SetAnim()
    {
        if (Index == 0)
        {
            base.SetAnim();
            return;
        }

        var card = Fighter.Alive?.SquadCardDefinition;
        var skin = CharacterManager.Instance.SkinDefinition(FriendlyIDs.Or(card?.SkinID, card?.Base?.SkinID) ?? "");
        if (Anim == null
            || GameAssetManager.Instance.AnimController(CharacterViewer.MenuControllerKey(skin?.ArchetypeID)).Alive is not { } menu)
            return;

        (Anim.Controller, Anim.Speed) = (menu, 1);
        Fighter.Alive?.ReattachWeapon();
        Anim.SetFloat(AnimID_Weapon, Fighter.Alive?.GetWeaponProjectile().Alive?.WeaponDBInstance?.GetWeaponAnimIndex() ?? 0);
        Anim.SetFloat(AnimID_Random, 0);
        Anim.SetBool(AnimID_Cheers, true);
        Anim.Play(AnimID_Idle, at: Rand.RandomFloat(0, 1));
    }

    protected override void UpdateAnim()
    {
        if (Index == 0)
            base.UpdateAnim();
    }
}

/// <summary>A scene on the spot where the last attack began, looking back. No defeat calls for it.</summary>
public sealed class AIAction_CutsceneCharacterDefeat : AIAction_CutsceneCharacter
{
    public override string ActionTokenName => "cutscenecharacterdefeat";

    protected override bool ActivateMe() => false;

    protected override (Vector3 Position, Quaternion Rotation) PositionCutscene()
    {
        if (AttackBegin == null)
            return (Vector3.Zero, Quaternion.Identity);

        AttackBegin.BuildingController.Alive?.HideBuilding();
        return (AttackBegin.Transform.Position, AttackBegin.Transform.Rotation * Quaternion.Euler(0, 180, 0));
    }
}
