namespace Dravon;

// A screen comes and goes by timelines. The first of them to raise its end event ends the transition.
public abstract partial class MenuMode
{
    internal const string TransitionInEnd = "OnTransitionInEnd";
    internal const string TransitionOutEnd = "OnTransitionOutEnd";

    TimelineController[] transitionControllers = [];

    public bool TransitionInActive { get; private set; }

    public bool TransitionOutActive { get; private set; }

    /// <summary>Frames to wait before the transition in may begin.</summary>
    protected int TransitionStartDelay { get; set; }

    MenuSceneRoot? RootSettings => MenuController.LogicModeMenuSceneRoot(Mode);

    /// <summary>Its picture gives way to the loading screen's, and no overlay comes between the two.</summary>
    bool LeavesFrontEnd => NextModeID == (int)MenuModes.Exit;

    /// <summary>It shows as it is until the next screen is loaded, and then its last picture fades into that one.</summary>
    bool StaysUntilLoaded => MenuController.ShowsWorld((MenuModes)NextModeID);

    bool PlaysTimelines => RootSettings.Alive?.ProcessTransitions ?? false;

    public bool ProcessTransitions() => transitionControllers.Length > 0;

    /// <summary>For a screen that completes a switch itself, at the end of a transition of its own.</summary>
    public void ChangeModeOnTransitionEnd() => MenuController.ForceSetMode((MenuModes)NextModeID);

    internal static string? EventIDOf(TimelineEventCallbackData data) =>
        data.TimelineThread.Alive?.Get<TimelineEventData>().Alive?.EventID;

    /// <summary>Timelines to play besides those that are named "TransitionController".</summary>
    protected virtual TimelineController[] EnumerateTransitions() => [];

    /// <summary>The screen stays covered while this is false.</summary>
    protected virtual bool CanBeginTransitionIn() => true;

    protected virtual void OnEndTransitionIn()
    {
    }

    protected virtual void OnBeginTransitionOut()
    {
    }

    protected virtual void OnEndTransitionOut()
    {
    }

    void DoInitTransitions(MenuController menu)
    {
        var shared = RootSettings.Alive?.ProcessDefaultTransition == true ? menu.GetGenericTransitionTimeline() : null;
        transitionControllers =
        [
            .. EnumerateScenes()
                .Where(scene => !string.IsNullOrEmpty(scene))
                .Select(MenuController.GetSceneRootNode)
                .SelectMany(root => Helper.FindAllInChildren<TimelineController>(root, "TransitionController") ?? [])
                .Concat(EnumerateTransitions())
                .Concat(shared == null ? [] : [shared])
                .Distinct(),
        ];

        foreach (var timeline in transitionControllers)
        {
            // The shared one may be playing for another screen at this moment. Each screen claims it when it plays.
            if (timeline != shared)
                timeline.EventCallback = EventCallback_Transition;
        }
    }

    void DoReleaseTransitions()
    {
        foreach (var timeline in transitionControllers)
            timeline.Alive?.EventCallback = null;

        transitionControllers = [];
    }

    void DoTransitionIn(MenuController menu)
    {
        menu.ModeController.SwitchHold.Take();
        TransitionInActive = true;
        foreach (var timeline in transitionControllers)
        {
            timeline.Time = 0;
            if (timeline != menu.GetGenericTransitionTimeline())
            {
                timeline.Enabled = false;
                continue;
            }

            ShowSharedOverlay(menu, PreviousModeID);
            timeline.PlayRange("Pause", forceUpdate: true);
        }

        EnableUIRoots(true);
        menu.StartCoroutine(AsyncTransitionIn(menu, TransitionStartDelay));
    }

    Steps AsyncTransitionIn(MenuController menu, int delay)
    {
        yield return Core.WaitForEndOfFrames(delay);
        while (TransitionInActive && !CanBeginTransitionIn())
            yield return Wait.EndOfFrame;

        if (TransitionInActive)
            BeginTransitionIn(menu);
    }

