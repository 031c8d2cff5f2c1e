using ActionModes = Dravon.AIBrainManager.ActionModes;

namespace Dravon;

/// <summary>One thing that a character can do. An AI string sets its fields by their names.</summary>
/// <remarks>
/// Its brain weighs it in every step and then calls three pairs of hooks: the plain ones always, the awake ones while
/// the weight is above 0, the active ones while it is the heaviest.
/// </remarks>
public abstract class AIAction
{
    [Flags]
    public enum ActionUpdateState
    {
        Update = 1,
        AwakeUpdate = 2,
        ActiveUpdate = 4,
    }

    static readonly List<WeaponProjectile?> Unarmed = [];

    public ActionUpdateState UpdateStates { get; set; } = ActionUpdateState.Update;

    public LogicControllerBase LogicController { get; } = new();

    /// <summary>The mode that it enters when it is activated.</summary>
    public ActionModes PrimaryActionMode { get; private set; }

    /// <summary>From the latest evaluation.</summary>
    public int ActionWeight { get; private set; } = ActionWeights.NEVER;

    /// <summary>Given before any setting or hook.</summary>
    public AIBrain OwnerBrain { get; private set; } = null!;

    /// <summary>The brain forgets its key, but goes on weighing and updating it.</summary>
    public bool RemoveMeFromBrain { get; set; }

    public virtual string ActionName => GetType().Name;

    /// <summary>Of all background actions with one token, only the first runs its mode.</summary>
    public virtual string ActionTokenName => "unset";

    protected Animator? Anim => OwnerBrain.OwnerAnim;

    protected EnemyBaseController? Fighter => OwnerBrain.OwnerEnemyController;

    /// <summary>Empty until the spawner has armed the character.</summary>
    protected List<WeaponProjectile?> Weapons => OwnerBrain.OwnerChar.Alive?.WeaponProjectileList ?? Unarmed;

    /// <summary>The path of the state that the base layer is in.</summary>
    protected int CurrentState => Anim.Alive?.Current().Path ?? 0;

    /// <summary>The same of the state that is fading in; 0 if none is.</summary>
    protected int NextState => Anim.Alive?.Next().Path ?? 0;

    public void SetActionOwnerBrain(AIBrain owner) => OwnerBrain = owner;

    public void SetPrimaryLogicMode(ActionModes newPrimaryLogicMode)
    {
        LogicController.SetLogicMode((int)ActionModes.Inactive);
        PrimaryActionMode = newPrimaryLogicMode;
    }

    /// <param name="forcedWeight">With -1 the action decides.</param>
    public int Evaluate(int forcedWeight = ActionWeights.NEVER) =>
        ActionWeight = forcedWeight == ActionWeights.NEVER ? EvaluateWeight() : forcedWeight;

    public void ActivateAction()
    {
        if (LogicController.CurrentMode == (int)ActionModes.Inactive && PrimaryActionMode > ActionModes.Inactive)
            LogicController.SetLogicMode((int)PrimaryActionMode);
    }

    public void DeactivateAction()
    {
        LogicController.SetLogicMode((int)ActionModes.Inactive);
        RemoveMeFromBrain = RemoveActionOnDeactivate();
    }

    /// <summary>Runs after the settings were written, and again whenever an AI string names its key.</summary>
    public virtual void InitialiseAction() =>
        LogicController.RegisterLogicMode((int)ActionModes.Inactive, new ALM_Inactive());

    /// <summary>All actions of the AI string exist.</summary>
    public virtual void LateInit()
    {
    }

    public virtual bool RemoveActionOnDeactivate() => false;

    /// <summary>The brain drops all its actions: the place to take handlers off weapons and animators.</summary>
    public virtual void OnRemove()
    {
    }

    public virtual int EvaluateWeight() => 0;

    public virtual void UpdateFromBrain()
    {
        if (Wants(ActionUpdateState.Update))
            BrainUpdate();
        if (Wants(ActionUpdateState.AwakeUpdate))
            BrainAwakeUpdate();
        if (Wants(ActionUpdateState.ActiveUpdate))
            BrainActiveUpdate();
    }

