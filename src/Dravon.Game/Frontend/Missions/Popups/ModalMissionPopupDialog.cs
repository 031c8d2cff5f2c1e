namespace Dravon;

/// <summary>
/// What an island of the map says when it is tapped: its name, what it yields, and the way to attack it.
/// </summary>
public abstract partial class ModalMissionPopupDialog : ModalDialogBase
{
    static Routine? opening;

    MetaID? remoteProfile;
    DateTime missionCycleTime;
    bool startMissionOnClose, closing;

    /// <summary>The mission was on the map when the popup opened; another screen can show one that is not.</summary>
    bool wasOnMap;

    long shownSecond;

    static ModalMissionPopupDialog() => GameLoop.OnReset(() => opening = null);

    /// <summary>One is on its way, or is open and has not been answered yet.</summary>
    public static bool IsAsking => opening is { Running: true } || FetchDialog().Alive is { IsOpen: true, closing: false };

    public string MissionUID { get; private set; } = "";

    protected static ProfileManager Profile => ProfileManager.Instance;

    protected static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    protected MetaMissionData MissionData { get; private set; } = null!;

    protected MetaMissionStat Stat => Profile.GetMissionStatOrBlank(MissionUID);

    /// <summary>The stage whose cost and demands are shown. Only the player's own can be attacked.</summary>
    protected int MissionViewStage { get; private set; }

    protected MetaStageData ViewedStage => MissionData.Stages[MissionViewStage];

    protected XUIPurchaseButton ButtonAttack { get; } = new() { Border = "Button_Orange" };

    protected UITextBlock UiTextBlockDescription { get; private set; } = null!;

    /// <param name="id">The player whose base is to be tried.</param>
    public static void InvokeAsync(string missionUID, MetaID? id) =>
        opening = MenuController.Instance.StartCoroutine(InvokeAsyncI(missionUID, id));

    /// <summary>The one that shows now.</summary>
    public static ModalMissionPopupDialog? FetchDialog() =>
        SceneObject.All<ModalMissionPopupDialog>(inactive: false).FirstOrDefault();

    /// <summary>The kind that suits the mission.</summary>
    public static ModalMissionPopupDialog? FetchDialog(string missionUID)
    {
        var stage = Profile.GetMissionStatOrBlank(missionUID).Stage;
        var isTest = missionUID == Tunables.MissionUID_pvpBaseTest || missionUID == Tunables.MissionUID_remoteBaseTest;
        var kind = isTest ? "Home"
            : missionUID == Tunables.MissionUID_pvpEnemy ? "PVP"
            : MissionManager.Instance.FindMission(missionUID) switch
            {
                null => null,
                { IsModeCycling: true } => "Cycling",
                { IsModeLadder: true } => "Ladder",
                var single when single.GetStage(stage)?.DisplayReward is [_, ..] => "SingleResource",
                _ => "SingleCard",
            };
        return kind == null ? null : Fetch<ModalMissionPopupDialog>($"UIRoot:MissionPopupDialog{kind}");
    }

    public void InvokeDialog(string missionUID, MetaID? id)
    {
        if (FetchDialog() != null || MissionManager.Instance.FindMission(missionUID) is not { } mission)
            return;

        (MissionUID, MissionData, remoteProfile) = (missionUID, mission, id);
        (missionCycleTime, shownSecond) = (mission.CycleTimeStamp().Time, 0);
        wasOnMap = MissionManager.Instance.IsMissionVisible(missionUID);
        startMissionOnClose = closing = false;
        UIHelper.ShowRoot(UiDialogRoot);

        ResourceBoost = GetResourceBoost(missionUID);
        buttonWatchAd.Populate(ResourceBoost, HasRoomForLoot);
        Populate(Math.Min(Stat.Stage, mission.Stages.Count - 1));
        UpdateClocks();
        ShowDialog(true, useDarkFader: GetUseDarkFader());
    }

    public override HandSpot? SpotFor(Lesson lesson)
    {
        if (lesson.Screen != MenuModes.Archipelago)
            return null;

        var attack = ButtonAttack.GetButton();
        if (UITutorialArrowHelpers.GetFocusOn_Archipelago() == MissionUID)
            return new(attack.GetUIButton(), UITutorialArrow.Position.Below);

        // Who came for a goal would take a hand at the way out for advice against the attack.
        return attack.IsEnabled() || MissionViewStage != Stat.Stage
            ? null
            : new(ButtonClose.GetUIButton(), UITutorialArrow.Position.Above);
    }

    /// <summary>An attack that was ordered still goes on.</summary>
    public void CloseDialogImmediately() => ShowDialog(false, applyContentFade: false);

