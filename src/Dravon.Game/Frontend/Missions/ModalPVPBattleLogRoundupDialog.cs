namespace Dravon;

/// <summary>Tells who has raided the home island while the player was away.</summary>
public sealed class ModalPVPBattleLogRoundupDialog : ModalDialogBase
{
    const string PreferenceKey = "UI_PVPBattleLogRoundup_LastSeen";
    const float ScrollOnDelay = 0.5f, ScrollOffSeconds = 1, PresenterScale = 50;

    /// <summary>When she is half out, the presenter pulls the paper after her.</summary>
    const float PullDelay = 0.2f, PullDistance = -640;

    readonly List<BattleLogItem> logItems = [];
    UIStackPanel uiStackPanel = null!;
    CharacterViewer characterViewer = null!;
    TimelineController characterTimeline = null!;
    SceneObject goBombObject = null!;
    Action<bool>? onComplete;
    Routine? entrance;

    /// <summary>Of the latest raid in the list. More can fall while the dialog is open.</summary>
    DateTime newestShown;

    /// <summary>Null until the player has chosen.</summary>
    bool? showBattleLog;

    /// <summary>Defences up to this time have been shown.</summary>
    static DateTime LastNotifiedTime
    {
        get => PlayerPrefsHelper.ReadDate(PreferenceKey) ?? DateTime.MinValue;
        set => PlayerPrefsHelper.WriteDate(PreferenceKey, value);
    }

    protected override UIElement? ToBeRead => UiDialogRoot;

    public static ModalPVPBattleLogRoundupDialog? FetchDialog() =>
        Fetch<ModalPVPBattleLogRoundupDialog>("UIRoot:PVPBattleLogRoundupDialog");

    public static bool GetHasRecentAttacks() => RecentAttacks().Count > 0;

    /// <param name="onComplete">Hears, exactly once, whether the player wants to see the battle log.</param>
    public static void InvokeAsync(Action<bool> onComplete) => InvokeWhenLoaded("PVP", FetchDialog, dialog =>
    {
        if (dialog != null)
            dialog.InvokeDialog(onComplete);
        else
            onComplete(false);
    });

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public void InvokeDialog(Action<bool> completed)
    {
        MenuMode_PVPBattleLog.PromptToVisit = true;
        if (IsUp)
        {
            completed(false);
            return;
        }

        (onComplete, showBattleLog) = (completed, null);
        MenuMode_PVPBattleLog.DefaultPage = MenuMode_PVPBattleLog.Page.Defence;
        Populate();
        ShowDialog(true, useDarkFader: true);
        entrance = Run(BringOnPresenter());
    }

    public override void DismissDialogI()
    {
        if (!IsOpen)
            return;

        LastNotifiedTime = newestShown;
        ShowDialog(false);
    }

    protected override void BindElements()
    {
        BindButton("Button: BattleLog", _ => Choose(battleLog: true));
        BindCloseButton();
        uiStackPanel = Host.Need<UIStackPanel>("StackPanel");
        characterViewer = Host.Need<CharacterViewer>("CharacterViewer");
        characterTimeline = Host.Need<TimelineController>("Timeline Controller");
        goBombObject = Host.Need("Bomb_Object");
    }

    protected override void OnStep()
    {
        base.OnStep();
        logItems.ForEach(static item => item.Update());
    }

    protected override void OnAndroidBackButton() => Choose(battleLog: false);

    protected override void OnShutDown()
    {
        StopAll();
        characterViewer.Release();
        logItems.Clear();
        uiStackPanel.DestroyChildElements();
        (var completed, onComplete) = (onComplete, null);
        completed?.Invoke(showBattleLog == true);
    }

    static List<MetaBattleLog> RecentAttacks()
    {
        var seen = LastNotifiedTime;
        return BattleLogs.Entries(attacks: false).FindAll(entry => entry.TimeStamp?.Time > seen);
    }

    static void ShowTrophies(UITextBlock text, int trophies)
    {
        text.Text = (trophies > 0 ? "+" : "") + MenuMode_Helpers.FormatNumber(trophies);
        text.FontColour = trophies < 0 ? MenuMode_Helpers.ColourLoss : Colour.White;
    }

