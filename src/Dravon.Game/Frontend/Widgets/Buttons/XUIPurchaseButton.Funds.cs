using Handler = System.Action<Dravon.UIControl>;

namespace Dravon;

// Whether a price can be paid, and what the player is asked before it is. Also for those who spend without a button.
public sealed partial class XUIPurchaseButton
{
    /// <summary>What the player holds, less what is on its way to the server.</summary>
    public static int GetLiveCommodityValue(string friendlyID) => ProfileManager.Instance.LaggedCommodity(friendlyID);

    public static void CheckPurchaseIsValid(
        CommodityAmount price, UIControl control, Handler onPurchase, Handler? onPrePrompt = null,
        Handler? onCancel = null, bool asksSooner = false) => CheckPurchaseIsValid(
            price, control, onPurchase, onPrePrompt, onConvertHard: null, onCancel, asksSooner: asksSooner);

    /// <param name="isOffered">The player is asked for as long as this holds; by default while the control shows.</param>
    /// <param name="asksSooner">See <see cref="AsksSooner"/>.</param>
    /// <param name="alongside">What else is paid, for the question.</param>
    public static void CheckPurchaseIsValid(
        CommodityAmount price, UIControl control,
        Handler onPurchase, Handler? onPrePrompt, Handler? onConvertHard, Handler? onCancel,
        Func<bool>? isOffered = null, bool asksSooner = false, params IReadOnlyList<CommodityAmount> alongside)
    {
        var (id, amount) = price;
        var owned = GetLiveCommodityValue(id);
        if (owned < amount && CollectionManager.Instance.WaitFor(
            () => CheckPurchaseIsValid(
                price, control, onPurchase, onPrePrompt, onConvertHard, onCancel, isOffered, asksSooner, alongside)))
            return;

        if (owned < amount)
        {
            Audio.Post("Hud/InsufficientFunds");
            OfferWayOut();
        }
        else if (GetIsConfirmationRequired(price, asksSooner))
        {
            onPrePrompt?.Invoke(control);
            PromptForConfirmation(price, () => Buy(id), Cancel, Reason(), alongside);
        }
        else
        {
            Buy(amount == 0 ? "" : id);
        }

        void Cancel() => onCancel?.Invoke(control);

        Func<bool> Reason() => isOffered ?? WhileShown(control);

        void Buy(string soundOf)
        {
            PlayPurchaseSFX(soundOf);
            onPurchase(control);
        }

        (IReadOnlyList<CommodityAmount> Missing, int Gems) Shortfall()
        {
            var lacking = amount - GetLiveCommodityValue(id);
            return lacking > 0 ? ([new(id, lacking)], MetaConstsManager.CommodityToHard(id, lacking)) : ([], 0);
        }

        void OfferWayOut()
        {
            var gems = MetaConstsManager.CommodityToHard(id, amount - owned);
            if (gems > 0)
                onConvertHard?.Invoke(control);

            if (gems > 0 && ModalPurchaseResourceDialog.FetchDialog().Alive is { } dialog)
            {
                dialog.SetActionHandler(_ => Buy(Commodities.Gem));
                dialog.SetCloseHandler(_ => Cancel());
                dialog.SetReason(Reason());
                dialog.InvokeDialog(Shortfall);
            }
            else if (id == Commodities.Gem)
            {
                PromptForGems(owned, amount, () => onPrePrompt?.Invoke(control), Cancel);
            }
            else
            {
                TellOfLack(id, owned, amount, Cancel);
            }
        }
    }

    /// <summary>Lets the counters drop at once. The caller pops it when the server has answered.</summary>
    /// <returns>What to hand to <c>PopLaggedCommodity</c>.</returns>
    public static CommodityAmount[] PushLaggedCommodity(CommodityAmount price)
    {
        var (id, amount) = price;
        var owned = GetLiveCommodityValue(id);
        CommodityAmount[] spent = owned < amount
            ? [CommodityAmount.Gems(MetaConstsManager.CommodityToHard(id, amount - owned)), new(id, owned)]
            : [price];
        ProfileManager.Instance.PushLaggedCommodity(spent);
        return spent;
    }

