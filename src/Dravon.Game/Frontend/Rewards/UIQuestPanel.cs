using System.Text.RegularExpressions;

namespace Dravon;

/// <summary>The current quest on the home screen. A tap leads to where it is done, or collects it.</summary>
public sealed partial class UIQuestPanel : MonoSingleton<UIQuestPanel>
{
    /// <summary>A quest that is done shows its description for so long, then that it is done, and so on.</summary>
    const float TextSeconds = 3;

    /// <summary>Until the sign that a quest is done covers the panel, which then shows the next one.</summary>
    const float CoverSeconds = 0.15f;

    static readonly string[] PlainGoods =
        [Commodities.Gem, Commodities.Gold, Commodities.Oil, Commodities.Elixir, .. Commodities.Medals];

    static readonly string[] HelperKinds = ["MUID", "BULD", "BUPG", "MODE"];

    readonly XUIMiniSquadCard miniCard = new();
    readonly XUIButton button = new();
    UIButton uiPanel = null!;
    UITextBlock uiTextBlockDescription = null!;
    NotificationIcon notifyIcon = null!;
    SceneObject goEffectRoot = null!;
    QuestItem? activeQuest;
    bool activeQuestCriteriaMet;
    CardsWatch cards;
    string activeQuestDescription = "", completeText = "";
    double populateTime;

    [GeneratedRegex("<([^>]*)>(?:/([0-9]+))?")]
    static partial Regex Gaps { get; }

    static ProfileManager Profile => ProfileManager.Instance;

    public static void PopulateS() => Instance.Alive?.Populate();

    /// <summary>Alone, they fly to their counter. Medals that came instead of a member are revealed as such.</summary>
    public static bool NeedNoReveal(MetaCard goods) => PlainGoods.Contains(goods.FID) && goods.AssignedFIDs == null;

    /// <summary>Fills each "&lt;name&gt;" with its value, or with 0. One with a goal, as in "&lt;name&gt;/3", stops there.</summary>
    public static string FillIn(string text, Dictionary<string, int> values) => Gaps.Replace(text, gap =>
    {
        var (value, goal) = (values.GetValueOrDefault(gap.Groups[1].Value), gap.Groups[2]);
        return goal.Success
            ? $"{MenuMode_Helpers.FormatNumber(Math.Min(value, int.Parse(goal.ValueSpan)))}/{goal.Value}"
            : MenuMode_Helpers.FormatNumber(value);
    });

    /// <summary>Has the server pay for a quest, behind the wait dialog. A failure is shown to the player.</summary>
    public static Steps RequestReward(string questUID, ServerWait reply)
    {
        UIHelper.ShowServerWaitDialog();
        Profile.SnapshotCards();
        Profile.RequestQuestFinish(questUID, reply.Done);
        yield return reply;

        UIHelper.DismissServerWaitDialog();
        if (reply.Failed)
            ServerErrorHandler.ProcessServerError();
    }

    public UIButton? GetButton() => button.GetUIButton();

    public void Populate()
    {
        if (!QuestManager.IsIntroduced && !Lesson.Quests.IsCurrent)
            return;

        miniCard.CleanUp();
        (activeQuest, populateTime) = (QuestManager.Instance.FindCurrentQuest(), Clock.Now);
        uiPanel.SetDrawn(activeQuest != null);
        if (activeQuest == null)
            return;

        Evaluate(activeQuest);
        ShowReward(activeQuest.Reward.FirstOrDefault());
    }

    protected override void OnCreated()
    {
        uiPanel = Get<UIButton>()!;
        uiPanel.SetDrawn(false);
        button.Bind(uiPanel, OnClickPanel, XUIButton.StateType.AnimateSize);
        notifyIcon = new(Host.Need<UIElement>("UI BottomStrip Notification Icon"));
        uiTextBlockDescription = Host.Need<UITextBlock>("Text:Quest");
        miniCard.Bind(Host.Need("UI Small Squad Card"));
        goEffectRoot = Host.Need("EffectRoot");
    }

    protected override void OnEnabled()
    {
        button.InstallEventHandlers();
        Populate();
    }

    protected override void OnDisabled()
    {
        button.RemoveEventHandlers();
        miniCard.CleanUp();
        Helper.DestroyAllChildren(goEffectRoot);
    }

    protected override void OnStep()
    {
        if (activeQuest == null)
            return;

        if (cards.Changes())
            FollowCards(activeQuest);
        else if (activeQuestCriteriaMet)
            ShowDescription();
    }

    static string TipKey(QuestItem quest) => $"TOOLTIP_Quest_{quest.UID}";

    static bool GetHasValidHelper(QuestItem quest) => quest.Helper is [var helper, ..]
        ? Array.Exists(HelperKinds, kind => helper.HasPrefix(kind))
        : TextManager.GetHasMessage(TipKey(quest));

