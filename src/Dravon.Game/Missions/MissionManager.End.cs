using static Dravon.LevelController;

namespace Dravon;

// How a mission has ended, and telling the server of it.
public sealed partial class MissionManager
{
    /// <summary>The order of the arrays in the record of the end. It is not that of the elements.</summary>
    static readonly DamageElement[] RecordColours =
        [DamageElement.RED, DamageElement.GREEN, DamageElement.BLUE, DamageElement.YELLOW, DamageElement.PURPLE];

    string missionCompletionText = "PASS", missionFailureReasonText = "FAIL";

    public static string MissionCompletionText => Instance.missionCompletionText;

    public static string MissionFailureReasonText => Instance.missionFailureReasonText;

    /// <summary>No reason has one.</summary>
    public static string MissionFailureReasonIcon => "";

    static RouteGenerator? Route => LevelBuilder.Instance.Route;

    /// <summary>The one that the squad lands at, as the server counts piers.</summary>
    static int Pier => Route?.CurrentRoute?.PierRawIndex ?? 0;

    /// <summary>Won is whose headquarters has fallen, against whomever: screen, stars, loot and record all ask this.</summary>
    static bool HeadquartersFell => Instance.ExitReason == LevelExitReason.MissionComplete;

    /// <returns>The reason that counts.</returns>
    public static LevelExitReason EndMission(LevelExitReason reason)
    {
        if (ActiveMissionInstance is { IsTutorialMission: true, MissionPlays: 0 })
            reason = LevelExitReason.MissionComplete;

        (Instance.MissionGameRunning, Instance.ExitReason) = (false, reason);
        Instance.missionCompletionText = reason switch
        {
            LevelExitReason.MissionComplete => TextManager.Msg("MISSIONEND_MissionComplete"),
            LevelExitReason.MissionProgress_raid => TextManager.TokenisedMsg("MISSIONEND_MissionProgress"),
            _ => TextManager.Msg("MISSIONEND_MissionFail"),
        };
        Instance.CreateMissionFailureReason(reason);
        return reason;
    }

    /// <summary>Whether the last mission is won, and the server has not refused it.</summary>
    public static bool MissionWin() =>
        HeadquartersFell && PreviousMissionInstance is { ExitRequestGracefulFail: false };

    /// <summary>How much of the route is destroyed.</summary>
    public static int CalculateDamagePercent() => Destroyed(Route?.NormalisedRouteHealth());

    /// <summary>As <see cref="CalculateDamagePercent"/>, without the garages that had nothing to fight.</summary>
    public static int CalculateDamagePercentMissionEnd(IslandCards? islandCards) =>
        Destroyed(Route?.NormalisedRouteHealthExcludeEmptyVehicleBunkers(islandCards));

    /// <returns>Half stars, from 0 to 6: a whole one at each threshold, a half one midway to it.</returns>
    public static int DamageToStars(int percent)
    {
        var (halves, last) = (0, 0);
        foreach (var threshold in MetaConstsManager.MetaConsts.DamageToStars.Take(3))
        {
            halves += percent >= threshold ? 2 : percent >= (last + threshold) / 2f ? 1 : 0;
            last = threshold;
        }

        return halves;
    }

    public void CreateMissionFailureReason(LevelExitReason reason) => missionFailureReasonText = reason switch
    {
        LevelExitReason.GameQuit => TextManager.Msg("MFAIL_GameQuit"),
        LevelExitReason.MissionFail_squadDead when SquadController.Instance.GetForceKillSquad() =>
            TextManager.Msg("MFAIL_GameQuit"), // who gives up sends them home
        LevelExitReason.MissionFail_timeOut => TextManager.Msg("MFAIL_TimeOut"),
        LevelExitReason.MissionFail_squadDead => TextManager.Msg("MFAIL_SquadDead"),
        LevelExitReason.MissionFail_targets => TextManager.Msg($"MFAIL_TargetMission_{TargetMissionFailureCriteria}"),
        LevelExitReason.MissionComplete or LevelExitReason.MissionFail or LevelExitReason.MissionProgress_raid => "",
        LevelExitReason.None or LevelExitReason.MissionProgress => "UNKNOWN REASON - TODO:",
    };

    /// <summary>
    /// Has the server settle the active mission, which then is the previous one and knows its rewards.
    /// </summary>
    public void RequestEndMission(ServerResponseDel del) => StartCoroutine(EndOnServer(del));