    public static bool GetIsConfirmationRequired(CommodityAmount price, bool asksSooner = false)
    {
        var tunables = MetaConstsManager.MetaConsts;
        return Array.Exists(
            asksSooner ? tunables.ConfirmationSooner : tunables.ConfirmationCommoditySpend,
            threshold => threshold.Commodity == price.Commodity && price.Amount >= threshold.Amount);
    }

    public static void PromptForConfirmation(
        CommodityAmount price, Action? onConfirm, Action? onCancel, Func<bool>? isStillAsked = null,
        params IReadOnlyList<CommodityAmount> alongside)
    {
        Audio.Post("Hud/Select");
        if (ModalPurchaseConfirmationDialog.FetchDialog().Alive is not { } dialog)
            return;

        dialog.SetActionHandler(_ => onConfirm?.Invoke());
        dialog.SetCloseHandler(_ => onCancel?.Invoke());
        dialog.SetReason(isStillAsked);
        dialog.InvokeDialogForCommodity(price, alongside);
    }

    /// <summary>A dialog may have closed to make room for the question, and then says nothing about it.</summary>
    static Func<bool> WhileShown(UIControl? control)
    {
        bool? shown = null;
        return () => !(shown ??= IsShown(control)) || IsShown(control);
    }

    static bool IsShown(UIControl? control) =>
        control.Alive is { ActiveAndEnabled: true } shown && shown.GetIsVisibleInHierarchy()
        && !ModalDialogBase.IsLeaving(shown.Host);

    /// <summary>Says that the gems do not suffice, and shows the way to the shop.</summary>
    public static void PromptForGems(int owned, int required, Action? beforeShop = null, Action? onCancel = null)
    {
        if (ModalGenericDialog.FetchDialog().Alive is not { } box)
            return;

        box.SetActionHandler(_ =>
        {
            beforeShop?.Invoke();
            ModalShopDialog.InvokeAsync();
        });
        box.SetAction2Handler(_ => onCancel?.Invoke());
        box.SetCloseHandler(_ => onCancel?.Invoke());
        box.InvokeDialog(
            TextManager.Msg("PURCHASECONFIRMATION_NotEnoughGems_Title"),
            FundsText("PURCHASECONFIRMATION_NotEnoughGems_Prompt", Commodities.Gem, owned, required),
            TextManager.Msg("PURCHASECONFIRMATION_NotEnoughGems_Button1Text"),
            TextManager.Msg("PURCHASECONFIRMATION_NotEnoughGems_Button2Text"),
            cards: null);
    }

    public static void PlayPurchaseSFX(string commodity) => Audio.Post(commodity switch
    {
        Commodities.Gem => "Hud/Spend_Gems",
        Commodities.Gold => "Hud/Spend_Gold",
        _ => "Hud/Select",
    });

    internal static void TellOfLack(string id, int owned, int required, Action? onCancel)
    {
        const string Prompt = "PURCHASECONFIRMATION_NotEnough_Prompt";
        MenuMode_Helpers.ShowMessage(
            "PURCHASECONFIRMATION_NotEnough_Title",
            FundsText(TextManager.GetHasMessage($"{Prompt}_{id}") ? $"{Prompt}_{id}" : Prompt, id, owned, required),
            "PURCHASECONFIRMATION_NotEnough_ButtonText", onCancel, onCancel);
    }

    /// <summary>A text that names the goods, what the player has of them and what is asked.</summary>
    internal static string FundsText(string key, string id, int owned, int required) => TextManager.Msg(
        key,
        ("<COMMODITY>", TextManager.Msg(id)),
        ("<OWNED>", MenuMode_Helpers.FormatNumber(owned)),
        ("<REQUIRED>", MenuMode_Helpers.FormatNumber(required)));
}
