namespace Dravon;

/// <summary>The counter of builders: how many of them are free.</summary>
public sealed class UIBuildersInfo : UICounter
{
    const float GreetingDelay = 0.4f; // the dialog that has hired them fades first

    readonly CountingAmount builders = new();
    CardsWatch cardVersion;
    int hired;

    static UIBuildersInfo? Instance { get; set; }

    public static UIButton? GetAddButton() => Instance.Alive?.ButtonAdd?.GetUIButton();

    public void UpdateCommodity()
    {
        if (!cardVersion.Changes())
            return;

        var before = hired;
        hired = Profile.NumBuilders();
        builders.CountTo(Profile.BuildersAvailable(), hired);
        if (before == 0 || hired <= before)
            return;

        Audio.Post("Hud/JoinCartel");
        Element.PopUp(from: 1.5f, seconds: 0.6f, GreetingDelay);
    }

    protected override void OnEnabled()
    {
        (Instance, cardVersion, hired) = (this, default, 0);
        UpdateCommodity();
        builders.Arrive();
    }

    protected override void OnStep()
    {
        UpdateCommodity();
        if (!builders.Advance(Clock.Delta))
            return;

        ImageFill.Alive?.FillAmount = builders.ShownFill;
        TextBlockAmount.Alive?.Text = $"{builders.ShownAmount}/{builders.ShownCapacity}";
    }

    protected override void OnDisabled() => Instance = null;

    protected override void OnAdd() =>
        UIBuildersDialog.Show(insufficientBuilders: false, onPurchase: null, onCancel: null);

    protected override string ToolTip() => TextManager.Msg("TOOLTIP_PlayerStatBar_commodityBuilder");
}
