namespace Dravon;

/// <summary>The calendar of daily gifts, with the guide beside the one that is next.</summary>
public sealed class ModalDailyLoginDialog : ModalDialogBase
{
    const int CardsPerRow = 5, DayCount = 3 * CardsPerRow;
    const float ScrollOnDelay = 0.5f;

    readonly XUIMiniSquadCard cardClaim = new();
    readonly ShownTime shownWait = new();
    DailyLoginItem[] dayCards = [];
    DailyLoginItem? next;
    XUIButton buttonClaim = null!, buttonWait = null!;
    CharacterViewer characterViewer = null!;
    TimelineController characterTimeline = null!;
    FriendlyIDData cardClaimData = null!;
    Action? onComplete;

    /// <summary>From the tap on Claim to the end of the reveal.</summary>
    bool suspendButtonUpdate;

    static RuleContext Player => ProfileManager.Instance.Rules;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    protected override UIElement? ToBeRead => UiDialogRoot;

    public static ModalDailyLoginDialog? FetchDialog() => Fetch<ModalDailyLoginDialog>("UIRoot:DailyLoginDialog");

    public static void ForceDismissDialog() => FetchDialog().Alive?.ShowDialog(false);

    public static bool GetHasRewardToClaim() => GetHasRewardToClaim(out _);

    public static bool GetHasRewardToClaim(out TimeSpan timeUntilClaim)
    {
        timeUntilClaim = DailyGiftRule.UntilClaim(Player);
        return timeUntilClaim == TimeSpan.Zero && Tunables.DailyLoginRewards.Length > 0;
    }

    public static int GetNextDay() => DailyGiftRule.NextDay(Player);

    /// <param name="onComplete">Runs once: when it has closed, or at once if it cannot be shown or shows already.</param>
    public static void InvokeAsync(Action onComplete) => InvokeWhenLoaded("MissionDialogs", FetchDialog, dialog =>
    {
        if (Tunables.DailyLoginRewards.Length > 0 && dialog != null && !dialog.Showing)
            dialog.InvokeDialog(onComplete);
        else
            onComplete();
    });

    /// <summary>The row of the next day is the middle one, once there is a row before it.</summary>
    internal static int FirstDayShown(int nextDay) => Math.Max(0, nextDay - CardsPerRow - nextDay % CardsPerRow);

    protected override void BindElements()
    {
        cardClaim.Bind(Host.Need("Claim Card"));
        cardClaim.EnableClick(OnClickCard);
        cardClaim.EnablePressureTouch(OnClickCard);
        BindCloseButton();
        buttonClaim = BindButton("Button: Claim", _ => OnClickClaim());
        buttonWait = new(Host.Need<UIButton>("Button: Wait"), null, XUIButton.StateType.AnimateBorderColours);
        buttonWait.DisableButton();
        buttonWait.SetTextColour(Colour.White);
        characterViewer = Host.Need<CharacterViewer>("CharacterViewer");
        characterTimeline = Host.Need<TimelineController>("Timeline Controller");
        dayCards = [.. Enumerable.Range(1, DayCount).Select(number => new DailyLoginItem(Host.Need($"Card: Day {number}")))];
    }

    protected override void OnStep()
    {
        base.OnStep();
        if (IsOpen && !suspendButtonUpdate)
            UpdateButtons();
    }

    protected override void OnAndroidBackButton()
    {
        if (GetHasRewardToClaim())
            OnClickClaim();
        else if (!suspendButtonUpdate)
            ShowDialog(false);
    }

    protected override void OnShutDown()
    {
        cardClaim.CleanUp();
        foreach (var day in dayCards)
            day.Card.CleanUp();

        ModalBottomStripDialog.LeaveUsingBackButton();
        characterViewer.Release();
        suspendButtonUpdate = false;
    }

    protected override void OnHidden()
    {
        (var done, onComplete) = (onComplete, null);
        done?.Invoke();
    }

    /// <summary>A hint stands for what is not known before it is drawn, such as the card in a pack.</summary>
    static FriendlyIDData ShownCard(int day)
    {
        var (id, hints) = (DailyGiftRule.RewardOf(day, Player)!, Tunables.DailyLoginRewardHints);
        if (Array.FindIndex(hints, hint => hint.Value == id) is >= 0 and var at && at % 2 == 0 && at + 1 < hints.Length)
            id = hints[at + 1];
        return FriendlyIDData.DecodeCustomCard(id, out var custom) ? custom : new(id);
    }

