namespace Dravon;

/// <summary>One screen of the front end: the scenes it lives in, and its life from beginning to end.</summary>
/// <remarks>The object is made anew each time its scenes are loaded. Overrides call the base.</remarks>
public abstract partial class MenuMode : LogicMode
{
    const string BriefingMusic = "Music/Mission_GetReady";

    /// <summary>A sound that is fading out still counts as playing.</summary>
    static bool musicMissionBriefingInFadeOut;

    string[]? modeScenes;
    CardsWatch cardVersion;

    static MenuMode() => GameLoop.OnReset(() => musicMissionBriefingInFadeOut = false);

    public bool ModeAwake { get; private set; }

    /// <summary>What the hand points at here for that lesson. Null leaves it to the strips, which lead to another screen.</summary>
    public virtual HandSpot? SpotFor(Lesson lesson) => null;

    /// <summary>The hand has a new spot, which may have to be brought into view.</summary>
    public virtual void OnHandMoved(HandSpot spot)
    {
    }

    public string ModeName => Mode.ContentName;

    public string ModeFromName => ((MenuModes)PreviousModeID).ContentName;

    public string ModeToName => ((MenuModes)NextModeID).ContentName;

    protected MenuModes Mode => (MenuModes)ModeID;

    /// <returns>The names of its scenes, the primary one first.</returns>
    public string[] EnumerateScenes() => modeScenes ??= DoEnumerateScenes();

    public sealed override void Begin(int previousMode)
    {
        cardVersion.Changes();
        Lesson.FollowCards();
        Begin(MenuController.Instance, previousMode);
    }

    public sealed override void Update()
    {
        if (cardVersion.Changes())
        {
            Lesson.FollowCards();
            OnCardsChanged();
        }

        Update(MenuController.Instance);
    }

    public sealed override void LateUpdate() => LateUpdate(MenuController.Instance);

    public sealed override void End(int nextMode)
    {
        // A forced switch may come in the middle of either.
        TransitionInActive = TransitionOutActive = false;
        End(MenuController.Instance, nextMode);
    }

    public sealed override bool Change(int nextMode) => Change(MenuController.Instance, nextMode);

    public sealed override void Shutdown()
    {
        DoReleaseTransitions();
        Shutdown(MenuController.Instance);
    }

    /// <summary>Runs after each load of one of its groups, before <see cref="Awake"/>.</summary>
    public virtual Steps Awake_Async(MenuController menu)
    {
        yield break;
    }

    /// <summary>Runs once, when all its scenes are loaded: the place to find elements.</summary>
    public virtual void Awake(MenuController menu)
    {
        DoInitTransitions(menu);
        ModeAwake = true;
    }

    public virtual void Begin(MenuController menu, int previousMode)
    {
        menu.ModeController.SwitchHold.GiveBack();
        if (ProcessTransitions())
            DoTransitionIn(menu);

        if (ModalBottomStripDialog.GetPlayNewScreenSFXOnBegin(Mode))
            Audio.Post("Hud/NewScreen");

        UpdateBriefingMusic();
    }

    public virtual void Update(MenuController menu)
    {
    }

    public virtual void LateUpdate(MenuController menu)
    {
    }

    public virtual void End(MenuController menu, int nextMode)
    {
    }

    /// <summary>Its scenes are about to be unloaded, or the front end is left.</summary>
    public virtual void Shutdown(MenuController menu)
    {
    }

    /// <summary>Asked before the player's buttons start a switch.</summary>
    public virtual bool IsChangeAllowed(MenuController menu, int nextMode) => true;

    /// <summary>
    /// The window is closing or was minimised. The player may not come back, but means what they have done here: a
    /// screen that sends it only on the way out sends it now.
    /// </summary>
    public virtual void SaveForGood()
    {
    }

    /// <returns>False while the screen has its way out to play; it then completes the switch itself.</returns>
    public virtual bool Change(MenuController menu, int nextMode)
    {
        if (!ProcessTransitions())
            return true;

        DoTransitionOut(menu);
        return false;
    }

    /// <summary>
    /// The screen is covered and about to end. The switch goes on when <paramref name="done"/> is called.
    /// </summary>
    public virtual void ProcessExit_Async(Action done) => done();

    public virtual void CameraShakeTransforms(List<Transform> transforms, List<Vector3> scales)
    {
    }

    public virtual bool CanChangeModeOnTransitionEnd() => true;

    public virtual bool ModeUsesBottomStrip() => true;

    protected virtual string[] DoEnumerateScenes() => [];

    /// <summary>The player's cards have changed since the screen began: what it shows of them may be out of date.</summary>
    protected virtual void OnCardsChanged()
    {
    }

    void UpdateBriefingMusic()
    {
        if (Mode is MenuModes.Boot or MenuModes.Exit or MenuModes.NoMode)
            return;

        var playing = Audio.IsPlaying(BriefingMusic);
        if (Mode == MenuModes.IslandInspector && (!playing || musicMissionBriefingInFadeOut))
        {
            Audio.Post("Music/Menu", action: AudioAction.Stop);
            Audio.Post(BriefingMusic);
            musicMissionBriefingInFadeOut = false;
        }
        else if (Mode != MenuModes.IslandInspector && playing)
        {
            Audio.Post(BriefingMusic, action: AudioAction.Stop);
            musicMissionBriefingInFadeOut = true;
            MenuController.PlayUIMusic();
        }
    }
}
