/*
 * Shows a mission's stages with their rewards, requirements and, for a boss with health, the state
 * of the fight. Populate fills the panel for the viewed stage at once and, where there are several
 * stages, starts BuildLadder, which adds a row per frame, scrolls to the viewed stage and slides
 * the ladder in. A click on a row comes back through OnClickStage, which renews rewards,
 * requirements and highlights together. OnStep drives the slide. On the way out the building is
 * stopped before the ladder leaves, and CleanUp empties the row list so that a later Populate
 * starts from none.
 */
namespace Dravon;

/// <summary>The popup of a ladder or a cartel's boss. The stages stand beside it, the first at the foot.</summary>
public sealed partial class ModalMissionPopupDialogLadder : ModalMissionPopupDialog
{
    const float SlideSeconds = 0.5f, OffScreenOffset = 300;
    const float WidthAlone = 584, WidthBesideLadder = 456, HeaderMargins = 80;

    /// <summary>
    /// The rows are made only after the popup has come in, and one in a step, so that nothing stutters.
    /// </summary>
    const float BuildDelay = 0.5f;

    /// <summary>
    /// Rows are added from stage 0 upwards, so the index is the stage. Until BuildLadder ends the
    /// list holds just the lower stages, and loops over it reach the rows made so far.
    /// </summary>
    readonly List<UILadderVerticalItem> stageItemList = [];
    readonly XUIElementTransitionHelper ladderTransition = new();
    UIRewardSection uiRewardSection = null!;
    UIRaidBossSection uiRaidBossSection = null!;
    RequirementList uiRequirementsSection = null!;
    UIStackPanel uiStackPanel = null!;
    UIScrollViewer uiScrollViewer = null!;
    Routine? building;

    protected override void BindElements()
    {
        base.BindElements();
        (uiStackPanel, uiScrollViewer) =
            (Host.Need<UIStackPanel>("StackPanel"), Host.Need<UIScrollViewer>("ScrollViewer"));
        BindButton("Button: Ladder Top", _ => OnClickClose(), XUIButton.StateType.Unknown);
        uiRewardSection = new(Host);
        uiRaidBossSection = new(Host.Need<UIElement>("Section: Raid Boss"));
        uiRequirementsSection = new(Host.Need("Grid: SquadRequirements"), "Grid: SquadReq_");

        ladderTransition.Add(new(
            uiScrollViewer, XUIElementTransitionHelper.Orientation.Horizontal, SlideSeconds,
            OffScreenOffset, 0, OnFinishedTransitionOut, 0, 0, ShowCartelMemberStages, null,
            EasingFunctions.EaseType.CircEaseIn, EasingFunctions.EaseType.CircEaseOut));
        // The ladder starts out of sight and is called in at the end of BuildLadder. With a single
        // stage that never runs, so it stays there.
        ladderTransition.SetOffScreen();
    }

    protected override void RemoveButtonHandlers()
    {
        base.RemoveButtonHandlers();
        // Rows hold handlers of their own besides the popup's buttons. This reaches them while
        // they are in the list, so it has to come before CleanUp clears it.
        stageItemList.ForEach(row => row.RemoveEventHandlers());
    }

    protected override void Populate(int viewStage)
    {
        ShowDescription();
        if (MissionData.IsRaidMissionBossHealth)
            HideAdvert();

        OnClickStage(viewStage);
        // A lone stage has no ladder: the dialog is centred, 584 wide with a header of 504.
        // Otherwise it keeps to the left at 456, with a header of 376, and leaves room for the
        // rows.
        var alone = MissionData.Stages.Count == 1;
        var dialog = Host.Need<UIElement>("Grid: Dialog");
        (dialog.Width, dialog.HorizontalAlignment) = alone
            ? (WidthAlone, UIElement.HorizontalAlignmentType.Center)
            : (WidthBesideLadder, UIElement.HorizontalAlignmentType.Left);
        Host.Need<UIElement>("Border: Header").Width = dialog.Width - HeaderMargins;
        if (!alone)
            building = Run(BuildLadder());
    }

    protected override void OnStep()
    {
        base.OnStep();
        ladderTransition.Update();
    }

    protected override bool GetUseDarkFader() => true;

    protected override void UpdateClocks() => uiRaidBossSection.Show(MissionData, Stat);

    /// <summary>The player stands at the foot of the ladder again.</summary>
    protected override void OnMissionRecycled()
    {
        ShowDescription();
        OnClickStage(Stat.Stage);
        // The rows are kept and told the new standing. Those not made yet get it from BuildLadder,
        // which reads Stat afresh for each row.
        stageItemList.ForEach(ShowRow);
    }

