namespace Dravon;

/// <summary>The steps that ordering work on the island has in common, whichever panel or dialog asks.</summary>
public static class BuildingOrders
{
    /// <summary>Ends a building's construction for gems, and puts it up at its new level.</summary>
    public static void Finish(MetaID id, Action finished) =>
        MenuMode_Helpers.AskServer(done => ProfileManager.Instance.RequestFinishLevelUp(id, done), () =>
        {
            if (ProfileManager.Instance.FindCard(id) is { } card && LevelBuilder.Instance.GetGridCell(card).Alive is { } cell)
            {
                if (card.ValidTimeTillUpgrade)
                    return;

                // A label that shows the timer does it by itself, and may have done so in this very step.
                if (UIContextPanel.LabelOf(card).Alive?.GetMode() != ResourceItem.Mode.Upgrading
                    && cell.BuildingController.Alive?.ShowsFormerLevel(card) == true)
                    cell.CreateBuilding_MapEditor(MapEditorManager.Instance.EditorIslandCards(refresh: true)!);
            }

            finished();
        });

    /// <summary>Puts a building up anew, as its card now has it.</summary>
    public static Steps Rebuild(IslandCards? island, MetaID? id)
    {
        if (island?.Card(id) is { } card && LevelBuilder.Instance.GetGridCell(card).Alive is { } cell)
            yield return Wait.For(cell.CreateBuilding_Async(island, layoutPlacement: false));
    }

    /// <summary>Whether it makes sense to ask for gems to end the work on that card.</summary>
    public static Func<bool> IsAtWork(MetaID? id) => () => ProfileManager.Instance.FindCard(id)?.UnderConstruction() == true;

    /// <summary>Asks whether the player wants to pay a price.</summary>
    /// <param name="isStillAsked">The question closes by itself when this no longer holds.</param>
    /// <param name="onGone">Runs then, instead of <paramref name="onCancel"/>.</param>
    /// <returns>False if there is no dialog to ask with.</returns>
    public static bool Prompt(
        string title, string question, CommodityAmount price, string heading, Action<UIControl> onPay,
        Action<UIControl>? onCancel = null, Func<bool>? isStillAsked = null, Action? onGone = null)
    {
        if (ModalPurchasePromptDialog.FetchDialog().Alive is not { } prompt)
            return false;

        prompt.SetActionHandler(onPay, true);
        prompt.SetCloseHandler(onCancel, true);
        prompt.SetReason(isStillAsked, onGone);
        prompt.InvokeDialogForCommodity(title, question, price, heading);
        return true;
    }
}