    void InvokeDialog(Action onComplete)
    {
        var nextDay = GetNextDay();
        this.onComplete = onComplete;
        cardClaimData = new(DailyGiftRule.RewardOf(nextDay, Player)!);
        cardClaim.Populate(ShownCard(nextDay), prestigeLevel: 0, generalStar: 0);
        foreach (var (slot, item) in dayCards.Index())
            item.Populate(FirstDayShown(nextDay) + slot, nextDay);
        next = dayCards[nextDay - FirstDayShown(nextDay)];

        ModalBottomStripDialog.EnterUsingBackButton(hide: true);
        Audio.Post("Hud/QuestComplete");
        shownWait.Forget();
        UpdateButtons();
        ShowDialog(true);
        if (Tunables.OnboardingDefaultSkins is [var guide, ..])
            Run(ShowGuide(guide));
    }

    Steps ShowGuide(string skin)
    {
        bool? shown = null;
        characterTimeline.PlayRange("hidden", forceUpdate: true);
        characterViewer.SetSkin(skin, colourSet: null, weaponID: null, loaded => shown = loaded);
        yield return Wait.While(() => shown == null);
        if (shown == false)
            yield break;

        characterViewer.SetSkinRotation(Vector3.Zero);
        characterViewer.SetWeaponPose(2, 0);
        characterViewer.SetTutorialShaderKeywords();
        characterViewer.SetRewardTrigger();
        yield return Wait.Seconds(ScrollOnDelay);
        if (!suspendButtonUpdate)
            characterTimeline.PlayRange("scrollon");
    }

    void UpdateButtons()
    {
        var due = GetHasRewardToClaim(out var wait);
        ButtonClose.GetUIButton()!.SetDrawn(!due);
        buttonClaim.GetUIButton()!.SetShown(due);
        buttonWait.GetUIButton()!.SetShown(!due);

        // The long form has seconds at any length.
        if (!due && shownWait.Changes(TimeSpan.FromSeconds(wait.Seconds)))
            buttonWait.SetText(TextManager.Msg("DAILYLOGIN_Claim_Wait", ("<VALUE>", MenuMode_Helpers.FormatTime(wait))));
    }

    void OnClickCard(UIControl control)
    {
        if (cardClaim.GetMetaCard() is { } card)
            ModalFullCardDialog.InvokeAsync(card, bkgndFaderLayer: Layers.User_UIBluescreen);
    }

    void OnClickClaim()
    {
        if (suspendButtonUpdate)
            return;

        suspendButtonUpdate = true;
        UIHelper.ShowServerWaitDialog();
        ProfileManager.Instance.SnapshotCards();
        ProfileManager.Instance.RequestDailyReward(error =>
        {
            UIHelper.DismissServerWaitDialog();
            suspendButtonUpdate = ServerDataManager.Instance.GetErrorType() == ServerDataManager.ServerErrorType.None;
            if (error)
                ServerErrorHandler.ProcessServerError();
            else if (suspendButtonUpdate)
                Reveal();
        });
    }

    void Reveal()
    {
        next?.Stamp();
        UpdateButtons();
        ButtonClose.GetUIButton()!.SetDrawn(false); // the reveal closes it
        characterTimeline.PlayRange("scrolloff");
        List<MetaCard> cards = cardClaimData.GetCommodityValue(out var goods, out var amount)
            ? [new MetaCard { FID = goods, Value = amount }]
            : new RewardCardHelper().GatherRewards(null);
        ModalCardRewardDialog.InvokeAsync_DailyLogin(cards, () =>
        {
            Audio.Post("Hud/Select");
            ShowDialog(false);
        });
    }

    /// <summary>One day's tile.</summary>
    sealed class DailyLoginItem
    {
        readonly SceneObject root;

        public DailyLoginItem(SceneObject root)
        {
            this.root = root;
            Card.Bind(root.Need("UI Small Squad Card"));
            Card.DisableClick();
        }

        public XUIMiniSquadCard Card { get; } = new();

        UIGrid Tick => root.Need<UIGrid>("Grid: Tick");

        public void Stamp()
        {
            Audio.Post("Hud/Star");
            Tick.SetDrawn(true);
            Tick.PopUp(from: 3);
        }

        public void Populate(int day, int nextDay)
        {
            root.Need<UIGrid>("Grid: Next").SetDrawn(day == nextDay);
            Tick.SetDrawn(day < nextDay);

            // A greyed-out card is a black shape, and the player is to see what is worth coming back for.
            root.Need<UIGrid>("Grid: Later").SetDrawn(day > nextDay);
            Card.Populate(ShownCard(day), showRank: true, showATK: true);
            Card.ShowOverlay(
                XUIMiniSquadCard.OverlayType.Black,
                TextManager.Msg("DAILYLOGIN_Item_Day", ("<VALUE>", MenuMode_Helpers.FormatNumber(day + 1))));
        }
    }
}