    protected override void BindElements()
    {
        UiTextBlockDescription = Host.Need<UITextBlock>("TextBlock: Description");
        BindCloseButton("Button: CloseDialog");
        buttonWatchAd = new(BindButton("Button: Ad", OnClickWatchAd));
        ButtonAttack.Bind(Host.Need<UIButton>("Button: Attack"), onClick: null);
    }

    protected override void AddButtonHandlers()
    {
        base.AddButtonHandlers();
        ButtonAttack.AddButtonHandlers();
    }

    protected override void RemoveButtonHandlers()
    {
        base.RemoveButtonHandlers();
        ButtonAttack.RemoveButtonHandlers();
    }

    protected virtual void Populate(int viewStage) => ViewStage(viewStage);

    protected void ViewStage(int viewStage)
    {
        MissionViewStage = viewStage;
        Host.Need<UITextBlock>("TextBlock: Name").Text = TextManager.Msg(MissionData.Name);
        PopulateAttackButton();
    }

    /// <summary>Runs when it opens, and then once a second.</summary>
    protected virtual void UpdateClocks()
    {
    }

    protected virtual bool GetUseDarkFader() => false;

    protected virtual void OnMissionRecycled() => PopulateAttackButton();

    /// <returns>True if the variant will call <see cref="OnFinishedTransitionOut"/> itself.</returns>
    protected virtual bool StartTransitionOut() => false;

    protected virtual void CleanUp()
    {
    }

    protected override void OnStep()
    {
        base.OnStep();
        if (!IsOpen)
            return;

        CheckResourceBoost();
        var second = Profile.GetServerTime().Ticks / TimeSpan.TicksPerSecond;
        if (second == shownSecond)
            return;

        shownSecond = second;
        var onMap = MissionManager.Instance.IsMissionVisible(MissionUID);
        if (wasOnMap && !onMap)
        {
            CloseDialogImmediately();
            return;
        }

        if (MissionData.CycleTimeStamp().Time is var cycle && cycle != missionCycleTime)
        {
            missionCycleTime = cycle;
            OnMissionRecycled();
        }

        UpdateClocks();
    }

    protected override void OnAndroidBackButton() => OnClickClose();

    protected override void OnShutDown()
    {
        CleanUp();
        StartOrderedMission();
    }

    protected override void CloseForExit()
    {
        startMissionOnClose = false;
        base.CloseForExit();
    }

    protected void OnClickClose()
    {
        if (InStartup || InShutdown || closing)
            return;

        CloseDialog();
        MenuMode_Archipelago.ShowLesson(keepsView: true);
    }

    /// <summary>On the map the island is prepared while the popup fades; elsewhere only when it has gone.</summary>
    protected void OnFinishedTransitionOut()
    {
        ShowDialog(false);
        if (MenuController.GetMode() == MenuModes.Archipelago)
            StartOrderedMission();
    }

    static Steps InvokeAsyncI(string missionUID, MetaID? id)
    {
        var screen = MenuController.GetMode();
        yield return Wait.For(MenuController.Instance.EnsureGroupLoaded("MissionDialogs"));

        List<Action<ServerResponseDel>> requests = [];
        if (missionUID == Tunables.MissionUID_remoteBaseTest)
            requests.Add(done => Profile.RequestPeekProfile(id ?? MetaID.None, done));
        if (MissionManager.Instance.FindMission(missionUID) is { IsModeLadder: true } ladder)
        {
            requests.Add(CartelDataManager.Instance.CachePlayerCartelMembers);
            if (ladder.IsCartelMission())
                requests.Add(done => Profile.RequestMissionData([missionUID], done));
        }

        yield return Wait.For(MenuMode_Helpers.AskInTurn(
            requests, () => MenuController.GetMode() == screen,
            () => FetchDialog(missionUID).Alive?.InvokeDialog(missionUID, id)));
    }

    void OnClickAttack(UIControl control)
    {
        if (closing || !IsOpen
            || (MenuController.GetMode() == MenuModes.Archipelago
                && !SquadBuilderHelper.CheckBarrackIsOkayForMission(MissionUID)))
            return;

        startMissionOnClose = true;
        CloseDialog();
    }

    void CloseDialog()
    {
        closing = true;
        RemoveButtonHandlers();
        if (!StartTransitionOut())
            OnFinishedTransitionOut();
    }

    void StartOrderedMission()
    {
        if (!startMissionOnClose)
            return;

        startMissionOnClose = false;
        SquadBuilderHelper.TransitionToSquadBuilderOrStart(MissionUID, remoteID: remoteProfile);
    }
}
