namespace Dravon;

/// <summary>An island with a mission. When the player comes back a stage further, its strength counts up.</summary>
public sealed class UIPlotPVE : UIPlotIsland
{
    const float CountScale = 3, CountSpeed = 2;

    static readonly Colour CartelColour = Colour.FromBytes(216, 41, 95);

    UITextBlock textBlockName = null!, textBlockRemaining = null!;
    UIGrid remainingGrid = null!;
    XUIMiniSquadCard? rewardMiniCard;
    MetaMissionData? missionData;

    /// <summary>All has been won here, if only for today, and its name and a tick are left.</summary>
    MetaMissionData? wonMission;

    /// <summary>What the sign says of the mission.</summary>
    (int Stage, string[]? Prizes, bool BossBeaten) shown;

    int previousSkillLevel, currentSkillLevel, skillLevelDiff;
    long shownSeconds;

    /// <summary>The names of won islands would crowd those that are still to be won.</summary>
    protected override SignRank Rank => wonMission == null ? SignRank.Words : SignRank.Won;

    protected override bool ShowsSign => (missionData ?? wonMission) != null;

    public override void Bind(ArchGrid grid)
    {
        (missionData, wonMission) = (null, null);
        if (UiRoot != null)
            return;

        // Many look the same without a toll house, so at least they lie differently.
        Host.Need("Wild").Transform.LocalEulerAngles = Vector3.Up * 60 * PlotIndex;

        var sign = BindIsland(Templates.PrefabPlotPVE!);
        textBlockName = sign.Need<UITextBlock>("TextBlock:Name");
        textBlockRemaining = sign.Need<UITextBlock>("TextBlock:Remaining");
        remainingGrid = sign.Need<UIGrid>("Grid:Remaining");
    }

    public override void SetMissionUID(string missionUID, int previousStage)
    {
        var (mission, stat) = (
            MissionManager.Instance.FindMission(missionUID), ProfileManager.Instance.GetMissionStatOrBlank(missionUID));
        var now = (stat.Stage, mission?.GetStage(stat.Stage)?.Rewards(stat), mission?.IsBossDefeated(stat) == true);
        if (mission != null && mission == missionData && now == shown)
            return; // the strength may be counting up

        base.SetMissionUID(missionUID, previousStage);
        NameSign(missionUID);
        (missionData, wonMission, shown) = (mission, null, now);
        if (missionData != null)
            InstallPlotUI(missionData, previousStage);

        ShowIsland();
    }

    public override void ClearMissionUID()
    {
        (MissionUID, missionData) = ("", null);
        if (wonMission == null && (wonMission = ArchipelagoManager.FindWonMission(PlotIndex)) != null)
            InstallWonUI(wonMission);
        ShowIsland();
    }

    public override void OnRelease(UIButton? button)
    {
        base.OnRelease(button);
        if (wonMission != null)
        {
            TellThatAllIsWon(wonMission);
        }
        else if (MissionUID.Length == 0)
        {
            TellWhenItOpens();
        }
        else
        {
            MenuController.Instance.ShowAttackDialog(MissionUID, null);
            Audio.Post("Hud/Select");
        }
    }

    public override void Destroy()
    {
        rewardMiniCard?.CleanUp();
        (rewardMiniCard, missionData, wonMission) = (null, null, null);
        base.Destroy();
    }

    protected override void ArrangeSign()
    {
        base.ArrangeSign();
        (remainingGrid.Offset, remainingGrid.Scale) = (Raised(50), NameScale);
    }

    protected override void OnStep()
    {
        if (missionData is { HasResetPeriod: true })
            ShowTimeLeft(missionData);
        else if (missionData != null && skillLevelDiff > 0)
            CountUp();
    }

    void ShowIsland()
    {
        var held = missionData != null && !shown.BossBeaten;
        (Host.Need("Held").Active, Host.Need("Wild").Active) = (held, !held);
    }

    void InstallWonUI(MetaMissionData mission)
    {
        NameSign(mission.Hash);
        textBlockName.Text = TextManager.Msg(mission.Name);
        remainingGrid.SetShown(false);
        RewardGrid.SetShown(false);
        ShowResources();
        ShowStrength(won: true);
    }

