using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>One building in the row of a tray: its turning model and its name, on a button.</summary>
/// <remarks>Its owner sets the definition, the delay and the handlers before its first step.</remarks>
public abstract class UIBuildPanelBase : Script
{
    const float FadeSeconds = 0.33f, ModelDelay = 0.2f, Tiny = 0.01f, IconScale = 15;

    static readonly Vector3 IconPosition = new(0, 40, 180);
    static readonly Colour DisabledColour = Colour.FromBytes(127, 0, 0), DefaultColour = Colour.FromBytes(244, 244, 225);
    static readonly Colour DisabledNameColour = Colour.FromBytes(168, 173, 183);

    readonly XUIButton buttonBuild = new();

    UIBuildingIcon? buildingIcon;
    UIImage imageIcon = null!;
    bool disabled;

    [Runtime]
    public BuildingCardDefinition? Def { get; set; }

    /// <summary>The boost whose colour the model takes.</summary>
    public string Boost { get; set; } = "";

    public string SlotID { get; set; } = "";

    public float FadeDelay { get; set; }

    [Runtime]
    public Action<UIBuildPanelBase>? OnBuildClickDelegate { get; set; }

    [Runtime]
    public Action<UIBuildPanelBase>? OnBuildHoldDelegate { get; set; }

    [Runtime]
    public Action<UIBuildPanelBase>? OnBuildLeaveDelegate { get; set; }

    protected UITextBlock TextBlockName { get; private set; } = null!;

    UIFader Fader => Host.GetOrAdd<UIFader>();

    /// <summary>On the element and not on its model, which may come later and is fitted to the room it has.</summary>
    UIScaler ModelScaler => imageIcon.Host.GetOrAdd<UIScaler>();

    protected sealed override void OnCreated() => OnCreation();

    protected sealed override void OnStarted()
    {
        if (Def == null)
            return;

        SetupPanel();
        SetDisabled(!CanBeBuilt());
        Host.Need<UIImage>("Image:Element").ShowElement(Def.DefendsWith());
        Host.Name = $"{Host.Name} : {Def.FriendlyID}";
        Run(Appear(Def));
    }

    protected override void OnDestroyed() => buildingIcon?.Release();

    public UIButton? GetUIButton() => buttonBuild.GetUIButton();

    public UIImage GetUIImage() => imageIcon;

    public void SetDisabled(bool state)
    {
        disabled = state;
        foreach (var border in Host.AllBelow<UIBorder>())
            border.Colour = state ? DisabledColour : DefaultColour;
        TextBlockName.FontColour = state ? DisabledNameColour : Colour.White;
    }

    public void StartFadeIn(Action? done)
    {
        Fader.Fade(show: true, FadeSeconds, done, delay: FadeDelay);
        ModelScaler.BeginScale(EaseType.BackEaseOut, Tiny, 1, FadeSeconds, FadeDelay + ModelDelay, refresh: true);
    }

    public void StartFadeOut(Action? done)
    {
        Fader.Fade(show: false, FadeSeconds, done);
        ModelScaler.BeginScale(EaseType.BackEaseOut, 1, Tiny, FadeSeconds, ModelDelay, refresh: true);
    }

    /// <summary>Turns a fade-out round. The way back takes as long as it had run.</summary>
    public void FadeBackIn(Action? done)
    {
        Fader.GetFadePos(out var alpha, out var faded);
        Fader.OnComplete(done);
        Fader.BeginFade(EaseType.CubicEaseOut, alpha - Tiny, 1, faded - Tiny, delay: 0, refresh: false);
        ModelScaler.GetScalePos(out var scale, out var shrunk);
        ModelScaler.BeginScale(EaseType.BackEaseOut, scale - Tiny, 1, shrunk - Tiny, delay: 0, refresh: false);
    }

    protected abstract bool CanBeBuilt();

    protected abstract void SetupPanel();

    protected virtual XUIButton.StateType GetButtonStateType() => XUIButton.StateType.AnimateBorderColoursTween;

    protected virtual void OnCreation()
    {
        TextBlockName = Host.Need<UITextBlock>("TextBlock:Name");
        imageIcon = Host.Need<UIImage>("Image:Icon");
        buttonBuild.Bind(Get<UIButton>(), _ => Answer(PanelClicked, OnBuildClickDelegate), GetButtonStateType());
        buttonBuild.SetHoldEventHandler(_ => Answer(PanelHold, OnBuildHoldDelegate));
        buttonBuild.SetLeaveEventHandler(_ => Answer(PanelLeave, OnBuildLeaveDelegate));
        buttonBuild.InstallEventHandlers();
        buttonBuild.SetVisibility(UIElement.VisibilityType.Hidden);
    }

    protected virtual void PanelClicked() { }

    protected virtual void PanelHold() { }

    protected virtual void PanelLeave() { }

    Steps Appear(BuildingCardDefinition building)
    {
        buildingIcon = new UIBuildingIcon(
            building.IconAssetKey(), imageIcon.Host, IconScale, building.ModelSize, IconPosition, rotate: true, layer: -1);
        if (Boost.Length > 0)
            buildingIcon.Tint(Boost);
        yield return Wait.EndOfFrame;

        StartFadeIn(null);
        buttonBuild.SetVisibility(UIElement.VisibilityType.Visible);
    }

    void Answer(Action own, Action<UIBuildPanelBase>? owner)
    {
        if (disabled)
            return;

        own();
        owner?.Invoke(this);
    }
}