    public virtual void LateUpdateFromBrain()
    {
        if (Wants(ActionUpdateState.Update))
            BrainLateUpdate();
        if (Wants(ActionUpdateState.AwakeUpdate))
            BrainAwakeLateUpdate();
        if (Wants(ActionUpdateState.ActiveUpdate))
            BrainActiveLateUpdate();
    }

    public virtual void BrainUpdate()
    {
    }

    public virtual void BrainAwakeUpdate()
    {
    }

    public virtual void BrainActiveUpdate()
    {
    }

    public virtual void BrainLateUpdate()
    {
    }

    public virtual void BrainAwakeLateUpdate()
    {
    }

    public virtual void BrainActiveLateUpdate()
    {
    }

    /// <summary>The building that the squad attacks next has woken.</summary>
    public virtual void OnNewCoverPoint(BuildingController buildingController)
    {
    }

    public virtual void UserEvent(string id, object? data)
    {
    }

    /// <returns>True keeps the hit from the actions after this one.</returns>
    public virtual bool ActionProcessHit(HitInfo hitInfo) => false;

    public virtual void Message_LocationReached(bool lastNode)
    {
    }

    public virtual void Message_NewLocationSet()
    {
    }

    /// <param name="i">One of <see cref="AIBrain.AnimEventActions"/>.</param>
    public virtual void OnAnimEvent_AIBrainHandler(int i)
    {
    }

    public virtual void OnAnimEvent_AIBrainHandler(string s)
    {
    }

    /// <summary>The spawner has given the character its weapons.</summary>
    public virtual void PostWeaponAdd()
    {
    }

    /// <summary>A line for whoever wonders what the character is doing.</summary>
    public virtual string ActionStatus() => BasicStatus();

    public string BasicStatus()
    {
        var tag = ActionWeight switch
        {
            ActionWeights.FORCE_ACTIVE_NO_OTHERS => "[FExcl]",
            ActionWeights.FORCE_ACTIVE => "[FActv]",
            ActionWeights.FORCE_REMOVE => "[Remove]",
            _ => $"[{ActionWeight}]",
        };
        return $"{tag} {ActionName} Logic '{(ActionModes)Math.Max(LogicController.CurrentMode, 0)}'";
    }

    /// <summary>Registers the mode that does the action's work, and makes it the primary one.</summary>
    protected void WorkIn(ActionModes id, LogicMode mode)
    {
        LogicController.RegisterLogicMode((int)id, mode);
        SetPrimaryLogicMode(id);
    }

    /// <summary>Has all weapons begin their patterns, or fall silent.</summary>
    protected void FireBulletPatterns(bool fire)
    {
        foreach (var weapon in Weapons)
        {
            if (fire)
                weapon.Alive?.EnableBulletPatternFiring(true);
            else
                weapon.Alive?.StopFire(forceHideMuzzleFlash: true);
        }
    }

    bool Wants(ActionUpdateState state) => (UpdateStates & state) != 0;

    /// <summary>The heaviest action is the active one; of equals, the first in the AI string.</summary>
    public static class ActionWeights
    {
        /// <summary>Not even its plain hook runs; the late ones do.</summary>
        public const int FORCE_REMOVE = -99999;

        public const int NEVER = -1;

        /// <summary>Works beside the active action and never competes with it.</summary>
        public const int BACKGROUND = 999;

        public const int BASE = 1000;
        public const int ROUTE_FOLLOW = 1010;
        public const int ROUTE_COVER = 1011;
        public const int PATROL = 1050;
        public const int FIRE = 1075;
        public const int MOVETO = 1080;
        public const int COWER = 1085;
        public const int SUMMON = 1090;

        /// <summary>While this is the top weight, all lighter actions stand still.</summary>
        public const int INTRO = 1450;

        public const int HIT = 1500;
        public const int DEATH = 2000;
        public const int DEATH_FLEE = 2001;

        /// <summary>All lighter actions stand still.</summary>
        public const int FORCE_ACTIVE = 99999;

        /// <summary>As <see cref="FORCE_ACTIVE"/>, and the brain forgets its background actions.</summary>
        public const int FORCE_ACTIVE_NO_OTHERS = 999999;
    }
}