    /// <summary>
    /// For a boss with health the base's reaction is left out, in step with Populate, which hides
    /// the advert for it. The rewards are renewed in both cases.
    /// </summary>
    protected override void OnResourceBoostChange()
    {
        if (!MissionData.IsRaidMissionBossHealth)
            base.OnResourceBoostChange();

        uiRewardSection.RepopulateForResourceBoost();
    }

    protected override bool StartTransitionOut()
    {
        // Stopped first, because a routine still at work would end by calling the ladder back on
        // screen while the popup leaves.
        Stop(building);
        ladderTransition.TransitionOffScreen();
        return true;
    }

    protected override void CleanUp()
    {
        // Routines end before the rows go, so that BuildLadder cannot add a row to the list once
        // it is cleared.
        StopAll();
        stageItemList.ForEach(row => row.CleanUp());
        stageItemList.Clear();
        uiRewardSection.CleanUp();
        ladderTransition.SetOffScreen();
    }

    /// <summary>
    /// A defeated boss's text comes first, then the mission's own, then the general one. A mission
    /// named Reef has its own if the message Reef_Description exists.
    /// </summary>
    void ShowDescription()
    {
        var own = MissionData.Name + "_Description";
        UiTextBlockDescription.Text = TextManager.Msg(
            MissionData.IsBossDefeated(Stat) ? "MODALMISSIONDIALOG_RaidBoss_Beaten"
            : TextManager.GetHasMessage(own) ? own
            : "MISSIONPOPUP_PVELadder_Desc");
    }

    void OnClickStage(int stageIndex)
    {
        // Comes first because the lines below read ViewedStage. Cards are shown just for a stage
        // that names no DisplayReward.
        ViewStage(stageIndex);
        uiRewardSection.Populate(
            MissionData, stageIndex, showResources: !MissionData.IsRaidMissionBossHealth,
            showCards: ViewedStage.DisplayReward.Length == 0);
        ShowRequirements();
        stageItemList.ForEach(row => row.ShowHighlight(row.StageIndex == stageIndex));
    }

    void ShowRequirements()
    {
        List<(string, bool)> lines = [];
        if (MissionData.IsRaidMissionBossHealth)
            lines.Add((TextManager.Msg("MODALMISSIONDIALOG_RaidBoss_Requirements"),
                MissionData.JoinedInTime(RaidBossRules.OwnMembership)));

        var requirements = new MissionRequirementSet(ViewedStage.SquadReq);
        lines.AddRange(requirements.GetCurrentState_Profile());
        // The first barrack in the list is the squad that is judged. With an empty list the
        // squad's lines are left out and the profile's remain.
        if (BarrackCardDefinition.BuildBarrackList() is [var (barrack, _), ..])
            lines.AddRange(requirements.GetCurrentState_Barrack(MissionRequirementSet.SquadCards(barrack?.IID)));

        uiRequirementsSection.Show(lines);
    }

    Steps BuildLadder()
    {
        yield return Wait.Seconds(BuildDelay);
        for (var stage = 0; stage < MissionData.Stages.Count; stage++)
        {
            stageItemList.Add(new(MissionData, stage, OnClickStage, uiStackPanel));
            ShowRow(stageItemList[^1]);
            yield return Wait.Frame;
        }

        // The scroll needs the finished rows for its measures, and it is done before the slide so
        // that the jump is not seen.
        ScrollToViewedStage();
        ladderTransition.TransitionOnScreen();
    }

    void ShowRow(UILadderVerticalItem row) => row.ShowFor(Stat.Stage, MissionData.IsBossDefeated(Stat));

    /// <summary>The room above the top row lets that row reach the middle too.</summary>
    void ScrollToViewedStage()
    {
        // Forces a layout so that the sizes read next include the new rows. The second call does
        // the same once the spacer has its height, before the scroller is moved.
        UiDialogRoot.ForceUpdate();
        var (view, row) = (uiScrollViewer.RenderSize.Height, uiStackPanel.Children[1].DesiredSize.Height);
        // Child 0 is the spacer and child 1 a row. Measured sizes are divided by the scalar to get
        // the units that Height is set in: a view of 600, a row of 100 and a scalar of 2 give 125.
        uiStackPanel.Children[0].Height = (view - row) / 2 / UIManager.DefinitionScalar;
        UiDialogRoot.ForceUpdate();

        // The last stage is at the top, so the distance is counted down from there, with rows
        // taken as equally high. Of 10 stages, stage 7 lies 2 rows down and stage 9 none.
        var place = Vector3.Down * row * (stageItemList.Count - 1 - MissionViewStage);
        uiScrollViewer.SetTargetPosition(place, immediate: true);
        uiScrollViewer.SetFocusPosition(uiScrollViewer.ClampPos(place));
    }

