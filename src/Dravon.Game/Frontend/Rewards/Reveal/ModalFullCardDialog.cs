namespace Dravon;

/// <summary>Shows one card full screen, until the player taps or lets go of the right button.</summary>
public sealed partial class ModalFullCardDialog : ModalDialogBase
{
    const float BurnSeconds = 1.2f;

    readonly XUIFullScreenCard displayCard = new();
    Action<MetaID?>? onComplete;
    MetaCard? displayMetaCard;
    RarityEffects? rarityEffects;
    TimelineController? burnTimeline;
    float burnTimer;
    bool in3DTouch;

    public static ModalFullCardDialog? FetchDialog() => Fetch<ModalFullCardDialog>("UIRoot:FullCardDialog");

    public static bool IsActive() =>
        FindDialogObject<ModalFullCardDialog>("UIRoot:FullCardDialog").Alive?.IsOpen ?? false;

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <param name="onComplete">Gets the card that was shown last.</param>
    /// <param name="doBurnEffect">After a promotion: the card flares up, and closes by itself.</param>
    /// <param name="swipeSortedCardList">The cards through which a swipe leads, in a circle.</param>
    /// <param name="caption">Stands below the card.</param>
    public static void InvokeAsync(
        MetaCard card, Action<MetaID?>? onComplete = null, bool doBurnEffect = false,
        Layers bkgndFaderLayer = Layers.Default, List<MetaID>? swipeSortedCardList = null, string caption = "") =>
        InvokeWhenLoaded("DialogProxy", FetchDialog, dialog => dialog.Alive?.InvokeDialog(
            card, onComplete, doBurnEffect, bkgndFaderLayer, swipeSortedCardList, caption));

    /// <summary>While it is open, its card stays and only the rest is taken over.</summary>
    public void InvokeDialog(
        MetaCard card, Action<MetaID?>? onComplete, bool doBurnEffect, Layers bkgndFaderLayer,
        List<MetaID>? swipeSortedCardList, string caption)
    {
        if (CardDefinitionManager.Instance.CardDefinition(card.FID) == null)
            return;

        (this.onComplete, BackgroundFaderLayer) = (onComplete, bkgndFaderLayer);
        in3DTouch = UIButton.GetHasPressureTouch();
        ResetSwipe(swipeSortedCardList);
        if (doBurnEffect)
            burnTimer = BurnSeconds;

        if (IsOpen)
            return;

        ShowDialog(true, applyContentFade: false, useDarkFader: true);
        PopulateForCard(card);
        Host.Need<UITextBlock>("TextBlock: Caption").Text = caption;
        burnTimeline.Alive?.Host.Active = doBurnEffect;
        if (doBurnEffect)
            burnTimeline.Alive?.PlayRange("Range: Intro", TimelineRange.EndAction.Pause);

        UiDialogRoot.ForceUpdate();
    }

    public void PopulateForCard(MetaCard card)
    {
        var level = SquadCardDefinition.GetLevel(displayMetaCard = card);
        displayCard.CleanUp();
        displayCard.Populate(card, level, level, showCountPrompt: false);

        // What the player has not got is only looked at: with the light of a reveal it would seem to be won.
        rarityEffects?.Play(ProfileManager.Instance.FindCard(card.IID) == null
            ? CardRarity.Unknown
            : CardDefinitionManager.Instance.GetRarity(card.FID, CardRarity.Common));
    }

    public void DismissCard()
    {
        if (!displayCard.Pop())
            DismissDialogI();
    }

    protected override void BindElements()
    {
        var close = Host.Need<UIButton>("Button: Close");
        close.OnClickEvent += OnHoldClose;
        close.OnLeaveEvent += OnClickClose;
        close.OnReleaseEvent += OnClickClose;
        uiElementCard = Host.Need<UIElement>("PF_Card_Rarity");
        displayCard.Bind(Host, uiElementCard.Host);
        rarityEffects = new(Host);
        burnTimeline = Host.Need<TimelineController>("PF_HUD_CardBurnPromotion");
    }

    protected override void OnStep()
    {
        base.OnStep();
        displayCard.AutoScrollDescription();
        var burnt = burnTimer > 0 && (burnTimer -= Clock.Delta) <= 0;
        if (burnt || (in3DTouch && !UIButton.GetHasPressureTouch()))
            DismissCard();
        else
            UpdateSwipe();
    }

    protected override void OnAndroidBackButton() => DismissCard();

    protected override void CloseForExit() => DismissDialogI();

    public override void DismissDialogI()
    {
        if (!IsOpen)
            return;

        displayCard.CleanUp();
        ShowDialog(false, applyContentFade: false);
        (in3DTouch, burnTimer) = (false, 0);
        onComplete?.Invoke(displayMetaCard?.IID);
    }
}
