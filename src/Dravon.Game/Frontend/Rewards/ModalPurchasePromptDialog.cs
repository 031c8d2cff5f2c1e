namespace Dravon;

/// <summary>Offers to finish or unlock something for a price.</summary>
/// <remarks>A handler that closes the dialog runs when it has faded out.</remarks>
public sealed class ModalPurchasePromptDialog : ModalPurchaseDialogBase
{
    UITextBlock? uiTextBlockTitle, uiTextBlockPrompt;
    Action? onCloseDelegate;

    protected override bool PriceIsDisplayOnly => false;

    public static ModalPurchasePromptDialog? FetchDialog() =>
        Fetch<ModalPurchasePromptDialog>("UIRoot:PurchasePromptDialog");

    /// <param name="commodityHeading">The caption of the button.</param>
    public void InvokeDialogForCommodity(
        string title, string prompt, CommodityAmount price, string? commodityHeading)
    {
        onCloseDelegate = null;
        uiTextBlockTitle.Alive?.Text = title;
        SetBodyText(prompt);
        SetPurchaseCommodity(price, commodityHeading);
        ShowDialog(true);
    }

    public void SetBodyText(string text) => uiTextBlockPrompt.Alive?.Text = text;

    public void SetPurchaseCommodity(CommodityAmount price, string? commodityHeading) =>
        ButtonPurchase.PopulateForCommodity(price, commodityHeading);

    protected override void BindElements()
    {
        base.BindElements();
        uiTextBlockTitle = Host.Need<UITextBlock>("TextBlock:Title");
        uiTextBlockPrompt = Host.Need<UITextBlock>("TextBlock:Prompt");
    }

    protected override void Respond(Answer answer, UIControl control)
    {
        // It may have been taken away while the player was asked to confirm, and then has no fade left to wait for.
        if (!answer.AutoDismiss || !Showing)
        {
            answer.Handler?.Invoke(control);
            return;
        }

        onCloseDelegate = () => answer.Handler?.Invoke(control);
        DismissDialogI();
    }

    protected override void OnShutDown()
    {
        var pending = onCloseDelegate;
        onCloseDelegate = null;
        pending?.Invoke();
    }
}
