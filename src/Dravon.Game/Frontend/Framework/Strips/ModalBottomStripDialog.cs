namespace Dravon;

/// <summary>The strip along the bottom, whose five buttons lead to the five main screens.</summary>
public sealed partial class ModalBottomStripDialog : StripDialog
{
    public enum ButtonID { Squad, Gacha, Leaderboards, Home, Map }

    const float SlideSeconds = 0.5f;
    const float ShownOffset = 0.00001f, HiddenOffset = 192;

    /// <summary>From left to right.</summary>
    static readonly (ButtonID ID, MenuModes Mode)[] Slots =
    [
        (ButtonID.Squad, MenuModes.Squad),
        (ButtonID.Gacha, MenuModes.Gacha),
        (ButtonID.Home, MenuModes.MainMenu),
        (ButtonID.Map, MenuModes.Archipelago),
        (ButtonID.Leaderboards, MenuModes.Leaderboards),
    ];

    readonly List<XUIBottomStripButton> buttonRibbon = [];
    readonly Dictionary<ButtonID, int> mapButtonIDtoSlot = [];
    readonly Dictionary<MenuModes, int> mapMenuModeToSlot = [];
    readonly Stack<bool> stateStackWasVisible = [];
    readonly EaseValue transitionAnimIn = new(EasingFunctions.EaseType.CircEaseIn);
    readonly EaseValue transitionAnimOut = new(EasingFunctions.EaseType.CircEaseOut);
    bool playNewScreenSFXOnBegin;
    bool ignoreButtons;
    EaseValue? transitionAnim;
    float sourceYOffset, destinationYOffset, transformTime;

    protected override int RequiredZIndex => 70;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public static UIRoot? GetUIRoot() => CommonElements?.UiElement_bottomStrip as UIRoot;

    public static ModalBottomStripDialog? GetDialog() => GetUIRoot().Alive?.Get<ModalBottomStripDialog>();

    public static void Enable()
    {
        if (GetDialog().Alive is not { } strip)
            return;

        UIHelper.ShowRoot(strip.UiDialogRoot);
        strip.modeToHighlight = strip.GetBottomStripMenuMode();
    }

    public static void Disable()
    {
        if (GetDialog().Alive is not { } strip)
            return;

        strip.modeToHighlight = strip.modeHighlighted = MenuModes.NoMode;
        strip.Host.Active = false;
    }

    /// <summary>For a screen entered on top of another; it ends with <see cref="LeaveUsingBackButton"/>.</summary>
    public static void EnterUsingBackButton(bool hide)
    {
        if (GetDialog().Alive is not { } strip)
            return;

        strip.stateStackWasVisible.Push(strip.Host.Active);
        if (hide)
            Disable();
    }

    public static void LeaveUsingBackButton()
    {
        if (GetDialog().Alive is { } strip && strip.stateStackWasVisible.TryPop(out var wasVisible) && !wasVisible)
            Disable();
        else
            Enable();
    }

    public static void DemoteToBehindFader() => GetDialog().Alive?.Restack(null, Layers.User_QORUI);

    public static void PromoteToAboveFader(int faderZIndex) =>
        GetDialog().Alive?.Restack(faderZIndex + 1, Layers.User_UIBluescreen);

    public static void HighlightMode(MenuModes mode) => GetDialog().Alive?.modeToHighlight = mode;

    /// <summary>True once for each screen that a tap on the strip has led to.</summary>
    public static bool GetPlayNewScreenSFXOnBegin(MenuModes mode)
    {
        if (GetDialog().Alive is not { playNewScreenSFXOnBegin: true } strip
            || !strip.mapMenuModeToSlot.ContainsKey(mode))
            return false;

        strip.playNewScreenSFXOnBegin = false;
        return true;
    }

    /// <summary>From any screen the button of the one that the lesson is for.</summary>
    public static HandSpot? SpotFor(Lesson lesson)
    {
        if (GetDialog().Alive is not { } strip || lesson.Screen == MenuController.GetMode()
            || !strip.mapMenuModeToSlot.TryGetValue(lesson.Screen, out var slot))
            return null;

        return new(strip.buttonRibbon[slot].GetUIButton(), UITutorialArrow.Position.AboveTab, Wait: 2);
    }

    public static void SetIgnoreButtons(bool ignore) => GetDialog().Alive?.ignoreButtons = ignore;

    public static bool GetHasFocus() =>
        GetUIRoot().Alive is { Host.ActiveInHierarchy: true } root && root.InputControl != null;

    public static void ForceUpdate() => GetUIRoot().Alive?.ForceUpdate();

    public static bool IsShowing() => GetDialog().Alive is { destinationYOffset: < 1 };

    /// <summary>Slides in, or out below the edge to make room for a panel.</summary>
    public void TransitionShow(bool state)
    {
        (sourceYOffset, destinationYOffset) = (destinationYOffset, state ? ShownOffset : HiddenOffset);
        transitionAnim = state ? transitionAnimIn : transitionAnimOut;
        transformTime = 0;
        if (state)
            Press.Renew(UiDialogRoot);
    }

    public MenuModes GetBottomStripMenuMode() =>
        modeToHighlight == MenuModes.NoMode ? MenuController.GetMode() : modeToHighlight;