    /// <summary>How the cartel's fight with the boss stands, or why the player cannot join it yet.</summary>
    sealed class UIRaidBossSection(UIElement uiBase)
    {
        const float SinkDelay = 0.6f, SinkSeconds = 1;

        /// <summary>The boss's health when the player last looked. What the cartel has done since is seen to come off.</summary>
        static int lastHealth;

        /// <summary>
        /// The remembered health outlives the popup, so a reset of the game clears it. From 0, a
        /// boss with health left is drawn at once, without sinking.
        /// </summary>
        static UIRaidBossSection() => GameLoop.OnReset(() => lastHealth = 0);

        public void Show(MetaMissionData mission, MetaMissionStat stat)
        {
            uiBase.SetShown(mission.IsRaidMissionBossHealth);
            if (!mission.IsRaidMissionBossHealth)
                return;

            var playable = mission.JoinedInTime(RaidBossRules.OwnMembership);
            uiBase.Host.Need<UIElement>("Grid: Blocked").SetShown(!playable);
            uiBase.Host.Need<UIElement>("Grid: Playable").SetShown(playable);

            Write("TextBlock: Time Remaining", MenuMode_Helpers.FormatTimeShort(mission.CycleTimeLeft()));
            Write("TextBlock", mission.TellJoinedTooLate());

            var attacks = mission.AttacksLeft(stat);
            Write("TextBlock: Your Attacks To Go", attacks is var (own, _) ? MenuMode_Helpers.FormatNumber(own) : "-");
            Write(
                "TextBlock: Cartel Attacks To Go", attacks is var (_, all) ? MenuMode_Helpers.FormatNumber(all) : "-");

            // A dash would read as "none left", and these attacks are free to make.
            foreach (var row in (ReadOnlySpan<string>)["Your", "Cartel"])
            {
                uiBase.Host.Need<UIElement>($"TextBlock: {row} Attacks").SetShown(attacks != null);
                uiBase.Host.Need<UIElement>($"TextBlock: {row} Attacks To Go").SetShown(attacks != null);
            }

            // A missing stage counts as no health. A defeated boss is shown at 0 whatever damage
            // the stage has on record.
            var full = mission.GetStage(stat.Stage)?.BossHealth ?? 0;
            var health = mission.IsBossDefeated(stat) ? 0 : full - stat.BossDamage;
            if (health < lastHealth)
            {
                // With 900 remembered and 700 now, the bar is first drawn at 900, waits 0.6
                // seconds and then sinks to 700 within one second.
                ShowHealth(lastHealth, full);
                Tween.Value(uiBase.Host, lastHealth, health, SinkSeconds, left => ShowHealth((int)left, full))
                    .Delay(SinkDelay).Ease(Ease.InOutCubic);
            }
            else if (!Tween.AnyOn(uiBase.Host))
            {
                // Skipped while the bar sinks. By then lastHealth equals health, so a further call
                // would otherwise make the bar jump to its end.
                ShowHealth(health, full);
            }

            // Stored at once and not when the tween ends, or the next call would see the same loss
            // and start the sinking again.
            lastHealth = health;
        }

        void ShowHealth(int health, int full)
        {
            // No full health gives an empty bar instead of a division by zero, and the clamp keeps
            // the share within the bar.
            var share = full < 1 ? 0 : Math.Clamp((double)health / full, 0, 1);
            uiBase.Host.Need<UIImage>("Image: ProgressBar").FillAmount = (float)share;
            Write("TextBlock: ProgressBar", MenuMode_Helpers.FormatNumber(health));
            // Rounded up, so that a living boss does not read as 0 percent: 1 of 1000 is a share
            // of 0.001 and shows as 1.
            Write("TextBlock: Progress", TextManager.Msg(
                "MODALMISSIONDIALOG_RaidBoss_BossHealthRemaining",
                ("<VALUE>", MenuMode_Helpers.FormatNumber((int)Math.Ceiling(share * 100)))));
        }

        void Write(string name, string text) => uiBase.Host.Need<UITextBlock>(name).Text = text;
    }
}
