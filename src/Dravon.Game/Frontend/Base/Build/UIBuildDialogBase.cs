using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>A tray that slides up with a row of buildings for each type: the build menu, or the layout editor's.</summary>
public abstract partial class UIBuildDialogBase : UISimpleDialogBase
{
    /// <summary>Between the fading in of one panel and that of the next.</summary>
    protected const float PanelStagger = 0.15f;

    const float HiddenOffset = 600, BackdropFadeSeconds = 0.33f, SpinnerDelay = 5;

    protected static readonly string[] Types =
    [
        BuildingCardDefinition.BuildingTypeEconomy, BuildingCardDefinition.BuildingTypeDefence,
        BuildingCardDefinition.BuildingTypeSupport, BuildingCardDefinition.BuildingTypeDecoration,
    ];

    readonly Slide slide = new(HiddenOffset, EaseType.CircEaseOut, EaseType.CircEaseIn);

    // By building type. A tray may do without any of them.
    readonly Dictionary<string, (UIBottomStripButton Button, NotificationIcon Badge)> tabs = [];
    readonly Dictionary<string, UIScrollViewer> lists = [];

    UIGrid body = null!;

    static UIBuildDialogBase() => GameLoop.OnReset(() => BuildingType = BuildingCardDefinition.BuildingTypeDefence);

    /// <summary>The tab that shows. It outlives the dialog, so that the next one opens there.</summary>
    public static string BuildingType { get; set; } = BuildingCardDefinition.BuildingTypeDefence;

    /// <summary>The building to bring into view as soon as its panel has a place; empty for none.</summary>
    [Runtime]
    public string FocusOnPanelBaseID { get; set; } = "";

    /// <summary>Open, or on its way up.</summary>
    public bool IsUp => ActiveAndEnabled && slide.IsShowing;

    public bool Transitioning => slide.IsRunning;

    /// <summary>Panels begin to fade in shortly before the tray stands.</summary>
    protected float PanelDelay => MathF.Max(0, slide.SecondsLeft - PanelStagger);

    protected sealed override void OnCreated()
    {
        body = Host.Need<UIGrid>("Grid:Dialog");
        body.Offset = new Vector2(0, HiddenOffset);
        Host.Below<UIButton>("Button:Cancel").Alive?.OnReleaseEvent += _ => HideDialog();
        var close = Host.Below<UIButton>("Button:Close");
        close.Alive?.OnReleaseEvent += _ => HideDialog();
        ModalDialogBase.LayoutCloseButton(close);
        foreach (var type in Types)
            BindType(type);
        Host.Below<UIUniformGrid>("UniformGrid:Types").Alive?.Columns =
            Types.Count(MetaConstsManager.MetaConsts.BuildingTypeFilters.Contains);

        // Its way up starts before the lists are filled, so that their panels know how long it takes.
        slide.Begin(show: false);
        OnAwakeDialog();
        Refresh();
        RefreshNotifications();
    }

    protected sealed override void OnStep()
    {
        if (slide.Advance(body))
            TransitionFinished(slide.IsShowing);
        if (FocusOnPanelBaseID.Length > 0)
            FocusOnPanel();
        UpdateDialog();
    }

    public virtual void ShowDialog()
    {
        UIHelper.ShowServerWaitDialog(SpinnerDelay);
        SlideAndFade(show: true, UIHelper.DismissServerWaitDialog);
    }

    public virtual void HideDialog() => SlideAndFade(show: false, null);

    /// <summary>Only slides: the backdrop stays as it is.</summary>
    public void TransitionShow(bool state) => slide.Begin(state);

    public void Refresh()
    {
        foreach (var (type, tab) in tabs)
            tab.Button.HighlightButton(type == BuildingType);
        foreach (var (type, list) in lists)
            list.SetShown(type == BuildingType);
        RefreshDialog(lists.GetValueOrDefault(BuildingType));
    }

    public UIButton? GetTabButton(string type) => tabs.GetValueOrDefault(type).Button?.GetUIButton();

    public UIStackPanel? GetStackPanel() => GetStackPanel(BuildingType);

    protected UIStackPanel? GetStackPanel(string type) =>
        lists.GetValueOrDefault(type).Alive?.Host.Need<UIStackPanel>("StackPanel:Content");

