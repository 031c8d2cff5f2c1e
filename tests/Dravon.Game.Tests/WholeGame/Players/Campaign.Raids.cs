using Reason = Dravon.LevelController.LevelExitReason;

namespace Dravon.Game.Tests;

// She raids where the quest sends her, now and then another captain, and else the hardest island that she dares.
sealed partial class Campaign
{
    const int RaidsPerRival = 4, RaidsPerBase = 6, LongestRaidSeconds = 600;

    /// <summary>She uncovers no more of them at once.</summary>
    const int PlacesATrip = 15;

    /// <summary>The squad's level when she last lost on an island.</summary>
    readonly Dictionary<string, float> defeats = [];

    bool planeIsTooWeak;

    public int Raids { get; private set; }

    public int RaidsWon { get; private set; }

    static ArchipelagoManager Sea => ArchipelagoManager.Instance;

    /// <summary>Where the quest's panel leads to. Once the quest is done, it pays instead.</summary>
    static string? QuestIsland => Quest is { Helper: [var helper, ..] } quest && !quest.CriteriaMet()
        && helper.Split(':') is ["MUID", var uid] ? uid : null;

    MetaStageData StageOf(string mission) =>
        MetaMissionsGlobalManager.Find(mission)!.GetStage(game.Profile.GetMissionStatOrBlank(mission).Stage)!;

    bool IsUpTo(MetaStageData stage) => SquadLevel >= stage.SquadLevel - 2;

    bool Dares(string mission) => IsUpTo(StageOf(mission)) && SquadLevel > defeats.GetValueOrDefault(mission)
        && IsAdmittedTo(mission);

    /// <summary>The cartel's boss waits for those who joined after his week began.</summary>
    bool IsAdmittedTo(string mission) => MetaMissionsGlobalManager.Find(mission) is var data
        && (!data!.IsRaidMissionBossHealth || data.MayAttackBoss(StageOf(mission), game.Profile.GetMissionStatOrBlank(mission)));

    bool Raid()
    {
        var before = Raids;
        var wantsRival = Quest?.Criteria is { } goal && (goal.HasPrefix("pvp") || goal.HasPrefix("commodityWinBattle"));
        if (!Carrier.IsUnlocked && wantsRival && Player.Commodity(Commodities.Gold) >= 4000)
        {
            return Errand(
                "repairs the carrier", () => AtTheCarrier("Button:Buy", "Button: Purchase"), () => Carrier.IsUnlocked);
        }

        var canSearch = Carrier.IsUnlocked && Player.CanAfford([MenuMode_Helpers.GetPVPAttackCost()]);
        return (canSearch && (Raids % RaidsPerRival == 0 || (wantsRival && Raids % 2 == 0))
                && Errand("raids a captain", AttackRival, () => Raids > before))
            || Errand("goes raiding", AttackIsland, () => Raids > before);
    }

    void AtTheCarrier(params string[] buttons)
    {
        LookAt(SceneObject.First<PVPCarrierUI>()!.Transform.Position);
        Tap(buttons);
    }

    void AttackRival()
    {
        AtTheCarrier();
        Tap(SceneObject.Named("Grid:PVPAttack")!.Need<UIButton>("Button:Attack"));
        TapIfAsked("Button: Action"); // it costs her shield
        Land();
    }

    /// <summary>From the news of raids on her island to the island of the last raider.</summary>
    bool Avenge()
    {
        if (Screen is not MenuModes.MainMenu || !UIRoot.IsModalActive() || !Hand.Sees("Button: BattleLog"))
            return false;

        Note("  takes revenge");
        try
        {
            Open("Button: BattleLog", MenuModes.PvpBattleLog);
            Tap("Button: Revenge");
            TapIfAsked("Button: Action");
            Land();
        }
        catch (DriverException e)
        {
            Note($"  failed: {e.Message}");
        }

        return true;
    }

    void AttackIsland()
    {
        var hasErrand = QuestIsland is { } wanted && Dares(wanted);
        Open(hasErrand ? "Button:Quest" : "Button: Map", MenuModes.Archipelago);
        Hand.Wait(1);
        if (hasErrand && Hand.Sees("Button: Attack"))
        {
            Attack();
            return;
        }

        TapIfAsked("Button: CloseDialog"); // of the ladder on which she was last
        Beachcomb();
        Explore();
        if (Raids % RaidsPerBase == 1 && BaseToTake().Alive is { } target)
        {
            LookAt(target.Transform.Position);
            Tap(target.GetUIRoot()!.Name);
            Land();
            return;
        }

        var plots = SceneObject.All<UIPlotPVE>(inactive: false).Where(plot => plot.MissionUID != "").ToList();
        var plot = plots.Where(plot => Dares(plot.MissionUID))
            .MaxBy(plot => (HasPrize(plot.MissionUID), StageOf(plot.MissionUID).SkillLevel)).Alive
            ?? plots.MinBy(plot => StageOf(plot.MissionUID).SkillLevel).Alive
            ?? throw new DriverException("There is no island.");

        LookAt(plot.Transform.Position);
        Tap($"Plot:{plot.MissionUID}");
        Attack();

        void Attack()
        {
            Hand.Wait(1);
            Tap("Button: Attack");
            Land();
        }

        // What is too easy for her is worth a trip only for prizes that come again, or if her Town Hut has opened a harder
        // stage behind it.
        bool HasPrize(string mission) => (StageOf(mission), MetaMissionsGlobalManager.Find(mission)!) is var (stage, data)
            && (IsHardEnough(stage) || data is { HasResetPeriod: true, IsRaidMission: false } || HoldsMoreAgain(mission)
                || data.Stages.Exists(later => IsHardEnough(later)
                    && !later.VisRequirement.SequenceEqual(stage.VisRequirement)
                    && Player.Criteria.Hold(later.VisRequirement)))
            && stage.Playable(game.Profile.GetMissionStatOrBlank(mission));

        bool HoldsMoreAgain(string mission) => 4 * StageOf(mission).SkillLevel >= SquadLevel
            && game.Profile.GetMissionStatOrBlank(mission) is var stat && stat.TotalWon > stat.Stage;

        bool IsHardEnough(MetaStageData stage) => 2 * stage.SkillLevel >= SquadLevel - 2;
    }

