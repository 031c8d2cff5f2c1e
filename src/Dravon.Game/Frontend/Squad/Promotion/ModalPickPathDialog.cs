namespace Dravon;

/// <summary>Lets the player choose between a member's promotion and its prestige or evolution.</summary>
/// <remarks>It stays open under the dialog that it leads to.</remarks>
public sealed class ModalPickPathDialog : ModalTwoPathsDialog
{
    XUIPurchaseButton buttonPrestige = null!, buttonPromote = null!;
    Action? onPromotionDelegate, onCloseDelegate, onEvolveDelegate;

    public static ModalPickPathDialog? FetchDialog() => Fetch<ModalPickPathDialog>("UIRoot:PickPathDialog");

    /// <summary>Such a member cannot be promoted any more.</summary>
    public static bool HasAllBuffs(MetaCard card) =>
        MetaConstsManager.MetaConsts.MaxGeneralBuffs is > 0 and var most && card.BuffCount >= most;

    /// <param name="onPromotion">Also runs after a prestige.</param>
    /// <param name="onEvolve">With it, evolution is offered in place of prestige.</param>
    public void InvokeDialog(Action? onPromotion, Action? onClose, Action? onEvolve)
    {
        if (IsUp)
            return;

        (onPromotionDelegate, onCloseDelegate, onEvolveDelegate) = (onPromotion, onClose, onEvolve);
        Open();
    }

    public override void DismissDialogI()
    {
        base.DismissDialogI();
        onCloseDelegate?.Invoke();
    }

    protected override void BindElements()
    {
        base.BindElements();
        buttonPrestige = BindPurchase("Button:Prestige", OnClickPrestige);
        buttonPromote = BindPurchase("Button:Promote", OnClickPromote);
    }

    protected override void Populate()
    {
        UiPromoteCard.Populate(new MetaCard { FID = BaseCardDef.LevelUpID!, PrestigeLevel = BaseCard.PrestigeLevel });
        buttonPromote.PopulateForText(TextManager.Msg("SQUADPICKPATH_PromoteButton"));
        buttonPromote.SetVisibility(UIElement.VisibilityType.Visible);
        if (onEvolveDelegate != null)
            OfferEvolution();
        else
            OfferPrestige();
    }

    static string Titled(string key, string rankKey) => TextManager.Msg(key, ("<RANK>", TextManager.Msg(rankKey)));

    void Describe(string path, string title, string description)
    {
        SetText($"TextBlock:{path}Title", title);
        SetText($"TextBlock:{path}Desc", description);
    }

    void OfferPrestige()
    {
        UiPrestigeCard.Populate(
            new MetaCard { FID = BaseCardDef.PrestigeID ?? "", PrestigeLevel = BaseCard.PrestigeLevel + 1 });
        buttonPrestige.PopulateForText(TextManager.Msg("SQUADPICKPATH_PrestigeButton"));
        buttonPrestige.SetVisibility(UIElement.VisibilityType.Visible);
        Describe(
            "Prestige", Titled("SQUADPROMOTION_PrestigeTitleNew", "RANKNAME_1"),
            TextManager.Msg("SQUADPICKPATH_PrestigeDesc"));
        Describe(
            "Promote", Titled("SQUADPROMOTION_PromoteTitleNew", "RANKNAME_MAX"),
            TextManager.Msg("SQUADPICKPATH_PromoteDesc"));
    }

    void OfferEvolution()
    {
        var evolved = ModalBaseEvoDialog.EvolutionOf(BaseCardDef);
        var name = CardDefinitionManager.TitleOf(ModalBaseEvoDialog.StepOf(evolved).BaseID);
        var isOwned = SquadCardDefinition.GetOwnedCard(evolved.FID, ProfileManager.Instance.Rules) != null;
        UiPrestigeCard.Populate(evolved);
        buttonPrestige.PopulateForText(TextManager.Msg("SQUADPICKPATH_EvolveButton"));
        buttonPrestige.SetVisibility(
            isOwned ? UIElement.VisibilityType.Collapsed : UIElement.VisibilityType.Visible);
        Describe(
            "Prestige", Titled("SQUADPROMOTION_EvolveTitleNew", "RANKNAME_1"),
            TextManager.Msg(isOwned ? "SQUADPICKPATH_EvolveOwned" : "SQUADPICKPATH_EvolveDesc", ("<VALUE>", name)));
        if (!HasAllBuffs(BaseCard))
        {
            Describe("Promote", Titled("SQUADPROMOTION_PromoteTitleNew", $"RANKNAME_{BaseCardDef.Next!.Rank}"), "");
            return;
        }

        Describe(
            "Promote", TextManager.Msg("SQUAD_MaxGeneralBuffs_Title"), TextManager.Msg("SQUAD_MaxGeneralBuffs_Body"));
        buttonPromote.SetVisibility(UIElement.VisibilityType.Collapsed);
    }

    void OnClickPromote()
    {
        var dialog = ModalSquadEvoDialog.FetchDialog();
        dialog.Alive?.SetPromoteItem(BaseCard);
        dialog.Alive?.InvokeDialog(OnPromoteSuccess, onClose: null);
    }

    void OnClickPrestige()
    {
        if (onEvolveDelegate != null)
        {
            var evolution = ModalSquadEvoDialog.FetchDialog();
            evolution.Alive?.SetEvolveItem(BaseCard);
            evolution.Alive?.InvokeDialog(OnEvolveSuccess, onClose: null);
            return;
        }

        var prestige = ModalPrestigeDialog.FetchDialog();
        prestige.Alive?.SetPromoteItem(BaseCard);
        prestige.Alive?.InvokeDialog(OnPromoteSuccess);
    }

    void OnPromoteSuccess()
    {
        DismissDialogI();
        onPromotionDelegate?.Invoke();
    }

    void OnEvolveSuccess() => Order(ProfileManager.Instance.RequestTransmute, () =>
    {
        onEvolveDelegate?.Invoke();
        DismissDialogI();
    });
}