    public void RefreshNotifications()
    {
        foreach (var (type, tab) in tabs)
            tab.Badge.Update(UIBuildNotificationManager.Instance.NotificationCountForBuildingType(type), showActualCount: true);
    }

    protected abstract void RefreshDialog(UIScrollViewer? activeScrollViewer);

    protected abstract void TransitionFinished(bool easedIn);

    protected virtual void OnAwakeDialog() { }

    protected virtual void UpdateDialog() { }

    /// <summary>One after the other, counted from the first that is in view.</summary>
    protected void FadeInAllPanelItems(UIScrollViewer? activeScrollViewer)
    {
        foreach (var (index, item) in (GetStackPanel().Alive?.Children ?? []).Index())
        {
            var width = item.RenderSize.Width;
            var passed = activeScrollViewer == null || width <= 0 ? 0 : (int)(activeScrollViewer.ScrollPosition.X / width);
            var panel = item.Host.Below<UIBuildPanelBase>()!;
            panel.FadeDelay = PanelStagger * Math.Max(0, index - passed) + PanelDelay;
            panel.StartFadeIn(null);
        }
    }

    void BindType(string type)
    {
        if (Host.Below<UIScrollViewer>($"ScrollViewer:{type}").Alive is { } list)
            lists[type] = list;
        if (Host.Below<UIButton>($"Button:{type}").Alive is not { } button)
            return;

        button.SetShown(MetaConstsManager.MetaConsts.BuildingTypeFilters.Contains(type));
        var badge = new NotificationIcon(button.Host.Need<UIGrid>("Grid:NotificationIcon"));
        tabs[type] = (new UIBottomStripButton(button, () => ChooseType(type)), badge);
    }

    void ChooseType(string type)
    {
        if (type == BuildingType)
            return;

        BuildingType = type;
        Refresh();
    }

    void SlideAndFade(bool show, Action? faded)
    {
        slide.Begin(show);
        FocusOnPanelBaseID = "";
        var fader = Host.Need("Border:BGTrans").GetOrAdd<UIFader>();
        fader.SetMode(UIFader.Mode.UISingle);
        fader.Fade(show, BackdropFadeSeconds, faded);
    }

    void FocusOnPanel()
    {
        if (!lists.TryGetValue(BuildingType, out var list)
            || Array.Find(list.Host.AllBelow<UIBuildPanelBase>(), panel => panel.Def?.BaseID == FocusOnPanelBaseID)
                .Alive?.GetUIButton().Alive is not { } wanted)
            return;

        var (view, place) = (UIUtility.CalculateRenderRect(list, false), UIUtility.CalculateRenderRect(wanted, false));
        if (view.Width <= 0 || place.Width <= 0 || !wanted.IsRenderValid || Transitioning)
            return;

        FocusOnPanelBaseID = "";
        if (place.X >= view.X && place.XMax <= view.XMax)
            return;

        list.SetTargetPosition(new Vector3(list.ScrollPosition.X + place.Center.X - view.Center.X, 0, 0), immediate: false);
    }

    /// <summary>The tab of one building type. It stays lit while its list shows.</summary>
    sealed class UIBottomStripButton
    {
        static readonly Vector2 ScaleWhenPressed = new(0.9f);

        readonly UIButton uiButton;

        bool isHighlighted;

        public UIBottomStripButton(UIButton button, Action onClick)
        {
            uiButton = button;
            button.OnClickEvent += _ => Skin(pressed: true);
            button.OnLeaveEvent += _ => Skin(pressed: false);
            button.OnReleaseEvent += _ =>
            {
                Audio.Post("Hud/Select");
                Skin(pressed: false);
                onClick();
            };
        }

        public UIButton GetUIButton() => uiButton;

        public void HighlightButton(bool highlight)
        {
            isHighlighted = highlight;
            Skin(pressed: false);
        }

        void Skin(bool pressed)
        {
            uiButton.Host.Need<UIBorder>("Border").AtlasSprite = pressed || isHighlighted ? "Button_MainOn" : "Button_MainOff";
            uiButton.Host.Need<UIGrid>("Grid").Scale = pressed ? ScaleWhenPressed : Vector2.One;
        }
    }
}
