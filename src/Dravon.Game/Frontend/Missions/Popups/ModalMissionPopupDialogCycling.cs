namespace Dravon;

/// <summary>
/// The popup of an island that has another mission every day. A strip shows the week, today in its middle, with one
/// prize of each day; below are all among which today's will be.
/// </summary>
public sealed class ModalMissionPopupDialogCycling : ModalMissionPopupDialog
{
    static readonly Colour TextGreyColor = Colour.FromBytes(255, 255, 255, 160);

    readonly List<XUIMiniSquadCard> stageCards = [];
    UIStackPanel uiStackPanel = null!;
    UIRewardSection uiRewardSection = null!;

    protected override void BindElements()
    {
        base.BindElements();
        uiStackPanel = Host.Need<UIStackPanel>("StackPanel");
        uiRewardSection = new(Host);
    }

    protected override void Populate(int viewStage)
    {
        base.Populate(viewStage);
        UiTextBlockDescription.Text = TextManager.Msg(MissionData.Name + "_Description");
        uiRewardSection.Populate(MissionData, viewStage, showResources: true, showCards: true);

        var days = MissionManager.Instance.GetCyclingMissionUIDs(MissionData.HashGroup);
        var (count, today) = (days.Count, days.IndexOf(MissionUID));
        for (var ahead = -(count / 2); ahead < count - count / 2; ahead++)
        {
            if (MissionManager.Instance.FindMission(days[(today + ahead + count) % count]) is { } mission)
                AddDay(mission, ahead);
        }

        if (count > 0)
            CentreOn(count / 2);
    }

    protected override void UpdateClocks() => Host.Need<UITextBlock>("TextBlock: Time Prompt").Text = TextManager.Msg(
        "MODALMISSIONDIALOG_Daily_TimePrompt",
        ("<VALUE>", MenuMode_Helpers.FormatTime(MissionData.GetPlayPeriodLeft())));

    protected override void OnResourceBoostChange()
    {
        base.OnResourceBoostChange();
        uiRewardSection.RepopulateForResourceBoost();
    }

    protected override void CleanUp()
    {
        uiRewardSection.CleanUp();
        stageCards.ForEach(card => card.CleanUp());
        stageCards.Clear();
        uiStackPanel.DestroyChildElements();
    }

    void AddDay(MetaMissionData mission, int daysAhead)
    {
        var item = MenuController.Instance.UiPrefabs!.PrefabMissionLadderItem!.Copy(uiStackPanel.Host);
        var label = item.Need<UITextBlock>("TextBlock: Level");
        label.Text = TextManager.MsgOrText(daysAhead switch
        {
            -1 => "MISSIONPOPUP_PVECycle_Yesterday",
            0 => "MISSIONPOPUP_PVECycle_Today",
            1 => "MISSIONPOPUP_PVECycle_Tomorrow",
            _ => mission.MissionDescription,
        });

        var card = new XUIMiniSquadCard();
        card.Bind(item.Need("UI Small Squad Card"));
        ShowReward(card, mission.GetDisplayReward(Profile.GetMissionStatOrBlank(mission.Hash).Stage));
        stageCards.Add(card);

        var locked = daysAhead != 0;
        card.SetGreyedOut(locked);
        item.Need<UIImage>("Image: Locked").SetDrawn(locked);
        label.FontColour = locked ? TextGreyColor : Colour.White;
    }

    void CentreOn(int position)
    {
        UiDialogRoot.ForceUpdate();
        var viewer = Host.Need<UIScrollViewer>("ScrollViewer");
        var width = uiStackPanel.Children[0].DesiredSize.Width;
        var place = Vector3.Right * MathF.Max(0, position * width - (viewer.RenderSize.Width - width) / 2);
        viewer.SetTargetPosition(place, immediate: true);
        viewer.SetFocusPosition(place);
    }
}
