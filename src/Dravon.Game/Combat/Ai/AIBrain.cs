using static Dravon.AIAction;

namespace Dravon;

/// <summary>Decides what one character does: weighs its actions in every step, and runs the heaviest.</summary>
/// <remarks>
/// An action may have the brain replace all actions from inside any hook, so the loops here go by index.
/// </remarks>
public sealed partial class AIBrain : Script, IPauseable
{
    [Runtime] public CharBaseSpawn? SpawnNode;
    [Runtime] public EnemyCard? EnemyCard;

    /// <summary>It counts as an active enemy, and its death damages its building.</summary>
    public bool CountTowardsEnemyCount = true;

    public bool DebugBrainActions;
    public bool OkToShoot = true, OkToHitReact = true, OkToDieReact = true, OkToDamage = true;
    [Runtime] public bool IsPlayerControlled;

    /// <summary>False for a member of the squad who waits in the wings.</summary>
    [Runtime] public bool IAmActive = true;

    [Runtime] public DravonGameController.AliveState AliveState = DravonGameController.AliveState.Unset;

    /// <summary>Where its weapon is fired at.</summary>
    [Runtime] public Vector3 VFireAtPos;

    // Roomy enough that they do not grow in the middle of a fight.
    readonly List<AIAction> actionListValues = new(16), backgroundActions = new(16);
    bool hasSetupOwnerInfo;
    Vector3 vCameraFocusPosition;

    static AIBrain() => GameLoop.OnReset(() => MechDefeated = false);

    /// <summary>From the fall of the mech until the squad moves on.</summary>
    public static bool MechDefeated { get; set; }

    public CharController? OwnerChar { get; private set; }

    public EnemyBaseController? OwnerEnemyController { get; private set; }

    public Animator? OwnerAnim { get; private set; }

    public SquadFiring SquadFiring { get; } = new();

    public SquadAiming SquadAiming { get; } = new();

    /// <summary>In the order of their creation, those that have lost their key included.</summary>
    public IReadOnlyList<AIAction> ActionListValues => actionListValues;

    public AIAction? ActiveAction { get; private set; }

    /// <summary>The top weight of the last evaluation; background actions do not count.</summary>
    public int MaximumEvaluatedWeight { get; private set; } = ActionWeights.NEVER;

    protected override void OnStarted() => AIBrainManager.Instance.AddBrain(this);

    protected override void OnStep()
    {
        if (LevelBuilder.Instance.IsEditorLevel())
            EditorCycle();
        else
            GameCycle();
    }

    protected override void OnLateStep()
    {
        lookAtWeight = 0; // and not once it is used: in a pause nobody asks again, but the clips still pose the body
        for (var i = 0; i < actionListValues.Count; i++)
            actionListValues[i].LateUpdateFromBrain();
    }

    protected override void OnDestroyed()
    {
        if (AIBrainManager.ValidInstance)
            AIBrainManager.Instance.RemoveBrain(this);
    }

    public void Reset() => IsPlayerControlled = false;

    /// <summary>Finds the body. Only the first call counts.</summary>
    public void SetupOwnerInfo()
    {
        if (hasSetupOwnerInfo)
            return;

        hasSetupOwnerInfo = true;
        OwnerChar = Get<CharController>();
        OwnerEnemyController = Get<EnemyBaseController>();
        OwnerAnim = FindAnimator();
        SquadFiring.Initialise();
        SquadAiming.Initialise(Host);
    }

    [Callable]
    public void OnPause(bool doPause) => Enabled = !doPause;

    public Vector3 GetCameraFocusPosition() => vCameraFocusPosition;

    /// <summary>Holds for this step.</summary>
    public void SetCameraFocusPosition(Vector3 position) => vCameraFocusPosition = position;

    /// <summary>The stage that its spawn node belongs to, if that is a <typeparamref name="T"/>.</summary>
    public T? GetActionScene<T>() where T : ActionScene =>
        SpawnNode.Alive?.GetActionElement().Alive?.ParentScene.Alive as T;

