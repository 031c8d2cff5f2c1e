namespace Dravon;

/// <summary>Covers and uncovers the whole screen while what is behind it is swapped.</summary>
/// <remarks>
/// Cover with <see cref="StartTransitionOutAndHold"/> and poll <see cref="TransitionComplete"/>; uncover with
/// <see cref="GiveWay"/>. A start is dropped while another transition runs or holds.
/// </remarks>
public sealed class TransitionManager : MonoSingletonAuto<TransitionManager>
{
    public enum Type
    {
        /// <summary>To black.</summary>
        Fade,

        /// <summary>From one picture to the next.</summary>
        Dissolve,
    }

    static readonly ControllerInfo[] Registrations =
    [
        new(Type.Fade, typeof(TransitionFade), "Transition Fade"),
        new(Type.Dissolve, typeof(TransitionDissolve), "Transition Dissolve"),
    ];

    readonly TransitionController?[] transitionControllers = new TransitionController[Enum.GetValues<Type>().Length];
    TransitionController? currentTransition;
    float transitionTimeScale = 1;

    public float TimeScale => transitionTimeScale;

    /// <summary>The player sees nothing of any transition.</summary>
    public static bool ScreenIsClear => TransitionComplete() && !Holding;

    /// <summary>The screen is covered until somebody says <see cref="GiveWay"/>.</summary>
    public static bool Holding => Present.Alive?.currentTransition.Alive?.TransitionHolding() ?? false;

    static TransitionManager? Present => ValidInstance ? Instance : null;

    public static void StartTransitionIn(Type id) => Instance.Alive?.StartTransitionIn(id, hold: false);

    public static void StartTransitionOut(Type id) => Instance.Alive?.StartTransitionOut(id, hold: false);

    public static void StartTransitionInAndHold(Type id) => Instance.Alive?.StartTransitionIn(id, hold: true);

    public static void StartTransitionOutAndHold(Type id) => Instance.Alive?.StartTransitionOut(id, hold: true);

    /// <summary>
    /// The picture that is shown now stays until <see cref="GiveWay"/>, also if another transition still runs.
    /// </summary>
    public static void HoldPicture()
    {
        ForceStopTransition();
        StartTransitionOutAndHold(Type.Dissolve);
    }

    public static void ForceStopTransition() => Present.Alive?.ForceStopTransitionI();

    /// <summary>What holds the screen covered goes, and shows what is behind it by now.</summary>
    public static void GiveWay()
    {
        if (Holding)
            Instance.currentTransition!.StartTransitionIn(hold: false);
    }

    /// <summary>Also true while there is no transition.</summary>
    public static bool TransitionComplete() => Present.Alive?.currentTransition.Alive?.TransitionComplete() ?? true;

    /// <summary>No transition shows until one is started.</summary>
    public void Init()
    {
        ForceStopTransitionI();
        RegisterTransitions();
        Helper.SetChildrenActive(Transform, false);
    }

    public void RegisterTransitions()
    {
        foreach (var info in Registrations)
        {
            var holder = Transform.Children().Find(child => child.Host.Name == info.Name).Alive?.Host;
            if (holder == null)
            {
                holder = new SceneObject(info.Name) { Active = false };
                holder.Transform.SetParent(Transform);
            }

            transitionControllers[(int)info.TransType] =
                (TransitionController)Helper.GetOrAddComponent(holder, info.SystemType);
        }
    }

    public void StartTransitionIn(Type id, bool hold) => MakeCurrent(id).Alive?.StartTransitionIn(hold);

    public void StartTransitionOut(Type id, bool hold) => MakeCurrent(id).Alive?.StartTransitionOut(hold);

    public void ForceStopTransitionI()
    {
        if (currentTransition == null)
            return;

        currentTransition.StopTransition();
        currentTransition.Host.Active = false;
        currentTransition = null;
    }

    /// <param name="scl">0 freezes every transition where it is.</param>
    public void SetTimeScale(float scl) => transitionTimeScale = scl;

    protected override void OnStep()
    {
        if (currentTransition != null && currentTransition.TransitionComplete()
            && !currentTransition.TransitionHolding())
            ForceStopTransitionI();
    }

    /// <returns>Null if another transition has the screen.</returns>
    TransitionController? MakeCurrent(Type id)
    {
        if (currentTransition != null)
            return null;

        if (transitionControllers[(int)id] == null)
            Init();

        currentTransition = transitionControllers[(int)id]!;
        currentTransition.Host.Active = true;
        return currentTransition;
    }

    sealed record ControllerInfo(Type TransType, System.Type SystemType, string Name);
}