    void TellThatAllIsWon(MetaMissionData mission)
    {
        var tip = mission.HasResetPeriod
            ? TextManager.Msg(
                "TOOLTIP_IslandWonToday", ("<VALUE>", MenuMode_Helpers.FormatTimeShort(mission.GetPlayPeriodLeft())))
            : TextManager.Msg("TOOLTIP_IslandWon");
        if (ShowsName)
            ModalToolTipDialog.ShowTip(textBlockName, tip, ModalToolTipDialog.HorizontalLayout.DockCentre);
        else
            ShowTip(tip);
    }

    /// <summary>The first thing that the player lacks to meet somebody here.</summary>
    void TellWhenItOpens() => ShowTip(ArchipelagoManager.WhatOpens(PlotIndex) switch
    {
        { TownHut: > 0 and var level } =>
            TextManager.Msg("TOOLTIP_IslandOpens", ("<VALUE>", MenuMode_Helpers.FormatNumber(level))),
        { First: { } first } => TextManager.Msg("TOOLTIP_IslandOpensAfter", ("<NAME>", TextManager.Msg(first.Name))),
        { NeedsCartel: true } => TextManager.Msg("TOOLTIP_IslandOpensToCartels"),
        { In: var wait } when wait > TimeSpan.Zero =>
            TextManager.Msg("TOOLTIP_IslandOpensIn", ("<VALUE>", MenuMode_Helpers.FormatTimeShort(wait))),
        _ => TextManager.Msg("TOOLTIP_IslandEmpty"),
    });

    void InstallPlotUI(MetaMissionData mission, int previousStage)
    {
        var stage = shown.Stage;
        currentSkillLevel = mission.GetStage(stage)?.SkillLevel ?? 0;
        previousSkillLevel = Math.Min(mission.GetStage(previousStage)?.SkillLevel ?? 0, currentSkillLevel);
        skillLevelDiff = currentSkillLevel - previousSkillLevel;

        textBlockName.Text = TextManager.Msg(mission.Name);
        ShowStrength(shown.BossBeaten);
        (TextBlockLevel.Text, TextBlockLevel.Scale) = ($"{previousSkillLevel}", Vector2.One);
        remainingGrid.SetShown(mission.IsModeCycling);
        shownSeconds = -1;
        if (mission.IsCartel && !shown.BossBeaten)
        {
            foreach (var rim in (string[])["Image Outer Large", "Image Outer Small"])
                UiRoot!.Host.Need<UIImage>(rim).VertexColour = CartelColour;
        }

        var reward = shown.BossBeaten ? null : mission.GetDisplayReward(stage);
        var commodity = "";
        var isGoods = reward?.GetCommodityValue(out commodity, out _) == true;
        ShowResources(isGoods ? [commodity] : []);
        RewardGrid.SetShown(reward != null && !isGoods);
        if (reward != null && !isGoods)
            ShowRewardCard(reward);
    }

    void ShowRewardCard(FriendlyIDData reward)
    {
        if (rewardMiniCard == null)
        {
            rewardMiniCard = new();
            rewardMiniCard.CreateAndBind();
            rewardMiniCard.SetSizeFromHeight(RewardGrid.Height);
            RewardGrid.AddChild(rewardMiniCard.GetUIElement());
        }

        rewardMiniCard.CleanUp();
        rewardMiniCard.Populate(reward, showRank: true, showATK: false);
        rewardMiniCard.HideNew();
    }

    void ShowTimeLeft(MetaMissionData mission)
    {
        var left = mission.GetPlayPeriodLeft();
        if ((long)left.TotalSeconds == shownSeconds)
            return;

        shownSeconds = (long)left.TotalSeconds;
        textBlockRemaining.Text = MenuMode_Helpers.FormatTimeShort(left);
    }

    /// <summary>The number swells, and at its largest turns into the next.</summary>
    void CountUp()
    {
        if (previousSkillLevel >= currentSkillLevel)
        {
            (TextBlockLevel.Scale, skillLevelDiff) = (Vector2.One, 0);
            return;
        }

        var scale = TextBlockLevel.Scale.X >= CountScale ? 1 : TextBlockLevel.Scale.X;
        scale = MathF.Min(scale + CountSpeed * Clock.Delta * skillLevelDiff, CountScale);
        TextBlockLevel.Scale = new(scale);
        if (scale == CountScale)
            TextBlockLevel.Text = $"{++previousSkillLevel}";
    }
}
