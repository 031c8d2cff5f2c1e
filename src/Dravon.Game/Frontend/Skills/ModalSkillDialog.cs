namespace Dravon;

/// <summary>One skill, and the button that ranks it up. Ranks are gathered here and sent as one command.</summary>
public sealed class ModalSkillDialog : ModalDialogBase
{
    const int Prompts = 4;
    const float LeastEffectSeconds = 1;

    readonly XUIPurchaseButton buttonSpend = new();
    MenuMode_Attributes.SkillSet skillSet = null!;
    MenuMode_Attributes.SkillChartCard skillCard = null!, chartCard = null!;
    AttributeLayoutManager.Item layoutItem = null!;
    TimelineController timelineRanked = null!, timelineMasteredEffect = null!;
    UIButton buttonDismissEffect = null!;
    Action? onClose;
    int pendingLevelCount, pendingCost;
    double effectStart;

    /// <summary>The rank that the pending ones have reached.</summary>
    AttributeCardDefinition? pendingRank;

    static ProfileManager Profile => ProfileManager.Instance;

    int PointsLeft => Profile.Commodity(Commodities.Hero) - pendingCost;

    AttributeCardDefinition ShownRank => pendingRank ?? layoutItem.GetCardDef(orBaseCard: true)!;

    public static ModalSkillDialog? FetchDialog() => Fetch<ModalSkillDialog>("UIRoot:SkillDialog");

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <param name="chartCard">The skill where the player has clicked it. The chart stays in sight, and counts along.</param>
    public void InvokeDialog(
        MenuMode_Attributes.SkillSet skillSet, MenuMode_Attributes.SkillChartCard chartCard, Action? onClose)
    {
        if (chartCard.LayoutItem.GetCardDef(orBaseCard: true) == null || IsUp)
            return;

        (this.skillSet, this.chartCard, layoutItem, this.onClose) = (skillSet, chartCard, chartCard.LayoutItem, onClose);
        buttonDismissEffect.SetShown(false);
        SetText("TextBlock:Title", AttributeCardDefinition.GetCardName(layoutItem.FriendlyID));
        SetText("TextBlock: Desc", AttributeCardDefinition.GetCardDescription(layoutItem.FriendlyID));
        skillCard.Populate(layoutItem);
        PopulateDynamicSkillDetails();
        ShowDialog(true);
    }

    /// <summary>Stays open if the pending ranks cannot be sent.</summary>
    public override void DismissDialogI() => CommitLevelUps(() => ShowDialog(false));

    protected override void BindElements()
    {
        skillCard = new(Host.Need<UIElement>("UI Attribute Chart Card"), onClick: null);
        BindCloseButton();
        buttonSpend.Bind(Host.Need<UIButton>("UI Purchase Button"), _ => OnClickSpend());
        Buttons.Add(buttonSpend.GetButton());
        timelineRanked = Host.Need<TimelineController>("Grid: Ranked");
        timelineMasteredEffect = Host.Need<TimelineController>("PF_HUD_MasteredEffect");
        timelineMasteredEffect.EventCallback = MasteredEffectTimelineEventCallback;
        buttonDismissEffect = Host.Need<UIButton>("Button: Dismiss Effect");
        buttonDismissEffect.OnClickEvent += OnClickDismissEffect;
    }

    /// <summary>The window may be closing, and the ranks that were bought are meant.</summary>
    protected override void OnAppPause(bool paused)
    {
        if (paused)
            CommitLevelUps(null);
    }

    protected override void CloseForExit()
    {
        CommitLevelUps(null);
        ShowDialog(false);
    }

    protected override void OnShutDown()
    {
        skillSet.UpdateForPointsSpent();
        skillCard.CleanUp();
        timelineMasteredEffect.Host.Active = false;
        Host.Need<UIElement>("Grid: Mastered").SetDrawn(false);
        onClose?.Invoke();
    }

    static AttributeCardDefinition? Next(AttributeCardDefinition rank) =>
        CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(rank.LevelUpID);

    static string GetBoostText(AttributeCardDefinition? rank) => rank?.BuffValues is [var boost, ..]
        ? MenuMode_Helpers.FormatPercentage(boost)
        : "0";

    static IEnumerable<string> UnlockLines(AttributeCardDefinition rank) =>
        from requirement in rank.MissingForCreation(ProfileManager.Instance.Rules)
        let parts = requirement.Split('_')
        where parts.Length >= 2
        select parts[0] == "heroLevel"
            ? TextManager.Msg("SKILLDIALOG_UnlockCaptain", ("<LEVEL>", parts[1]))
            : TextManager.Msg(
                "SKILLDIALOG_Unlock", ("<CARD>", AttributeCardDefinition.GetCardName(parts[0])), ("<LEVEL>", parts[1]));

    void SetText(string element, string text) => Host.Need<UITextBlock>(element).Text = text;

