using static Dravon.UITutorialArrow.Position;

namespace Dravon;

/// <summary>Promotes a card, for medals and time or at once for gems; or shows what it would evolve into.</summary>
/// <remarks>Fetch it, set its item, then invoke it. An evolution is sent by whoever opened it.</remarks>
public abstract partial class ModalBaseEvoDialog : ModalDialogBase
{
    readonly XUIPurchaseButton buttonImmediate = new() { AsksSooner = true };
    readonly ShownTime finishEarlyTime = new();
    XUIButton buttonUpgrade = null!;
    Action? onPromotionDelegate, onCloseDelegate;
    ModalPurchasePromptDialog? finishEarlyDialog;

    /// <summary>The card whose promotion stands in the way, while the player is asked to finish it.</summary>
    MetaCard? finishEarlyPromotingCard;

    protected MetaCard BaseCard { get; private set; } = new();

    protected SquadCardDefinition BaseCardDef { get; private set; } = null!;

    /// <summary>What the card would evolve into; null if it is to be promoted.</summary>
    protected MetaCard? Evolved { get; private set; }

    public static ModalSquadEvoDialog? FetchDialog() => Fetch<ModalSquadEvoDialog>("UIRoot:SquadEvoDialog");

    /// <summary>A card to show, made from an id like "squad0011_1_1:0".</summary>
    public static MetaCard EvolutionOf(SquadCardDefinition step) => new()
    {
        FID = Pairs.Name(step.TransmuteID ?? ""),
        Value = Pairs.TryParse(step.TransmuteID, out _, out var levels) ? levels : 0,
    };

    public static SquadCardDefinition StepOf(MetaCard card) =>
        CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(card.FID)!;

    public override HandSpot? SpotFor(Lesson lesson) => lesson.Screen != MenuModes.Squad ? null
        : lesson == Lesson.PromoteSquad && lesson.Pupil?.IID == BaseCard.IID
            ? new(buttonUpgrade.GetUIButton(), Below)
            : new(ButtonClose.GetUIButton(), MissionManager.Instance.LeftHandOn ? Right : Left);

    public void SetPromoteItem(MetaCard card) => SetItem(card, evolved: null);

    public void SetEvolveItem(MetaCard card) => SetItem(card, EvolutionOf(StepOf(card)));

    /// <param name="onPromotion">Runs before <paramref name="onClose"/>, which waits for the fade.</param>
    public void InvokeDialog(Action? onPromotion, Action? onClose)
    {
        if (IsUp)
            return;

        Host.Active = true;
        (onPromotionDelegate, onCloseDelegate) = (onPromotion, onClose);
        Populate();
        ShowDialog(true);
        if (Lesson.PromoteSquad.IsLearnt || ProfileManager.Instance.Rules.CanAfford(GetLevelUpCost()))
            return;

        if (Evolved == null)
            TutorialDialog.DoUpgradeSquad3B();
        else
            TutorialDialog.DoUpgradeSquad3();
    }

    protected abstract string GetCardType();

    /// <summary>The gems come last.</summary>
    protected abstract List<CommodityAmount> GetImmediateLevelUpCost();

    /// <summary>Of the promotion on a timer, or of the evolution.</summary>
    protected abstract List<CommodityAmount> GetLevelUpCost();

    protected abstract TimeSpan GetBuffedLevelUpTime();

    protected abstract string GetTitle();

    protected override void BindElements()
    {
        BindCloseButton("Button:Cancel");
        buttonUpgrade = BindButton("Button:Upgrade", DoPromotion);
        buttonImmediate.Bind(Host.Need<UIButton>("Button:Immediate"), _ => OnPromotionOK(immediate: true));
        Buttons.Add(buttonImmediate.GetButton());
        uiBaseCard.Bind(Host.Need("Grid: SquadCard Base").Need("UI Small Squad Card"));
        uiResultCard.Bind(Host.Need("Grid: SquadCard Result").Need("UI Small Squad Card"));
    }

    protected override void OnStep()
    {
        base.OnStep();
        UpdateFinishEarlyDialog();
    }

    protected override void OnShutDown()
    {
        finishEarlyPromotingCard = null;
        uiBaseCard.CleanUp();
        uiResultCard.CleanUp();
        onCloseDelegate?.Invoke();
    }

    void SetItem(MetaCard card, MetaCard? evolved)
    {
        if (!IsUp)
            (BaseCard, BaseCardDef, Evolved) = (card, StepOf(card), evolved);
    }

    /// <summary>Only one promotion runs on a timer, so another must be finished first.</summary>
    void DoPromotion(UIControl control)
    {
        if (ProfileManager.Instance.GetUpgradeCard(GetCardType()) is not { } running)
        {
            DoPromotionGoldCheck(control);
            return;
        }

        if ((finishEarlyDialog = ModalPurchasePromptDialog.FetchDialog()) == null)
            return;

        finishEarlyPromotingCard = running;
        finishEarlyDialog.SetActionHandler(OnFinishEarly);
        finishEarlyDialog.SetCloseHandler(_ => finishEarlyPromotingCard = null);
        finishEarlyDialog.SetReason(BuildingOrders.IsAtWork(running.IID));
        finishEarlyDialog.InvokeDialogForCommodity(
            TextManager.Msg("SQUADPROMOTION_FinishEarlyTitle"), "", CommodityAmount.Free, null);
        finishEarlyTime.Forget();
        UpdateFinishEarlyDialog();
    }

    void UpdateFinishEarlyDialog()
    {
        if (finishEarlyDialog == null || finishEarlyPromotingCard is not { } running
            || !running.UnderConstruction(out var remaining)
            || !finishEarlyTime.Changes(TimeSpan.FromSeconds(remaining.Seconds)))
            return;

        finishEarlyDialog.SetBodyText(
            TextManager.Msg("SQUADPROMOTION_FinishEarlyDesc", ("<TIME>", MenuMode_Helpers.FormatTime(remaining))));
        finishEarlyDialog.SetPurchaseCommodity(
            CommodityAmount.Gems(running.GetFinishCost()), TextManager.Msg("SQUADPROMOTION_Finish"));
    }

    void OnFinishEarly(UIControl control)
    {
        if (finishEarlyPromotingCard is not { } running)
            return;

        finishEarlyPromotingCard = null;
        MenuMode_Helpers.AskServer(
            done => ProfileManager.Instance.RequestFinishLevelUp(running.IID, done),
            () => DoPromotionGoldCheck(control));
    }

    void DoPromotionGoldCheck(UIControl control)
    {
        if (GetLevelUpCost() is [var medals, ..])
            XUIPurchaseButton.CheckPurchaseIsValid(medals, control, _ => OnPromotionOK(immediate: false));
    }

    void OnPromotionOK(bool immediate)
    {
        if (Evolved != null)
        {
            Succeed();
            return;
        }

        var profile = ProfileManager.Instance;
        MenuMode_Helpers.AskServer(done => profile.RequestLevelUpSpecific(BaseCard.IID, [], immediate, done), () =>
        {
            // A refusal is no error: only the card tells.
            if (profile.FindCard(BaseCard.IID) is not { } card
                || (StepOf(card) == BaseCardDef && !card.UnderConstruction()))
                return;

            Audio.Post("Hud/Promote_Begin");
            Succeed();
        });
    }

    void Succeed()
    {
        onPromotionDelegate?.Invoke();
        DismissDialogI();
    }
}