    void BeginTransitionIn(MenuController menu)
    {
        if (!PlaysTimelines || !RootSettings!.ProcessDefaultTransition)
            menu.DisableGenericTransition();

        Press.Renew(null);
        TransitionManager.GiveWay(); // the first screen comes out of the loading screen
        if (!PlaysTimelines)
        {
            DoEndTransitionIn();
            return;
        }

        foreach (var timeline in transitionControllers)
        {
            timeline.Host.Active = true;
            Play(timeline, "TransitionIn", $"{ModeFromName}_{ModeName}");
        }
    }

    void DoEndTransitionIn()
    {
        if (!TransitionInActive)
            return;

        EventManager.BroadcastEvent($"OnTransitionInEnd_{ModeName}");
        TransitionInActive = false;
        if (TransitionOutActive || MenuController.GetMode() != Mode)
            return; // a listener has sent the player on

        MenuController.Instance.DisableGenericTransition();
        OnEndTransitionIn();
        UITutorialArrow.OnMenuModeChanged();
        if (!TransitionOutActive)
            MenuController.Instance.ModeController.SwitchHold.GiveBack();
    }

    void DoTransitionOut(MenuController menu)
    {
        menu.ModeController.SwitchHold.Take();
        TransitionInActive = false;
        TransitionOutActive = true;
        if (LeavesFrontEnd)
            TransitionManager.StartTransitionOutAndHold(TransitionManager.Type.Dissolve);
        BeginTransitionOut(menu);
    }

    void BeginTransitionOut(MenuController menu)
    {
        if (!PlaysTimelines || LeavesFrontEnd || StaysUntilLoaded)
        {
            menu.DisableGenericTransition();
            OnBeginTransitionOut();
            DoEndTransitionOut();
            return;
        }

        OnBeginTransitionOut();
        var stripStays = ShowSharedOverlay(menu, NextModeID);
        foreach (var timeline in transitionControllers)
            Play(timeline, stripStays ? "BStripTransitionOut" : "TransitionOut", $"{ModeName}_{ModeToName}");
    }

    void DoEndTransitionOut()
    {
        if (!TransitionOutActive)
            return;

        TransitionOutActive = false;
        ModalNewLockedAreaDialog.ForceDismissDialog(updateBottomStrip: false);
        if (!StaysUntilLoaded)
            EnableUIRoots(false);

        var menu = MenuController.Instance;
        foreach (var timeline in transitionControllers)
        {
            if (timeline != menu.GetGenericTransitionTimeline())
                timeline.Enabled = false;
        }

        menu.ProcessTransitionOut(Mode, (MenuModes)NextModeID);
        OnEndTransitionOut();
    }

    /// <returns>Whether the overlay shows and leaves the bottom strip free.</returns>
    bool ShowSharedOverlay(MenuController menu, int otherMode)
    {
        var settings = RootSettings;
        if (settings == null || !settings.ProcessDefaultTransition || TransitionManager.Holding)
        {
            menu.DisableGenericTransition();
            return false;
        }

        var stripStays = menu.GetUsesBottomStrip(Mode) && menu.GetUsesBottomStrip((MenuModes)otherMode);
        menu.EnableGenericTransition(
            settings.DefaultTransitionFadeTopStrip, fadeBottomStrip: !stripStays, settings.DefaultTransitionZIndex);
        return stripStays;
    }

    /// <summary>Plays the most particular range there is: for this pair of screens, for this screen, for any.</summary>
    void Play(TimelineController timeline, string range, string pair)
    {
        timeline.Enabled = true;
        timeline.EventCallback = EventCallback_Transition;
        foreach (var name in (string[])[$"{range}_{pair}", $"{range}_{ModeName}", range])
        {
            if (timeline.PlayRange(name, forceUpdate: true))
                return;
        }
    }

    internal void EnableUIRoots(bool state)
    {
        foreach (var scene in EnumerateScenes())
            MenuController.EnableSceneUIRoot(scene, state);
    }

    TimelineEventCallbackData.ReturnType EventCallback_Transition(TimelineEventCallbackData data)
    {
        var eventID = transitionControllers.Contains(data.TimelineController) ? EventIDOf(data) : null;
        if (eventID == TransitionInEnd)
            DoEndTransitionIn();
        else if (eventID == TransitionOutEnd)
            DoEndTransitionOut();

        return TimelineEventCallbackData.ReturnType.Continue;
    }
}