    void PopulateDynamicSkillDetails()
    {
        var rank = ShownRank;
        skillCard.Refresh(pendingLevelCount);
        chartCard.Refresh(pendingLevelCount);
        skillSet.PendingPoints = pendingCost;
        SetText("TextBlock: This Rank", TextManager.Msg("SKILLDIALOG_ThisRank", ("<VALUE>", GetBoostText(rank))));
        if (rank.LevelUpCost is [var price, ..])
        {
            SetText(
                "TextBlock: Next Rank", TextManager.Msg("SKILLDIALOG_NextRank", ("<VALUE>", GetBoostText(Next(rank)))));
            buttonSpend.PopulateForCommodity(price, TextManager.Msg("SKILLDIALOG_ButtonText_RankUp"));
            buttonSpend.EnableButton(PointsLeft >= buttonSpend.GetValue());
            buttonSpend.SetDisabledClickHandler(_ => ShowPopupNotEnoughResources());
        }
        else
        {
            SetText("TextBlock: Next Rank", TextManager.Msg("SKILLDIALOG_AtMaxRank"));
            SwitchOffSpending("SKILLDIALOG_ButtonText_MaxRank");
        }

        string[] lines = layoutItem.IsUnlocked ? [] : [.. UnlockLines(rank)];
        for (var i = 0; i < Prompts; i++)
        {
            var prompt = Host.Need<UITextBlock>($"TextBlock: Prompt{i + 1}");
            prompt.Text = lines.ElementAtOrDefault(i) ?? "";
            prompt.SetShown(i < lines.Length);
        }

        SetText("TextBlock: Hero points", MenuMode_Helpers.FormatNumber(PointsLeft));
        Host.Need<UIElement>("Grid: Hero points").SetShown(layoutItem.IsUnlocked);
        if (!layoutItem.IsUnlocked)
            SwitchOffSpending("SKILLDIALOG_ButtonText_Locked");
    }

    void SwitchOffSpending(string textKey)
    {
        buttonSpend.EnableButton(false, autoColourText: false);
        buttonSpend.PopulateForText(TextManager.Msg(textKey));
        buttonSpend.SetDisabledClickHandler(null);
    }

    void OnClickSpend()
    {
        var price = buttonSpend.GetValue();
        if (Next(ShownRank) is not { } next)
        {
            Audio.Post("Hud/Skill_RankUp");
            CommitLevelUps(null);
            return;
        }

        if (PointsLeft < price)
        {
            CommitLevelUps(() =>
            {
                PopulateDynamicSkillDetails();
                Audio.Post("Hud/InsufficientFunds");
                ShowPopupNotEnoughResources();
            });
            return;
        }

        Audio.Post("Hud/Skill_RankUp");
        (pendingRank, pendingCost, pendingLevelCount) = (next, pendingCost + price, pendingLevelCount + 1);
        PopulateDynamicSkillDetails();
        timelineRanked.Host.Active = true;
        timelineRanked.PlayRange("Up");
        if (string.IsNullOrEmpty(next.LevelUpID))
        {
            CommitLevelUps(() =>
            {
                if (ShownRank == next)
                    StartMasteredEffect();
            });
        }
    }

    /// <param name="onComplete">Does not run after an error.</param>
    void CommitLevelUps(Action? onComplete)
    {
        var ranks = pendingLevelCount;
        (pendingRank, pendingCost, pendingLevelCount) = (null, 0, 0);
        if (ranks == 0 || layoutItem.GetCard() is not { } skill)
        {
            onComplete?.Invoke();
            return;
        }

        MenuMode_Helpers.SendBehindWait(
            OnAnswer, done => Profile.RequestLevelUp(skill.IID, ranks, immediate: true, done));

        void OnAnswer(bool error)
        {
            if (this == null)
                return;

            // Whatever the answer: the dialog must show what the server has kept.
            skillSet.UpdateForPointsSpent();
            if (IsOpen)
                PopulateDynamicSkillDetails();
            if (error)
            {
                ServerErrorHandler.ProcessServerError();
                return;
            }

            onComplete?.Invoke();
            Lesson.HeroPoints.Learn();
        }
    }

    void ShowPopupNotEnoughResources() =>
        XUIPurchaseButton.TellOfLack(
            Commodities.Hero, PointsLeft, buttonSpend.GetValue(), null);

    void StartMasteredEffect()
    {
        effectStart = Clock.Now;
        buttonDismissEffect.SetShown(true);
        Host.Need<UIElement>("Grid: Mastered").SetDrawn(true);
        timelineMasteredEffect.Host.Active = true;
        timelineMasteredEffect.PlayRange("Start", forceUpdate: true);
    }

    void OnClickDismissEffect(UIControl control)
    {
        if (Clock.Now - effectStart < LeastEffectSeconds)
            return;

        timelineMasteredEffect.PlayRange("End");
        Audio.Post("Hud/Select");
        buttonDismissEffect.SetShown(false);
    }

    TimelineEventCallbackData.ReturnType MasteredEffectTimelineEventCallback(TimelineEventCallbackData data)
    {
        if (data.EventType == TimelineEvent.EventTypes.OnEnable && data.TimelineEvent.Alive?.Host.Name == "Event: End")
        {
            buttonDismissEffect.SetShown(false);
            DismissDialogI();
        }

        return TimelineEventCallbackData.ReturnType.Continue;
    }
}