    /// <summary>For a test of a base this also clears the tallies: nothing is earned there.</summary>
    public MetaEndMissionData BuildMissionEndData(bool won)
    {
        var mission = activeMissionInstance ?? throw new InvalidOperationException("No mission is being played");
        if (mission.IsBaseTestMission)
            ForgetTallies(mission);

        var end = new MetaEndMissionData
        {
            W = won,
            Pw = CalculateDamagePercentMissionEnd(mission.IslandCards),
            D = mission.BossDamage,
            Tk = HiredTroopKills(mission),
            I = Pier,
            M = ByColour(mission.MedalsOfColour),
            Kb = ByColour(mission.BuildingKillsOfColour),
            Kt = ByColour(mission.TroopKillsOfColour),
            Db = ByColour(mission.BuildingDamageByColour),
            Dt = ByColour(mission.TroopDamageByColour),
            Dh = ByColour(mission.MechDamageByColour),
        };
        if (mission is { IsBaseTestMission: false, IslandCards: { } island })
            RecordBuildings(end, mission, island);
        else
            end.X = end.Y = end.P = end.A = [];
        return end;

        static long[] ByColour(Dictionary<string, long> tally) =>
            Array.ConvertAll(RecordColours, colour => tally[colour.ColourName]);
    }

    public string GetMissionEndValues()
    {
        const AnalyticsDataManager.EventMask Kind = AnalyticsDataManager.EventMask.PlayerCompletesMission;
        if (Analytics.SA_Skip(Kind) || activeMissionInstance is not { } mission)
            return "";

        Array.Fill(Mission_sqdhplft, -1);
        foreach (var (slot, member) in SquadController.Instance.GetWholeSquad().Index())
        {
            if (member.Get<Health>().Alive is { } health)
                Mission_sqdhplft[slot] = (int)(health.NormalisedHealth() * 100);
        }

        var reason = ExitReason.ToString();
        return MissionValues(
            Kind,
            ("msnend", char.ToLowerInvariant(reason[0]) + reason[1..]),
            ("durs", (float)(mission.FinishTime - mission.StartTime).TotalSeconds),
            ("dmgtk", (int)Mission_dmgtk), ("dmgdt", (int)Mission_dmgdt),
            ("scntps", Mission_scntps), ("scntup", Mission_scntup), ("scntdn", Mission_scntdn),
            ("shtf", Mission_shtf),
            ("abuc", SquadSkillManager.Instance.SkillsUsedCount),
            ("mdmpos", (int)SquadController.Instance.GetHealthComponent().MaxHealth),
            ("sqdHP", SquadManager.Instance.TotalSquadHP), ("sqdAT", SquadManager.Instance.TotalSquadATK),
            ("sqdused", Mission_sqdused), ("abilused", mission_abilused), ("nmekld", mission_nmekld),
            ("fps", AnalyticsFps), ("sqdhplft", Mission_sqdhplft), ("slomo", Mission_slomo),
            ("trcsh", 0), ("trcop", 0), ("trcmr", ""));
    }

    /// <remarks>Two of five are 40, though 1 - 0.6f is a little less.</remarks>
    static int Destroyed(float? health) => (int)((1 - (health ?? 1)) * 100 + 0.01f);

    static int HeadquartersHitPercent(MissionInstance mission) =>
        mission.IslandCards?.BuildingCards(BuildingCardDefinition.BuildingSubTypeHomeBase) is [var headquarters, ..]
            ? mission.BuildingHitPercent.GetValueOrDefault(headquarters.IID)
            : 0;

    static void ForgetTallies(MissionInstance mission)
    {
        mission.TroopKillsByAttribute.Clear();
        foreach (var colour in RecordColours.Select(colour => colour.ColourName))
        {
            mission.MedalsOfColour[colour] = mission.MechDamageByColour[colour] = 0;
            mission.BuildingKillsOfColour[colour] = mission.BuildingDamageByColour[colour] = 0;
            mission.TroopKillsOfColour[colour] = mission.TroopDamageByColour[colour] = 0;
        }
    }

    static int[]? HiredTroopKills(MissionInstance mission)
    {
        if (mission.IslandCards?.MetaTroopLookup is not { Count: > 0 } troops)
            return null;

        var kills = new int[troops.Count];
        foreach (var troop in mission.TroopKillsByAttribute)
        {
            if (troops.TryGetValue(troop, out var index) && index < kills.Length)
                kills[index]++;
        }

        return kills;
    }