    void Populate()
    {
        var attacks = RecentAttacks();
        newestShown = attacks is [{ TimeStamp.Time: var newest }, ..] ? newest : ProfileManager.Instance.GetServerTime();
        if (MenuController.Instance.UiPrefabs?.PrefabBattleLogRoundupItem.Alive is { } template)
            logItems.AddRange(attacks.Select(entry => new BattleLogItem(template.Copy(uiStackPanel.Host), entry)));

        var total = attacks.Sum(entry => entry.WinTrophy2);
        ShowTrophies(Host.Need<UITextBlock>("TextBlock: Total"), total);
        Host.Need<UITextBlock>("TextBlock: Total Prompt").Text =
            TextManager.Msg(total < 0 ? "BATTLELOG_Item_Lost" : "BATTLELOG_Item_Won");
        ShowTakenGoods(attacks);
    }

    /// <summary>Or the counters would have sunk without a word.</summary>
    void ShowTakenGoods(List<MetaBattleLog> attacks)
    {
        var taken = attacks.SelectMany(entry => entry.Loot).ToLookup(goods => goods.Name, goods => goods.Amount);
        Host.Need<UIElement>("StackPanel: Taken").SetShown(taken.Any(amounts => amounts.Sum() > 0));
        foreach (var amounts in taken)
        {
            Host.Need<UIElement>($"StackPanel: {amounts.Key}").SetShown(amounts.Sum() > 0);
            Host.Need<UITextBlock>($"TextBlock: {amounts.Key}").Text =
                $"-{MenuMode_Helpers.FormatNumberToMinimal(amounts.Sum())}";
        }
    }

    Steps BringOnPresenter()
    {
        goBombObject.Active = false;
        Host.Need<UIElement>("Grid: Dialog").Offset = Vector2.Zero;
        characterTimeline.PlayRange("rest", forceUpdate: true);
        yield return Wait.Frame;
        if (MetaConstsManager.MetaConsts.OnboardingDefaultSkins is not [var skin, ..])
            yield break;

        var loaded = false;
        characterViewer.SetSkin(skin, colourSet: null, weaponID: null, _ => loaded = true);
        yield return Wait.While(() => !loaded);
        characterViewer.SetSkinScale(new(PresenterScale));
        characterViewer.SetSkinRotation(Vector3.Zero);
        characterViewer.SetSkinLayer((int)Layers.User_OnboardingChars, recursive: true);
        characterViewer.SetWeaponPose(2, 0);
        characterViewer.SetTutorialShaderKeywords();
        characterViewer.SetTutorialTrigger(left: true);
        characterViewer.SetVisibility(false);

        yield return Wait.Seconds(ScrollOnDelay);
        characterViewer.SetVisibility(true);
        goBombObject.Active = true;
        characterTimeline.PlayRange("scrollon", forceUpdate: true);
        Audio.Post("Hud/Tutorial_CharacterAppear");
    }

    /// <summary>The first choice stands.</summary>
    void Choose(bool battleLog)
    {
        if (showBattleLog != null)
            return;

        showBattleLog = battleLog;
        if (!battleLog)
            characterViewer.SetExitTutorialTrigger();
        Run(ScrollOff());
    }

    Steps ScrollOff()
    {
        entrance?.Stop();
        characterTimeline.PlayRange("scrolloff");
        var paper = Host.Need<UIElement>("Grid: Dialog");
        Tween.Value(paper.Host, 0, PullDistance, ScrollOffSeconds - PullDelay, x => paper.Offset = new(x, 0))
            .Delay(PullDelay).Ease(Ease.InCubic);
        yield return Wait.Seconds(ScrollOffSeconds);
        DismissDialogI();
    }

    sealed class BattleLogItem
    {
        readonly MetaBattleLog entry;
        readonly UITextBlock uiTextBlockTime;
        readonly ShownTime shownTime = new();

        public BattleLogItem(SceneObject row, MetaBattleLog attack)
        {
            (entry, uiTextBlockTime) = (attack, row.Need<UITextBlock>("TextBlock: Time"));
            entry.ShowOpponent(row);
            ShowTrophies(row.Need<UITextBlock>("TextBlock: Trophies"), entry.WinTrophy2);
            Update();
        }

        public void Update()
        {
            if (shownTime.Changes(entry.Age))
                uiTextBlockTime.Text = MenuMode_Helpers.FormatTimeAgo(entry.Age);
        }
    }
}
