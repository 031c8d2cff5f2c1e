namespace Dravon;

/// <summary>Lets won cards come out of their chest one by one, each on a tap.</summary>
/// <remarks>
/// The stage's timeline sets the pace: it says when the next card is taken, and when it may be tapped away.
/// </remarks>
public sealed partial class ModalCardRewardDialog : ModalDialogBase
{
    /// <summary>After so long a tap counts even without the timeline's permission.</summary>
    const float RisingSeconds = 2, TurningSeconds = 0.5f;

    const float CountDelaySeconds = 1;

    readonly XUIFullScreenCard rewardCard = new();
    readonly Queue<CardItem> cardList = [];
    CardItem? cardShown;
    int cardShownCount;
    Origin origin = new(RewardType.Generic);
    UITextBlock? uiTextBlockChestCardCount;
    UIElement callOn = null!;
    RarityEffects? rarityEffects;
    bool canDismiss;
    double canDismissAutoSetTime;

    /// <summary>A card has been taken from the chest and is still loading.</summary>
    bool inExitPhase;

    Action? onComplete;

    public enum RewardType
    {
        Generic, Mission, PVP, GachaFree, GachaPremium_Big, GachaPremium_Premium, GachaPremium_Legendary,
        GachaPremium_SuperLegendary, Property, Volcano, DailyLogin, Quest, InboxGift, InboxReward, PVPDailyStars,
        RewardShip,
    }

    public enum ChestType { Standard, Premium, VIP, PVP5stars, Big, Legendary, SuperLegendary }

    public static ModalCardRewardDialog? FetchDialog() => Fetch<ModalCardRewardDialog>("UIRoot:CardRewardDialog");

    public static bool IsActive() => SceneObject.First<ModalCardRewardDialog>() != null;

    public static void ForceDismissDialog() => SceneObject.First<ModalCardRewardDialog>().Alive?.DismissDialogI();

    /// <summary>Acts as a tap.</summary>
    public void ForceNextCard()
    {
        canDismiss |= Clock.Now > canDismissAutoSetTime;
        if (!canDismiss || cardShownCount < 1 || inExitPhase)
            return;
        if (cardShownCount == 1 && Press.IsUnread(UiDialogRoot))
            return; // no click has asked for the first card, so none is for it yet, wherever the hand is

        Audio.Post("Hud/Select");
        if (!rewardCard.Pop())
            Advance();
    }

    protected override void BindElements()
    {
        Host.Need<UIButton>("Button: Dismiss").OnReleaseEvent += _ => ForceNextCard();
        uiTextBlockChestCardCount =
            Host.Need("Grid: Chest Card Count").Need<UITextBlock>("TextBlock: Chest Card Count");
        rewardCard.Bind(Host, Host.Need("CardReward"));
        callOn = Host.Need<UIElement>("TextBlock: GoOn");
        rarityEffects = new(Host);
        bragUI.Bind(Host, OnClickBrag);
        Enable3DCameras(false);
    }

    protected override void OnStep()
    {
        base.OnStep();
        if (inExitPhase && !CardMaterialManager.Instance.AreAssetsLoading())
            ShowLoadedCard();

        callOn.SetDrawn(cardShownCount > 0 && !inExitPhase
            && Clock.Now > canDismissAutoSetTime + TutorialDialog.SecondsToCallOn);
        rewardCard.Update();
        if (bragData != null)
            bragUI.Update(bragData);
    }

    protected override void OnAndroidBackButton() => ForceNextCard();

    protected override void CloseForExit() => DismissDialogI();

    void InvokeDialog(List<CardItem> cards, Origin origin, Action? onComplete)
    {
        (this.origin, this.onComplete) = (origin, onComplete);
        SetupBragData("UICardRewardLastBrag_Generic", MetaConstsManager.MetaConsts.BragBlockerDuration_Generic);
        cardList.Clear();
        cards.ForEach(cardList.Enqueue);
        (cardShownCount, inExitPhase) = (0, false);

        OpenStage(origin.Chest);
        ShowCardsLeft();
        SetupNextCard("Range: Intro");
        ShowDialog(true, applyContentFade: false, useDarkFader: true);
    }

    TimelineEventCallbackData.ReturnType MainTimelineEventCallback(TimelineEventCallbackData data)
    {
        switch (data.TimelineThread.Alive?.Name, data.EventType)
        {
            case ("Event: First Card", TimelineEvent.EventTypes.OnStartTime):
                TakeNextCard();
                break;
            case ("Event: Enable Card Dismiss", TimelineEvent.EventTypes.OnEnable):
                canDismiss = true;
                if (CartelHelpers.GetIsPlayerCartelValid() && origin.Type != RewardType.InboxGift)
                    bragUI.Show();
                break;
        }

        return TimelineEventCallbackData.ReturnType.Continue;
    }

    void Advance()
    {
        if (cardList.Count > 0)
            SetupNextCard("Range: FlashWhite");
        else
            DismissDialogI();
    }

    void SetupNextCard(string range)
    {
        (canDismiss, canDismissAutoSetTime) = (false, Clock.Now + RisingSeconds);
        HideCard();
        PlayStage(range, cardList.Peek().Rarity);
    }

    void TakeNextCard()
    {
        if (inExitPhase)
            return;

        HideCard();
        if (!cardList.TryDequeue(out cardShown))
        {
            DismissDialogI();
            return;
        }

        (canDismiss, canDismissAutoSetTime, inExitPhase) = (false, Clock.Now + TurningSeconds, true);
        Log.Info($"CardRewardDialog - Showing: {cardShown.Card.FID}");
        ShowCardsLeft();
        rewardCard.Populate(cardShown.Card, cardShown.OldCount, cardShown.NewCount, showCountPrompt: true);
        rewardCard.SetAnimationAdvance(false);
        Audio.Post("Hud/Card_Reward");
    }

    void ShowLoadedCard()
    {
        rarityEffects?.Play(cardShown is { ShowRarityAnim: true } ? cardShown.Rarity : CardRarity.Unknown);
        rewardCard.GetCardRoot().Alive?.Active = true;
        Host.Need<TimelineController>("CardReward").Update(); // or the face would show whole for one picture
        rewardCard.SetAnimationAdvance(true, CountDelaySeconds);
        cardShownCount++;
        inExitPhase = false;
        Press.Renew(UiDialogRoot); // a click that the card's back has drawn is not yet for its face
    }

    void HideCard()
    {
        bragUI.Hide();
        rarityEffects?.Play(CardRarity.Unknown);
        rewardCard.GetCardRoot().Alive?.Active = false;
        Host.Need<UIGrid>("PF_Card_00").Scale = Vector2.One; // if it was still turning, the next model would be stretched
        rewardCard.CleanUp();
    }

    void ShowCardsLeft() => uiTextBlockChestCardCount.Alive?.Text = MenuMode_Helpers.FormatNumber(cardList.Count);

    public override void DismissDialogI()
    {
        if (!IsOpen)
            return;

        HideCard();
        bragData?.Store();
        ShowDialog(false, applyContentFade: false);
        CloseStage();
        (var done, onComplete, inExitPhase) = (onComplete, null, false);
        done?.Invoke();
    }

    /// <summary>Where the cards came from, which chooses their chest and the words of a brag.</summary>
    /// <param name="Details">What the brag says after the card: a mission, an opponent or a pack.</param>
    sealed record Origin(RewardType Type, ChestType Chest = ChestType.Standard, params string[] Details)
    {
        /// <summary>The key of a message of its own.</summary>
        public string? BragText { get; init; }

        public bool ShowInterstitial { get; init; }
    }
}
