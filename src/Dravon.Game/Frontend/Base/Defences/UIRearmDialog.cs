/*
 * Restocks the selected minefield with two requests in a row: one acquires the mines, the other
 * attaches them to the building's card. SetUp notes the card's ID and the attribute to buy, and
 * OnCardsChanged writes the price and the prompt. OnRearm starts Rearm_Async on the menu
 * controller, so the exchange goes on when the dialog is closed.
 */
namespace Dravon;

/// <summary>Lays new mines in a minefield.</summary>
public sealed class UIRearmDialog : UISingleDialog<UIRearmDialog>
{
    const int Nowhere = -1;

    readonly XUIPurchaseButton buttonRearm = new();
    MetaID? selectedCardID;

    /// <summary>Empty for any other building than a minefield.</summary>
    string rearmAttributeFID = "";

    /// <summary>For the building that is selected.</summary>
    public static void Show() => Open(UIGame.Instance.TemplateDialogRearm);

    public static void Hide() => Dialog.Alive?.PlayClosing(BodySeconds);

    protected override void SetUp()
    {
        var card = UIGame.SelectedCard;
        selectedCardID = card?.IID;
        rearmAttributeFID = BuildingCardDefinition.Definition(card)?.BaseID == BuildingCardDefinition.Minefield
            ? AttributeCardDefinition.Mines
            : "";
        buttonRearm.Bind(Host.Need<UIButton>("Button:Rearm"), _ => OnRearm(), _ => Hide(), _ => Show());
        Buttons.Add(buttonRearm.GetButton());
        OnCardsChanged();
    }

    protected override void OnCardsChanged()
    {
        // The price is that of the mines at level 1. If the building or that definition is
        // missing, button and prompt stay as they are.
        if (BuildingCardDefinition.Definition(Profile.FindCard(selectedCardID)) is not { } building
            || DefenceChoice.Definition($"{rearmAttributeFID}_1") is not { } mines)
            return;

        buttonRearm.ShowLoadPrice(mines, ammoLeft: 0, "BUILD_Rearm_Title");
        Host.Need<UITextBlock>("TextBlock:Content").Text =
            TextManager.Msg("BUILD_Rearm_Prompt", ("<ITEM>", TextManager.Msg(building.Name)));
    }

    protected override void OnCancel() => Hide();

    // From here on all may run after the dialog has gone, and touches none of its elements.
    void OnRearm()
    {
        // The ID is handed over as an argument, so the coroutine does not depend on the field.
        if (selectedCardID is { } id)
            MenuController.Instance.StartCoroutine(Rearm_Async(id));
    }

    Steps Rearm_Async(MetaID id)
    {
        UIHelper.ShowServerWaitDialog();
        var (acquired, laid) = (new ServerWait(), new ServerWait());
        Profile.RequestStartBuilding(rearmAttributeFID, Nowhere, Nowhere, Nowhere, acquired.Done);
        // The second request needs the card that the first one brings, so the two cannot be sent
        // together.
        yield return acquired;

        // The reply tells only whether it failed, so the mines' card is looked up by its
        // attribute. If none is found, that is treated below like a failed request.
        var mines = acquired.Failed ? null : AttributeCardDefinition.GetCard(rearmAttributeFID);
        if (mines != null)
        {
            Profile.RequestAttachConsumable(id, [mines.FID], laid.Done);
            yield return laid;
        }

        UIHelper.DismissServerWaitDialog();
        // When mines is null the second request was never sent, and laid is not consulted.
        if (mines == null || laid.Failed)
        {
            ServerErrorHandler.ProcessServerError();
        }
        else if (Profile.FindCard(id) is { } card)
        {
            // The building on the map and the context panel still show the old state and have to
            // be told. If the card is gone by now, neither is touched.
            LevelBuilder.Instance.GetGridCell(card).Alive?.BuildingController.Alive?.SetDirty();
            UIContextPanel.Refresh();
            Hide();
        }
    }
}
