namespace Dravon;

/// <summary>The counter of builders: how many of them are free.</summary>
public sealed class UIBuildersInfo : UICounter
{
    readonly CountingAmount builders = new();
    CardsWatch cardVersion;

    static UIBuildersInfo? Instance { get; set; }

    public static UIButton? GetAddButton() => Instance.Alive?.ButtonAdd?.GetUIButton();

    public void UpdateCommodity()
    {
        if (cardVersion.Changes())
            builders.CountTo(Profile.BuildersAvailable(), Profile.NumBuilders());
    }

    protected override void OnEnabled()
    {
        (Instance, cardVersion) = (this, default);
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

    protected override void OnAdd()
    {
        UIBuildersDialog.Show(insufficientBuilders: false, onPurchase: null, onCancel: null);
        MenuMode_MainMenu.UpdateTutorialArrow();
    }

    protected override string ToolTip() => TextManager.Msg("TOOLTIP_PlayerStatBar_commodityBuilder");
}
