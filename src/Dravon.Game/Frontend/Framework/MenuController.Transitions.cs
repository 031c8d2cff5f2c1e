namespace Dravon;

// The two overlays that cover a change of screen.
public sealed partial class MenuController
{
    const int WhiteOutZIndex = 200;

    readonly FullScreenTransition fullScreenTrans_Default = new(OverlayScene, "Grid: Transition");
    readonly FullScreenTransition fullScreenTrans_WhiteOut = new(OverlayScene, "Grid: WhiteFlashTransition");

    public bool GetUsesBottomStrip(MenuModes mode) =>
        mode is MenuModes.MainMenu or MenuModes.Gacha or MenuModes.Squad or MenuModes.Archipelago
            or MenuModes.Leaderboards;

    public TimelineController? GetGenericTransitionTimeline() => fullScreenTrans_Default.GetTimeline();

    /// <summary>There is no page on that screen, so none covers it while it comes.</summary>
    public static bool ShowsWorld(MenuModes mode) =>
        mode is MenuModes.MainMenu or MenuModes.LayoutEditor or MenuModes.RBaseEditor or MenuModes.Archipelago
            or MenuModes.IslandInspector;

    /// <param name="fadeTopStrip">The top strip is covered either way.</param>
    public void EnableGenericTransition(bool fadeTopStrip, bool fadeBottomStrip, int zIndex) =>
        fullScreenTrans_Default.Enable(fadeBottomStrip, zIndex);

    /// <summary>Hides the white flash too.</summary>
    public void DisableGenericTransition()
    {
        fullScreenTrans_Default.Disable();
        fullScreenTrans_WhiteOut.Disable();
    }

    public void StartWhiteOutTransition(bool fadeToWhite, Action? onFinish)
    {
        var timeline = fullScreenTrans_WhiteOut.GetTimeline();
        if (timeline == null)
        {
            onFinish?.Invoke();
            return;
        }

        timeline.EventCallback = data =>
        {
            if (MenuMode.EventIDOf(data) is MenuMode.TransitionInEnd or MenuMode.TransitionOutEnd)
            {
                fullScreenTrans_WhiteOut.Disable();
                onFinish?.Invoke();
            }

            return TimelineEventCallbackData.ReturnType.Continue;
        };
        timeline.Time = 0;
        timeline.PlayRange(fadeToWhite ? "TransitionOut" : "TransitionIn");
        timeline.Update();
        fullScreenTrans_WhiteOut.Enable(fadeBottomStrip: true, WhiteOutZIndex);
    }

    /// <summary>A grid over the whole screen and the timeline that fades it, found when first needed.</summary>
    sealed class FullScreenTransition(string sceneName, string elementName)
    {
        const int BottomStripHeight = 107;
        const int HiddenZIndex = -100;

        UIGrid? uiGridTransition;
        TimelineController? timeline;

        public TimelineController? GetTimeline()
        {
            Bind();
            return timeline;
        }

        public void Enable(bool fadeBottomStrip, int zIndex)
        {
            Bind();
            if (uiGridTransition == null)
                return;

            uiGridTransition.Visibility = UIElement.VisibilityType.Visible;
            uiGridTransition.Margin = new(0, 0, 0, fadeBottomStrip ? 0 : BottomStripHeight);
            uiGridTransition.ZIndex = zIndex;
            if (fadeBottomStrip)
                ModalBottomStripDialog.DemoteToBehindFader();
            else
                ModalBottomStripDialog.PromoteToAboveFader(zIndex);
        }

        public void Disable()
        {
            Bind();
            if (uiGridTransition == null)
                return;

            uiGridTransition.Visibility = UIElement.VisibilityType.Hidden;
            uiGridTransition.ZIndex = HiddenZIndex;
            ModalBottomStripDialog.DemoteToBehindFader();
        }

        void Bind()
        {
            if (timeline != null)
                return;

            uiGridTransition = Helper.FindInChildren<UIGrid>(GetSceneRootNode(sceneName), elementName);
            timeline = Helper.FindInChildren<TimelineController>(uiGridTransition, "Timeline Controller");
        }
    }
}