    UIPlotRBase? BaseToTake() => SceneObject.All<UIPlotRBase>(inactive: false).FirstOrDefault(plot =>
        Array.Find(game.Profile.RBaseCards, card => plot.GetUIRoot().Alive?.Name == $"Plot:{card.FID}") is { } card
        && !card.OwnRBase() && RBaseManager.RBaseMissionAndStage(card.FID) is ({ } mission, var stage)
        && IsUpTo(mission.GetStage(stage)!));

    void Land()
    {
        Await(() => Screen == MenuModes.IslandInspector && ScreenIsFree && SeaMapSteps.Inspector.IslandValid, "island");
        Tap("Button: Attack");
        Await(() => PlayedGame.MissionIsOpen, "raid");
    }

    void Beachcomb()
    {
        foreach (var find in SceneObject.All<UIPlotFind>(inactive: false).ToList())
        {
            Note("  picks up a find");
            LookAt(find.Transform.Position);
            game.TapAt(find.Transform.Position);
            Hand.Wait(1);
        }
    }

    /// <summary>Clears the clouds towards the easiest island that she has heard of and cannot see.</summary>
    void Explore()
    {
        // Their price finds no room on the screen, or a guide is in the way, who will be gone next time.
        HashSet<GridLocation> outOfSight = [];
        for (var place = 0; place < PlacesATrip; place++)
        {
            var cells = SceneObject.First<ArchGrid>().Alive?.Cells ?? throw new DriverException("The map has closed.");
            var hidden = Sea.CurrentVisibleMissions.Concat(Sea.CurrentCyclingMissions)
                .Select(mission => mission.Hash).Where(Dares)
                .OrderBy(mission => StageOf(mission).SkillLevel)
                .Select(mission => cells.FirstOrDefault(cell =>
                    Sea.GridPlotIndices[cell.Row, cell.Column] == StageOf(mission).IslandIndex && !cell.IsUncovered))
                .FirstOrDefault(cell => cell != null);
            var goal = hidden.Alive ?? (Quest is { } quest && quest.Criteria.HasPrefix(MiscCards.Uncovered)
                && !quest.CriteriaMet() ? cells.FirstOrDefault(cell => cell.Flags == ArchGridCell.FlagsType.Available) : null);
            planeIsTooWeak = goal != null && Sea.GridRadarLevels[goal.Row, goal.Column] > ArchipelagoManager.SearchPlaneLevel;
            if (goal == null || planeIsTooWeak
                || cells.Where(cell => cell.Flags == ArchGridCell.FlagsType.Available && !outOfSight.Contains(cell.Location))
                    .MinBy(cell => Vector3.Distance(cell.Transform.Position, goal.Transform.Position)).Alive is not { } next
                || ProfileManager.Instance.Rules.RevealPrice(Sea.GridRevealCosts[next.Row, next.Column])
                    > Player.Commodity(Commodities.Gold))
                return;

            LookAt(next.Transform.Position);
            Hand.Wait(0.5f);
            if (!Hand.Sees($"Plot:Cell_{next.Row:D2}_{next.Column:D2}"))
            {
                outOfSight.Add(next.Location);
                continue;
            }

            Note($"  uncovers {next.Location}");
            Tap($"Plot:Cell_{next.Row:D2}_{next.Column:D2}");
            TapIfAsked("Button: Purchase"); // only the first few times
            Await(() => next.Flags == ArchGridCell.FlagsType.Bought, "open sea");
        }
    }

    /// <summary>Until the raid is over, or a guide has something to say.</summary>
    void Fight()
    {
        var (mission, fighter, steps) = (MissionManager.ActiveMissionInstance!, new FairPlayer(), 0);
        var fights = LevelBuilder.Instance.Route!.GetAttackableBuildingsOnRoute().Count;
        game.Loop.StepUntil(
            () =>
            {
                fighter.Step();
                return LevelController.LevelExiting || (++steps % StepsASecond == 0 && TutorialDialog.IsActiveCheap());
            },
            LongestRaidSeconds * StepsASecond, 1f / StepsASecond);
        Input.SimulateButton(MouseButton.Left, down: false);
        Hand.Wait(0.1f);
        if (!LevelController.LevelExiting)
        {
            if (steps >= LongestRaidSeconds * StepsASecond)
            {
                DeadEnd($"the raid on {mission.MissionUID} does not end");
                game.Restart(wait: false);
            }

            return;
        }

        var end = LevelController.Instance.ExitReason;
        Note($"  {mission.MissionUID}, difficulty {mission.StageData?.SkillLevel}, {fights} buildings: " +
            $"{end} after {steps / StepsASecond} s, {SquadController.Instance.GetSquad().Count(member => member.IsDead())} fallen");
        Raids++;
        if (end == Reason.MissionComplete)
            RaidsWon++;
        else
            defeats[mission.MissionUID] = SquadLevel;
    }
}
