namespace Dravon;

/// <summary>Asks once more before a large sum is spent.</summary>
public sealed class ModalPurchaseConfirmationDialog : ModalPurchaseDialogBase
{
    protected override bool PriceIsDisplayOnly => true;

    public static ModalPurchaseConfirmationDialog? FetchDialog() =>
        Fetch<ModalPurchaseConfirmationDialog>("UIRoot:PurchaseConfirmationDialog");

    public static bool IsShowing() => FetchDialog().Alive?.Showing ?? false;

    public static UIButton? GetPurchaseButton() => FetchDialog().Alive?.ButtonPurchase.GetButton().GetUIButton();

    /// <param name="alongside">The goods that are paid with it.</param>
    public void InvokeDialogForCommodity(CommodityAmount price, params IReadOnlyList<CommodityAmount> alongside)
    {
        var (id, amount) = price;
        Host.Need<UITextBlock>("TextBlock:Prompt").Text = XUIPurchaseButton.FundsText(
            "PURCHASECONFIRMATION_Prompt", id, XUIPurchaseButton.GetLiveCommodityValue(id), amount);
        var row = Host.Need<UIStackPanel>("StackPanel:Currency");
        row.SetShown(alongside.Count > 0);
        if (alongside.Count > 0)
            PriceRow.Show(row, alongside);

        ButtonPurchase.PopulateForCommodity(price);
        ShowDialog(true);
    }
}