    /// <summary>The mode of hold-to-fire, while that is running.</summary>
    public ALM_SquadFire? GetSquadFireALM()
    {
        foreach (var action in backgroundActions)
        {
            if (action.LogicController.RawLogicMode() is ALM_SquadFire mode)
                return mode;
        }

        return null;
    }

    /// <summary>What its actions are doing, a line for each.</summary>
    public string Status() => string.Join('\n', actionListValues.Select(action => action.ActionStatus()));

    void GameCycle()
    {
        if (OwnerBuilding == null)
            SetOwnerBuilding(fallbackToActiveBuilding: false);
        if (OwnerChar != null)
            vCameraFocusPosition = Transform.Position;
        AliveState = DravonGameController.Instance.GetAIBrainAliveState(this);
        MonitorMultiAction();
        SenseSurroundings();
        if (!Host.Active)
            return;

        MeasureSpeed();
        RunHeaviestAction();
        var threshold = MaximumEvaluatedWeight switch
        {
            >= ActionWeights.FORCE_ACTIVE_NO_OTHERS => ActionWeights.FORCE_ACTIVE_NO_OTHERS,
            >= ActionWeights.FORCE_ACTIVE => ActionWeights.FORCE_ACTIVE,
            ActionWeights.INTRO => ActionWeights.INTRO,
            _ => ActionWeights.NEVER,
        };
        DoActionUpdates(threshold);
        if (threshold != ActionWeights.NEVER)
            return;

        RunBackgroundActions();
        DropCameraTargetingWeight();
    }

    void EditorCycle()
    {
        AliveState = DravonGameController.AliveState.FrontEnd;
        MonitorMultiAction();
        if (OwnerBuilding == null)
            SetOwnerBuilding(fallbackToActiveBuilding: false);
        if (!Host.Active)
            return;

        RunHeaviestAction();
        DoActionUpdates(ActionWeights.NEVER);
        RunBackgroundActions();
    }

    void RunHeaviestAction()
    {
        var before = ActiveAction;
        CleanUpActions();
        EvaluateActions();
        if (ActiveAction is not { } active)
            return;

        if (active != before)
        {
            active.ActivateAction();
            before?.DeactivateAction();
        }

        active.UpdateStates |= ActionUpdateState.ActiveUpdate;
        active.LogicController.UpdateController();
    }

    void EvaluateActions()
    {
        var (best, bestWeight) = (default(AIAction), ActionWeights.NEVER);
        for (var i = 0; i < actionListValues.Count; i++)
        {
            var action = actionListValues[i];
            action.UpdateStates = ActionUpdateState.Update;
            var weight = action.Evaluate();
            if (weight == ActionWeights.BACKGROUND)
                AddBackgroundAction(action);
            else if (weight > bestWeight)
                (best, bestWeight) = (action, weight);
        }

        if (bestWeight == ActionWeights.FORCE_ACTIVE_NO_OTHERS)
            backgroundActions.Clear();
        if (bestWeight > 0)
            ActiveAction = best;
        MaximumEvaluatedWeight = bestWeight;
    }

    void AddBackgroundAction(AIAction action)
    {
        // Nearly always it is there already, and that is found without asking for any name.
        foreach (var held in backgroundActions)
        {
            if (held == action)
                return;
        }

        foreach (var held in backgroundActions)
        {
            if (held.ActionTokenName == action.ActionTokenName)
                return;
        }

        backgroundActions.Add(action);
    }

    void DoActionUpdates(int threshold)
    {
        for (var i = 0; i < actionListValues.Count; i++)
        {
            var action = actionListValues[i];
            if (action.ActionWeight < threshold)
                continue;

            if (action.ActionWeight > 0)
                action.UpdateStates |= ActionUpdateState.AwakeUpdate;
            action.UpdateFromBrain();
        }
    }

    void RunBackgroundActions()
    {
        for (var i = 0; i < backgroundActions.Count; i++)
        {
            var action = backgroundActions[i];
            action.ActivateAction();
            action.LogicController.UpdateController();
        }
    }
}
