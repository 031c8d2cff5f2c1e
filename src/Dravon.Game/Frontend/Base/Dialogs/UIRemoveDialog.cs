namespace Dravon;

/// <summary>Asks before an obstacle or a decoration is cleared, and says for how much and how long a builder does it.</summary>
public sealed class UIRemoveDialog : UISingleDialog<UIRemoveDialog>
{
    const float SpinnerDelay = 1 / 15f;

    MetaID? selectedCardID;

    MetaCard? SelectedCard => Profile.FindCard(selectedCardID);

    /// <summary>For what stands on the selected cell.</summary>
    public static void Show() => Open(UIGame.Instance.TemplateDialogRemove);

    /// <param name="onComplete">Runs when the dialog has gone.</param>
    public static void Hide(Action? onComplete = null) => Dialog.Alive?.PlayClosing(onGone: onComplete);

    public static MetaCard? GetCardAtCell(GridCell? cell) => cell == null
        ? null
        : Profile.GetBuildingCardFromLocation(cell.Location) ?? Profile.GetPlacementCardAtLocation(cell.Location);

    protected override void SetUp()
    {
        selectedCardID = GetCardAtCell(UIGame.Instance.SelectedGridCell)?.IID;
        var button = Buttons.Bind(Host, "Button:Remove", _ => OnRemove()).GetUIButton()!.Host;
        var (commodity, amount) = GetRemovalCost().FirstOrDefault();
        button.Need<UITextBlock>("TextBlock:Cost").Text =
            amount > 0 ? MenuMode_Helpers.FormatNumber(amount) : TextManager.Msg("commodityValueFree");
        var image = button.Need<UIImage>("Image:Commodity");
        image.SetShown(amount > 0);
        if (amount > 0)
            image.AtlasSprite = commodity;

        var seconds = SelectedCard?.LevelUpSeconds(Profile.Rules) ?? 0;
        button.Need<UITextBlock>("TextBlock:Time").Text = MenuMode_Helpers.FormatTimeShort(TimeSpan.FromSeconds(seconds));
    }

    protected override void OnCancel() => Hide();

    // From here on all may run after the dialog has gone, and touches none of its elements.
    CommodityAmount[] GetRemovalCost() =>
        CardDefinitionManager.Instance.CardDefinition(SelectedCard?.FID)?.LevelUpCost ?? [];

    ResourceErrorType CanRemove() => Profile.BuildersAvailable() < 1 ? ResourceErrorType.InsufficientBuilders
        : Profile.Rules.CanAfford(GetRemovalCost()) ? ResourceErrorType.None : ResourceErrorType.InsufficientFunds;

    static SceneObject? GetCardObject(MetaCard card) =>
        LevelBuilder.Instance.GetGridCell(card).Alive is { } cell ? cell.BuildingObj.Alive ?? cell.PlacementObj : null;

    void OnRemove()
    {
        switch (CanRemove())
        {
            case ResourceErrorType.InsufficientBuilders:
                Hide(() => UIBuildersDialog.Show(insufficientBuilders: true, _ => OnRemove(), null));
                return;
            case ResourceErrorType.InsufficientFunds:
                ModalPurchaseResourceDialog.OfferShortfall(GetRemovalCost, _ => Remove());
                break;
            default:
                Remove();
                break;
        }

        Hide();
    }

    void Remove()
    {
        if (SelectedCard is not { FID: not PlacementCardDefinition.Cleared } card)
            return;

        GetCardObject(card).Alive?.GetOrAdd<ResourceItem>().LinkToCard(card);
        MenuMode_Helpers.AskServer(
            done => Profile.RequestLevelUp(card.IID, 1, immediate: false, done), UIContextPanel.Refresh, SpinnerDelay);
    }
}
