namespace Dravon;

// What is still to be had on the route, and what is at stake against another player.
public sealed partial class HUD_UI2D
{
    const string TrophyWin = "commodityTrophyWin", TrophyLoss = "commodityTrophyLoss";

    readonly Dictionary<string, RewardInfo> rewardInfo = [];
    UIGrid uiGridAvailableLoot = null!, uiGridEnemyInfo = null!;
    UIStackPanel panelDefeat = null!;
    UISystemText uiSysTextEnemyName = null!;

    static int CurrentPier => LevelBuilder.Instance.Route?.CurrentRoute?.PierRawIndex ?? -1;

    /// <summary>A building has fallen: its share runs off the counters.</summary>
    public void AddLocationRewards(MetaID buildingID)
    {
        if (MissionManager.ActiveMissionInstance is not { IsLocalBaseTestMission: false, IslandCards: { } island }
            || island.Card(buildingID) is not { } building)
            return;

        var isHeadquarters = BuildingCardDefinition.Definition(building)?.IsHeadquarters == true;
        foreach (var (counter, amount) in Counted(island.BuildingPathRewards(CurrentPier, building), isHeadquarters))
            counter.CurrentValue = MathF.Min(counter.CurrentValue + amount, counter.AvailableValue);
    }

    /// <param name="victory">Whether they include what only the fall of the headquarters brings.</param>
    IEnumerable<(RewardInfo Counter, float Amount)> Counted(List<CommodityAmount> rewards, bool victory)
    {
        foreach (var (commodity, amount) in rewards)
        {
            if (!rewardInfo.TryGetValue(commodity, out var counter))
                continue;

            yield return (
                counter,
                victory ? MissionManager.LootOfVictory(commodity, amount) : MissionManager.BoostedLoot(amount));
        }
    }

    void BindLoot()
    {
        foreach (var goods in (string[])["Oil", "Gold", "Elixir", "TrophyWin", "TrophyLoss"])
        {
            var grid = Host.Need<UIGrid>($"commodity{goods}");
            rewardInfo[$"commodity{goods}"] = new(grid, grid.Host.Need<UITextBlock>($"TextBlock:Amount{goods}"));
        }

        uiGridAvailableLoot = Host.Need<UIGrid>("Grid:RewardsText");
        panelDefeat = Host.Need<UIStackPanel>("Panel:Defeat");
        uiGridEnemyInfo = Host.Need<UIGrid>("Grid:EnemyName");
        uiSysTextEnemyName = Host.Need<UISystemText>("SystemText:EnemyName");
    }

    void StartLoot()
    {
        foreach (var counter in rewardInfo.Values)
            counter.Start(0);

        var mission = MissionManager.ActiveMissionInstance;
        var againstPlayer = mission is { IsPVPMission: true, IsBaseTestMission: false };
        uiGridEnemyInfo.SetShown(againstPlayer);
        uiSysTextEnemyName.SetDrawn(againstPlayer);
        if (mission is not { IsBaseTestMission: false, IslandCards: { } island })
            return;

        if (!againstPlayer || !MissionManager.AllDocksTaken)
        {
            foreach (var (counter, amount) in Counted(island.PathRewards(CurrentPier), victory: true))
                counter.Start(amount);
        }

        if (!againstPlayer)
            return;

        rewardInfo[TrophyWin].Start(island.PathTrophiesWin(CurrentPier));
        rewardInfo[TrophyLoss].Start(island.PathTrophiesLoss(CurrentPier));
        uiSysTextEnemyName.Text = mission.PvpOpponentName?.Text ?? "";
    }

    void UpdateLoot()
    {
        var any = false;
        foreach (var counter in rewardInfo.Values)
            any |= counter.Update();

        uiGridAvailableLoot.SetShown(any);
        panelDefeat.SetShown(!slowMoActive && rewardInfo[TrophyLoss].AvailableValue != 0); // the squad's cards lie there
    }

    /// <summary>One counter. It shows what was there at the start less what has been taken.</summary>
    sealed class RewardInfo(UIGrid uiGrid, UITextBlock uiTextBlockAmount)
    {
        const float EasePerStep = 0.05f;

        /// <summary>Nobody reads sixty numbers a second, and each has to be laid out.</summary>
        const int StepsPerNumber = 6;

        float displayedValue;
        long? shown;

        public float AvailableValue { get; private set; }

        public float CurrentValue { get; set; }

        public void Start(float available) => (AvailableValue, CurrentValue, displayedValue) = (available, 0, 0);

        /// <returns>Whether it shows.</returns>
        public bool Update()
        {
            displayedValue += MathF.Max(0, CurrentValue - displayedValue) * EasePerStep;
            var left = (long)MathF.Floor(AvailableValue - displayedValue);
            if (left != shown && (shown == null || Clock.Frame % StepsPerNumber == 0))
            {
                shown = left;
                uiTextBlockAmount.ShowNumber(left);
            }

            var shows = CurrentValue != 0 || AvailableValue != 0;
            uiGrid.SetShown(shows);
            return shows;
        }
    }
}