    static void Follow(string helper)
    {
        switch (helper.Split(':'))
        {
            case ["MUID", var mission]:
                MenuMode_Archipelago.Open(new Destination.Island(mission));
                break;
            case ["BULD", var type, var baseID]:
                (MenuMode_MainMenu.FocusOnBuildingType, MenuMode_MainMenu.FocusOnBuildingBaseID) = (type, baseID);
                GoTo(MenuModes.MainMenu);
                break;
            case ["BUPG", var baseID]:
                MenuMode_MainMenu.FocusOnUpgradeBaseID = baseID;
                GoTo(MenuModes.MainMenu);
                break;
            case ["MODE", "Map"]:
                GoTo(MenuModes.Archipelago);
                break;
            case ["MODE", "Clouds"]:
                MenuMode_Archipelago.Open(new Destination.NextCloud());
                break;
            case ["MODE", "Carrier"]:
                MenuMode_Archipelago.Open(new Destination.Rivals());
                break;
            case ["MODE", "Squad"]
                when MenuMode_Helpers.GetHeroLevel() >= MetaConstsManager.MetaConsts.MinLevelForSquadMode:
                GoTo(MenuModes.Squad);
                break;
            case ["MODE", "Cartel"]:
                ModalLeftStripDialog.ShowChatWindow(ChatWindow.ActiveTab.Cartel);
                break;
        }
    }

    static void GoTo(MenuModes mode)
    {
        if (MenuController.GetMode() != mode)
            MenuController.TransitionToMode(mode);
    }

    static void ProcessTutorials(QuestItem collected)
    {
        if (Lesson.Quests.IsCurrent)
            TutorialDialog.DoQuests2();
        else if (Lesson.PushRequests is { IsDue: true, Step.Criteria: [var first, ..] }
            && first == collected.Criteria)
            TutorialDialog.DoPushRequests();
    }

    /// <summary>Another may have come before it. After a reward, the next waits for the celebration.</summary>
    void FollowCards(QuestItem quest)
    {
        var quests = QuestManager.Instance;
        if (quests.FindCurrentQuest() == quest || quests.QuestCollected(quest.UID))
            Evaluate(quest);
        else
            Populate();
    }

    void Evaluate(QuestItem quest)
    {
        activeQuestCriteriaMet = quest.CriteriaMet();
        notifyIcon.Update(activeQuestCriteriaMet);
        button.EnableButton(activeQuestCriteriaMet || GetHasValidHelper(quest));
        miniCard.DisableClick();
        if (activeQuestCriteriaMet)
        {
            miniCard.EnableClick(OnClickPanel);
        }
        else
        {
            miniCard.EnabledPreviewOnClick();
            miniCard.EnabledPreviewOnPressureTouch();
        }

        activeQuestDescription = FillIn(TextManager.Msg($"QUEST_Desc_{quest.UID}"), Profile.GetExpressionMapData());
        completeText = TextManager.Msg("QUEST_Complete");
        ShowDescription();
    }

    void ShowDescription() => uiTextBlockDescription.Text =
        activeQuestCriteriaMet && (Clock.Now - populateTime) % (2 * TextSeconds) >= TextSeconds
            ? completeText
            : activeQuestDescription;

    void ShowReward(string? id)
    {
        var reward = id == null ? null : new FriendlyIDData(id);
        var (commodity, amount) = ("", 0);
        var isGoods = reward?.GetCommodityValue(out commodity, out amount) ?? false;
        Host.Need<UIElement>("Grid: Commodity Reward").SetDrawn(isGoods);
        miniCard.GetUIElement().Alive?.SetDrawn(reward != null && !isGoods);
        if (isGoods)
        {
            Host.Need<UIImage>("Image:Commodity").AtlasSprite = commodity;
            Host.Need<UITextBlock>("Text:Amount").Text = MenuMode_Helpers.FormatNumber(amount);
        }
        else if (MetaGachaManager.FindGachaItem(id ?? "") != null)
        {
            miniCard.PopulateAsMystery();
        }
        else if (reward != null)
        {
            miniCard.Populate(reward, prestigeLevel: 0, generalStar: 0);
        }
    }

    void OnClickPanel(UIControl control)
    {
        if (activeQuest is not { } quest)
            return;

        if (activeQuestCriteriaMet)
            MenuController.Instance.StartCoroutine(CollectQuestAsyncI(quest));
        else if (quest.Helper is [var helper, ..])
            Follow(helper);
        else if (TextManager.GetHasMessage(TipKey(quest)))
            ModalToolTipDialog.ShowTip(
                uiPanel, TextManager.Msg(TipKey(quest)), ModalToolTipDialog.HorizontalLayout.Centre);
    }

    Steps CollectQuestAsyncI(QuestItem quest)
    {
        var reply = new ServerWait();
        yield return Wait.For(RequestReward(quest.UID, reply));
        if (!reply.Failed && QuestManager.Instance.QuestCollected(quest.UID) && this != null)
            yield return Wait.For(Celebrate(quest));
    }

    Steps Celebrate(QuestItem quest)
    {
        QuestManager.Instance.TryUnlockQuestAchievement(quest);
        Host.Need<TimelineController>("Timeline Controller").PlayRange("QuestCompleteON");
        activeQuest = null;

        var cards = new RewardCardHelper().GatherRewards(Commodities.Medals);
        if (cards.Count == 0)
        {
            yield return Wait.Seconds(CoverSeconds);
            PopulateS();
        }
        else if (cards is [var goods] && NeedNoReveal(goods))
        {
            MenuMode_Helpers.PlayEffectCollect(
                goods.Value, goods.FID, goEffectRoot, simple: false, effect: null, Layers.User_QORUI);
            yield return Wait.Seconds(CoverSeconds);
            PopulateS();
            ProcessTutorials(quest);
        }
        else
        {
            ModalCardRewardDialog.InvokeAsync_Quest(cards, () =>
            {
                PopulateS();
                ProcessTutorials(quest);
            });
        }
    }
}