    protected override void OnStarted()
    {
        uiGridButtons = Host.Need<UIGrid>("Grid: Buttons");
        uiBorderHighlightBkgnd = Host.Need<UIBorder>("Border: Highlight");
        uiBorderHighlightCutout = Host.Need<UIBorder>("Border: Highlight Cutout");
        foreach (var (id, mode) in Slots)
        {
            var button = new XUIBottomStripButton();
            button.Bind(this, uiGridButtons.Host.Need<UIButton>($"Button: {id}"), _ => OnButton(mode));
            button.HighlightButton(false, force: true);
            button.InstallEventHandlers();
            mapButtonIDtoSlot[id] = mapMenuModeToSlot[mode] = buttonRibbon.Count;
            buttonRibbon.Add(button);
        }

        UiDialogRoot.ForceUpdate(); // the first highlight is placed by the strip's width, in this very step
    }

    protected override void OnStep()
    {
        Slide();
        MoveHighlight();
        for (var slot = 0; slot < Slots.Length; slot++)
            Refresh(buttonRibbon[slot], Slots[slot].Mode);

        // Who waits before a lock until it opens need not knock again. What lies over its page is answered first.
        if (ModalDialogBase.InFront is ModalNewLockedAreaDialog { IsOpen: true } && GetCanUseMode(modeToHighlight))
            OnButton(modeToHighlight);
    }

    static bool GetCanUseMode(MenuModes mode)
    {
        var profile = ProfileManager.Instance;
        return mode switch
        {
            MenuModes.Squad => SquadBuilderHelper.ShowSquadBuilder(),
            MenuModes.Gacha => profile.GetHQLevel() >= Tunables.MinLevelForGachaMode,
            MenuModes.Leaderboards => Carrier.IsUnlocked || CartelHelpers.GetIsPlayerCartelValid(),
            _ => true,
        };
    }

    static (int Count, XUIBottomStripButton.NotifyType Type) Badge(MenuModes mode)
    {
        var squadNews = NotifyIcon_Squad.NotifyType.None;
        var count = mode switch
        {
            MenuModes.Squad => NotifyIcon_Squad.GetNotifyCount(out squadNews),
            MenuModes.Gacha => NotifyIcon_Gacha.GetNotifyCount(),
            MenuModes.Leaderboards => NotifyIcon_Leaderboards.GetNotifyCount(),
            MenuModes.Archipelago => NotifyIcon_Archipelago.GetNotifyCount(),
            _ => NotifyIcon_MainMenu.GetNotifyCount(),
        };
        var gain = squadNews == NotifyIcon_Squad.NotifyType.Promote;
        return (count, gain ? XUIBottomStripButton.NotifyType.Green : XUIBottomStripButton.NotifyType.Red);
    }

    void Refresh(XUIBottomStripButton button, MenuModes mode)
    {
        var unlocked = GetCanUseMode(mode);
        var offered = mode != MenuModes.Leaderboards || Tunables.LeaderboardsContentList.Length > 0;

        // A locked button says what unlocks it; an unlocked one needs a screen to lead to.
        button.EnableButton(offered && (!unlocked || MenuController.HasMode(mode)));
        var (count, type) = unlocked && button.IsEnabled() ? Badge(mode) : default;
        button.ShowNotifyBadge(count, type);
    }

    void Restack(int? depth, Layers layer)
    {
        Depth = depth ?? RequiredZIndex;
        UiDialogRoot.Layer = (int)layer;
    }

    void Slide()
    {
        if (transitionAnim == null)
            return;

        transformTime = MathF.Min(transformTime + Clock.Delta, SlideSeconds);
        var share = transitionAnim.Calculate(transformTime, SlideSeconds);
        UiDialogRoot.Offset = new Vector2(0, Maths.LerpUnclamped(sourceYOffset, destinationYOffset, share));
        if (transformTime >= SlideSeconds)
            transitionAnim = null;
    }

    bool GetCanChangeMode() => MenuController.IsFreeForInput && animationTimer < 0;

    void OnButton(MenuModes mode)
    {
        if (!GetCanChangeMode())
            return;

        if (GetCanUseMode(mode))
            ToggleMode(mode);
        else
            ExplainLock(mode);

        if (mode == MenuModes.Archipelago)
            MenuMode_Archipelago.ShowLesson();
    }

    void ToggleMode(MenuModes newMode)
    {
        if (ignoreButtons)
            return;

        if (newMode == MenuController.GetMode())
        {
            ModalNewLockedAreaDialog.ForceDismissDialog(updateBottomStrip: true);
            modeToHighlight = newMode;
            if (newMode == MenuModes.MainMenu)
                MenuMode_MainMenu.ShowIsland();
            return;
        }

        if (!MenuController.IsChangeAllowed(newMode))
            return;

        MenuController.ResetModeStack();
        playNewScreenSFXOnBegin = true;
        MenuController.TransitionToMode(newMode);
    }

    void ExplainLock(MenuModes mode)
    {
        var (area, level) = mode switch
        {
            MenuModes.Squad => ("Squad", Tunables.MinLevelForSquadMode),
            MenuModes.Gacha => ("GetCards", Tunables.MinLevelForGachaMode),
            _ => ("Leaderboards", 0),
        };

        modeToHighlight = mode;
        var key = $"BOTTOMSTRIP_LockedArea_{area}";
        ModalNewLockedAreaDialog.Show(
            $"ButtonIcon_{area}",
            TextManager.Msg($"{key}_Title"),
            TextManager.Msg($"{key}_Unlock", ("<VALUE>", MenuMode_Helpers.FormatNumber(level))),
            TextManager.Msg($"{key}_Info"),
            OnLockExplained);
    }

    void OnLockExplained()
    {
        if (Host.ActiveInHierarchy)
            Run(HighlightModeOnAnimFinish_Async(MenuController.GetMode()));
    }
}
