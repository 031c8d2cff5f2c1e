using Handler = System.Action<Dravon.UIControl>;

namespace Dravon;

// Whether a price can be paid, and what the player is asked before it is. Also for those who spend without a button.
public sealed partial class XUIPurchaseButton
{
    static readonly Dictionary<string, CommodityType> TypesByID = Enum.GetValues<CommodityType>().ToDictionary(IdOf);

    public static bool SplitCommodity(string? commodity, out CommodityType type, out int amount)
    {
        (type, amount) = (CommodityType.ViewAd, 0);
        if (commodity == "commodityViewAd")
            return true;

        if (Pairs.TryParse(commodity, out var id, out amount) && TypesByID.TryGetValue(id, out type))
            return true;

        (type, amount) = (CommodityType.None, 0);
        return false;
    }

    /// <summary>What the player holds, less what is on its way to the server.</summary>
    public static int GetLiveCommodityValue(string friendlyID) => ProfileManager.Instance.LaggedCommodity(friendlyID);

    public static void CheckPurchaseIsValid(
        string commodity, UIControl control, Handler onPurchase, Handler? onPrePrompt, Handler? onCancel) =>
        CheckPurchaseIsValid(commodity, control, onPurchase, onPrePrompt, onConvertHard: null, onCancel);

    /// <summary>What is no price counts as cancelled.</summary>
    public static void CheckPurchaseIsValid(
        string commodity, UIControl control,
        Handler onPurchase, Handler? onPrePrompt, Handler? onConvertHard, Handler? onCancel)
    {
        if (SplitCommodity(commodity, out var type, out var amount))
            CheckPurchaseIsValid(type, amount, control, onPurchase, onPrePrompt, onConvertHard, onCancel);
        else
            onCancel?.Invoke(control);
    }

    public static void CheckPurchaseIsValid(
        CommodityType type, int amount, UIControl control,
        Handler onPurchase, Handler? onPrePrompt, Handler? onConvertHard, Handler? onCancel)
    {
        var id = IdOf(type);
        var owned = GetLiveCommodityValue(id);
        if (type != CommodityType.ViewAd && owned < amount)
        {
            Audio.Post("Hud/InsufficientFunds");
            OfferWayOut();
        }
        else if (type != CommodityType.ViewAd && GetIsConfirmationRequired($"{id}:{amount}"))
        {
            onPrePrompt?.Invoke(control);
            PromptForConfirmation($"{id}:{amount}", () => Buy(type), Cancel);
        }
        else
        {
            Buy(amount == 0 ? CommodityType.None : type);
        }

        void Cancel() => onCancel?.Invoke(control);

        void Buy(CommodityType soundOf)
        {
            PlayPurchaseSFX(soundOf);
            onPurchase(control);
        }

        void OfferWayOut()
        {
            var shortfall = $"{id}:{amount - owned}";
            MenuMode_Helpers.ConvertCommodityToHard(shortfall, out var gems);
            if (gems > 0)
                onConvertHard?.Invoke(control);

            if (gems > 0 && ModalPurchaseResourceDialog.FetchDialog().Alive is { } dialog)
            {
                dialog.SetActionHandler(_ => Buy(CommodityType.Gem));
                dialog.SetCloseHandler(_ => Cancel());
                dialog.InvokeDialog([shortfall], gems);
            }
            else if (type == CommodityType.Gem)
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
    public static CommodityAmount[] PushLaggedCommodity(string commodity)
    {
        if (!SplitCommodity(commodity, out var type, out var amount))
            return [];

        var id = IdOf(type);
        var owned = GetLiveCommodityValue(id);
        MenuMode_Helpers.ConvertCommodityToHard($"{id}:{amount - owned}", out var gems);
        CommodityAmount[] spent = owned < amount ? [new(Commodities.Gem, gems), new(id, owned)] : [new(id, amount)];
        ProfileManager.Instance.PushLaggedCommodity(spent);
        return spent;
    }

    public static bool GetIsConfirmationRequired(string commodity) =>
        Pairs.TryParse(commodity, out var id, out var amount)
        && Pairs.TryParse(
            MetaConstsManager.MetaConsts.ConfirmationCommoditySpend?.FirstOrDefault(entry => entry.HasPrefix(id)),
            out _, out var threshold)
        && amount >= threshold;

    public static void PromptForConfirmation(string commodity, Action? onConfirm, Action? onCancel)
    {
        Audio.Post("Hud/Select");
        if (ModalPurchaseConfirmationDialog.FetchDialog().Alive is not { } dialog)
            return;

        dialog.SetActionHandler(_ => onConfirm?.Invoke());
        dialog.SetCloseHandler(_ => onCancel?.Invoke());
        dialog.InvokeDialogForCommodity(commodity);
    }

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
            LackText("PURCHASECONFIRMATION_NotEnoughGems_Prompt", Commodities.Gem, owned, required),
            TextManager.Msg("PURCHASECONFIRMATION_NotEnoughGems_Button1Text"),
            TextManager.Msg("PURCHASECONFIRMATION_NotEnoughGems_Button2Text"),
            cards: null);
    }

    public static void PlayPurchaseSFX(CommodityType type) => Audio.Post(type switch
    {
        CommodityType.Gem => "Hud/Spend_Gems",
        CommodityType.Gold => "Hud/Spend_Gold",
        _ => "Hud/Select",
    });

    public static void PlayPurchaseSFX(string commodity)
    {
        if (SplitCommodity(commodity, out var type, out _))
            PlayPurchaseSFX(type);
    }

    internal static void TellOfLack(string id, int owned, int required, Action? onCancel)
    {
        const string Prompt = "PURCHASECONFIRMATION_NotEnough_Prompt";
        if (ModalGenericDialog.FetchDialog().Alive is not { } box)
            return;

        box.SetActionHandler(_ => onCancel?.Invoke());
        box.SetCloseHandler(_ => onCancel?.Invoke());
        box.InvokeDialog(
            TextManager.Msg("PURCHASECONFIRMATION_NotEnough_Title"),
            LackText(TextManager.GetHasMessage($"{Prompt}_{id}") ? $"{Prompt}_{id}" : Prompt, id, owned, required),
            TextManager.Msg("PURCHASECONFIRMATION_NotEnough_ButtonText"));
    }

    static string LackText(string key, string id, int owned, int required) => TextManager.Msg(
        key,
        ("<COMMODITY>", TextManager.Msg(id)),
        ("<OWNED>", MenuMode_Helpers.FormatNumber(owned)),
        ("<REQUIRED>", MenuMode_Helpers.FormatNumber(required)));
}
