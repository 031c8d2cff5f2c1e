namespace Dravon;

/// <summary>Shows what a prestige adds in the first rank and in the top one, and orders it.</summary>
public sealed class ModalPrestigeDialog : ModalTwoPathsDialog
{
    XUIPurchaseButton buttonPrestige = null!, buttonNoThanks = null!;
    Action? onPrestigeDelegate;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public static ModalPrestigeDialog? FetchDialog() => Fetch<ModalPrestigeDialog>("UIRoot:PrestigeDialog");

    public void InvokeDialog(Action? onPrestige)
    {
        if (IsUp)
            return;

        onPrestigeDelegate = onPrestige;
        Open();
    }

    protected override void BindElements()
    {
        base.BindElements();
        buttonPrestige = BindPurchase("Button:Prestige", OnClickPrestige);
        buttonNoThanks = BindPurchase("Button:NoThanks", DismissDialogI);
    }

    protected override void Populate()
    {
        ShowOutcome(UiPrestigeCard, BaseCardDef.PrestigeID);
        ShowOutcome(UiPromoteCard, BaseCardDef.LevelUpID);
        buttonPrestige.PopulateForCommodity(
            BaseCardDef.PrestigeCost.FirstOrDefault(CommodityAmount.Free), TextManager.Msg("SQUADPRESTIGE_OK"));
        buttonNoThanks.PopulateForText(TextManager.Msg("SQUADPRESTIGE_Cancel"));
        SetText("TextBlock:Attack", Percent("SQUADPRESTIGE_Attack", Tunables.SquadAPScalePerPrestige));
        SetText("TextBlock:HP", Percent("SQUADPRESTIGE_HP", Tunables.SquadHPScalePerPrestige));
    }

    static string Percent(string key, float share) =>
        TextManager.Msg(key, ("<VALUE>", MenuMode_Helpers.FormatFPNumber(share * 100)));

    void ShowOutcome(XUIMiniSquadInfoCard info, string? friendlyID)
    {
        var card = new MetaCard { FID = friendlyID ?? "", PrestigeLevel = BaseCard.PrestigeLevel + 1 };
        var without = new MetaCard(card) { PrestigeLevel = BaseCard.PrestigeLevel };
        info.Populate(card);
        info.SetDeltaText(
            Gain(SquadCardDefinition.GetBoostedHP(without), SquadCardDefinition.GetBoostedHP(card)),
            Gain(SquadCardDefinition.GetBoostedATK(without), SquadCardDefinition.GetBoostedATK(card)));

        static string Gain(float old, float now) => $"+{MenuMode_Helpers.FormatNumber((long)(now - old))}";
    }

    void OnClickPrestige() => Order(ProfileManager.Instance.RequestPrestige, () =>
    {
        onPrestigeDelegate?.Invoke();
        DismissDialogI();
    });
}
