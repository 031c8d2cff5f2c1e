namespace Dravon;

/// <summary>What the store itself says, over whichever screen is buying.</summary>
static class StorePrompt
{
    static Layers Layer => ModalShopDialog.GetIsActive() ? Layers.User_Shop2DOverlay : Layers.User_UIBluescreen;

    public static void Ask(string title, string text, Action<bool> answered) => Open(answered).Alive?.InvokeDialog(
        title, text, TextManager.Msg("STORE_Button_Take"), TextManager.Msg("STORE_Button_Cancel"), cards: null, Layer);

    public static void Tell(string title, string text, Action closed) => Open(_ => closed()).Alive?.InvokeDialog(
        title, text, TextManager.Msg("SHOP_Error_ButtonText"), cards: null, Layer);

    /// <summary>The message for a purchase that could not be made. Only the code Populate runs the handler.</summary>
    /// <param name="prompt">The end of the text's key.</param>
    public static void ShowError(
        PurchaseManager.PurchaseErrorCodes code, string prompt, string errorText, Action<UIControl>? closeHandler,
        Layers layer)
    {
        if (ModalGenericDialog.FetchDialog().Alive is not { } box)
            return;

        var handler = code == PurchaseManager.PurchaseErrorCodes.Populate ? closeHandler : null;
        box.SetActionHandler(handler);
        box.SetCloseHandler(handler);

        // Only a text that names its platform means anything to the player.
        var text = TextManager.Msg($"SHOP_Error_Prompt_{prompt}");
        text = errorText.Contains("Apple") || errorText.Contains("Android") || errorText.Contains("Amazon")
            ? text.Replace("<VALUE>", errorText)
            : text.Replace("(<VALUE>)", "");
        box.InvokeDialog(
            TextManager.Msg("SHOP_Error_Title"), text, TextManager.Msg("SHOP_Error_ButtonText"), cards: null, layer);
    }

    static ModalGenericDialog? Open(Action<bool> answered)
    {
        if (ModalGenericDialog.FetchDialog().Alive is not { } box)
        {
            answered(false);
            return null;
        }

        foreach (var root in UIRoot.ActiveUIRoots)
            root.ClearInput(); // or a finger that is still down would order again when it lifts

        box.SetActionHandler(_ => answered(true));
        box.SetAction2Handler(_ => answered(false));
        box.SetCloseHandler(_ => answered(false));
        return box;
    }
}
