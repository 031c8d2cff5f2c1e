/*
 * Sells the linked card when the mine is tapped. Invoke starts the sale as a routine on the menu
 * controller; the routine hides the mine, waits for the sale, and then looks the card up again to
 * decide whether the mine returns or goes.
 */
namespace Dravon;

/// <summary>A mine that has drifted into a dock. One tap sells it for what it is worth.</summary>
public sealed class UISeaMine : UISelectable
{
    /// <summary>One mine is sold at a time.</summary>
    static Routine? sale;

    MetaID? cardID;

    static UISeaMine() => GameLoop.OnReset(() => sale = null);

    public HarbourController.HarbourID HarbourID { get; private set; } = HarbourController.HarbourID.Unused;

    public int DockIndex { get; private set; } = HarbourController.NoDock;

    /// <summary>
    /// The routine is static, so a running sale blocks every mine and not just the one tapped.
    /// </summary>
    static bool Selling => sale is { Running: true };

    public void LinkToCard(MetaCard? card) => cardID = card?.IID;

    public void LinkToDock(HarbourController.HarbourID harbour, int dock) => (HarbourID, DockIndex) = (harbour, dock);

    public MetaID? GetCardID() => cardID;

    public MetaCard? GetCard() => ModalShipLootDialog.GetMiscCardByIID(cardID);

    public override bool CanShowRewards() => false;

    public override bool CanInvoke() => !Selling && !UIHelper.WaitDialogIsActive();

    public override void Invoke()
    {
        Audio.Post("Hud/Select");
        GoodsSale.PlayOpenEffect(Transform.Position);
        if (!Selling && GetCard() is { } card)
            sale = MenuController.Instance.StartCoroutine(RequestSellChest_Async(card));
    }

    Steps RequestSellChest_Async(MetaCard card)
    {
        Host.Active = false;
        yield return Wait.For(new GoodsSale([card], firstRewardOnly: false).Sell(Transform.Position));
        // The mine may have been destroyed during the wait, and its object must not be touched
        // then.
        if (this == null)
            yield break;

        // A card that can still be found was not sold, so its mine is shown again.
        if (GetCard() != null)
            Host.Active = true;
        else
            Destroy(Host, GoodsSale.SecondsUntilGone);
    }
}