    /// <summary>Those that were hit, and then those that have only fired.</summary>
    static void RecordBuildings(MetaEndMissionData end, MissionInstance mission, IslandCards island)
    {
        var (hits, ammo) = (mission.BuildingHitPercent, mission.BuildingAmmoPercent);
        var cards = hits.Keys.Union(ammo.Keys).Select(island.Card).OfType<MetaCard>().ToArray();
        end.X = Array.ConvertAll(cards, card => card.GridX);
        end.Y = Array.ConvertAll(cards, card => card.GridY);
        end.P = Array.ConvertAll(cards, card => hits.GetValueOrDefault(card.IID));
        end.A = Array.ConvertAll(cards, card =>
            ammo.TryGetValue(card.IID, out var left) ? (int)left : card.AssignedAmmos is [var loaded] ? loaded : -1);

        end.H = HeadquartersHitPercent(mission);
        end.Kh = end.H == 100 ? mission.MechKillPoints : 0;

        var others = (Route?.GetAttackableBuildingsOnRouteExcludeEmptyVehicleBunkers(island).Count ?? 0) - 1;
        end.O = others == 0
            ? 100
            : Math.Min(100, (int)MathF.Ceiling((float)(end.P.Sum() - end.H) / Math.Max(others, 1)));
    }

    Steps EndOnServer(ServerResponseDel del)
    {
        var (answer, settled) = (new ServerWait(), false);
        try
        {
            yield return Wait.For(Settle(answer));
            settled = true;
        }
        finally
        {
            // Also after a fault, for the level waits for it.
            if (!GameLoop.Quitting)
                del(!settled || answer.Failed);
        }
    }

    Steps Settle(ServerWait answer)
    {
        // What the earlier commands bring must not be taken for the mission's rewards.
        if (ServerDataManager.Instance.RequestsInQueue > 0)
        {
            yield return Wait.While(() => ServerDataManager.Instance.RequestsInQueue > 0);
            yield return Wait.While(() => ServerErrorHandler.DialogOpen);
            yield return Wait.EndOfFrame;
            if (GameFlowController.ForceRestart)
                yield break;
        }

        if (activeMissionInstance is not { } mission)
            yield break;

        (mission.FinishTime, mission.SessionOpen) = (Profile.GetServerTime(), false);
        mission.MissionMedalCommodityMap = RecordColours
            .Where(colour => mission.MedalsOfColour[colour.ColourName] > 0)
            .ToDictionary(Commodities.Medal, colour => mission.MedalsOfColour[colour.ColourName]);

        Profile.SnapshotCards();
        (Profile.RawRewards, Profile.VeryRawRewards) = (null, null); // or an earlier command's pay would show
        SendEnd(mission, answer.Done);
        yield return answer;

        mission.MissionRewards.AddRange(
            Profile.NewCards.Concat(Profile.DeltaCards()).Concat(Profile.ModifiedRewards).Select(card => card.IID));
        mission.DrawnPrizes = Profile.VeryRawRewards ?? new();
        if (!answer.Failed)
            yield return Wait.For(UpdateRaidMissionChat_Async());
        ReleaseMissionInstance();
    }

    void SendEnd(MissionInstance mission, ServerResponseDel done)
    {
        var end = BuildMissionEndData(HeadquartersFell);
        if (mission.IsPVPMission)
            SendPvPEnd(mission, end, done);
        else if (mission.IsRBaseMission)
            RBaseManager.Instance.EndAttackRBase(end.W, end, done);
        else if (mission.IsBaseTestMission && SpoofBaseTestResponses)
            done(false);
        else
            Profile.RequestEndMission(end, GetMissionEndValues(), done);
    }

    void SendPvPEnd(MissionInstance mission, MetaEndMissionData end, ServerResponseDel done)
    {
        PVPManager.Instance.ClosePVPSession();
        Log.Info("RequestPVPAttackEnd");
        Profile.RequestPvPAttackEnd(end, GetMissionEndValues(), error =>
        {
            mission.ExitRequestGracefulFail = ServerDataManager.Instance.GetErrorType() == ServerErrorType.GracefulFail;
            done(error);
        });
    }
}
