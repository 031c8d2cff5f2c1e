/*
 * Turns hits into score for three squad slots, and holds the figures that a mission's targets are
 * tested against. RegisterScoreReward adjusts the multiplier before it books a hit, so the order
 * of its steps decides the sum. Times and cover damage are added up by the Register and Update
 * methods as they are called. TestTargetParameters_Work2Targets walks through the active mission's
 * criteria, and EvaluateParameter_Work2Targets compares each one with the counts of
 * WeaponStatManager.
 */
using static Dravon.MetaMissionTarget_CriteriaNames;

namespace Dravon;

// The score, and the limits of missions that set targets. None of it is reset between missions.
public sealed partial class MissionManager
{
    const int PointsPerSpecialTarget = 4;

    /// <summary>
    /// Indexed by the distance from Crew_Slot0, so the leader is 0. A total does not go below zero.
    /// </summary>
    readonly float[] scoreRewardTotal = new float[3];
    int scoreMultiplier = 1;
    /// <summary>
    /// These defaults hold until a target of the same kind is evaluated; its value then replaces
    /// them.
    /// </summary>
    int maxShotsAllowed = 100, maxCiviliansKillsAllowed = 5, minPropertyDamageValue;
    float minAccuracyRequired = 0.25f;
    float coverTimeTaken, coverDamageTaken, playerTimeOutOfCover;

    public static int MaxShotsAllowed => Instance.maxShotsAllowed;

    public static int MaxCiviliansKillsAllowed => Instance.maxCiviliansKillsAllowed;

    public static float MinAccuracyRequired => Instance.minAccuracyRequired;

    public static int MinPropertyDamageValue => Instance.minPropertyDamageValue;

    public static float MinHealthAllowed => 0.25f;

    public static float MaxCoverTimeAllowed => 10;

    public static int MinCopCarsDestroyed => 0;

    public static int MinVehiclesDestroyed => 0;

    public static int MinEnemyShieldKills => 0;

    public static float PlayerTimeOutOfCover => Instance.playerTimeOutOfCover;

    /// <summary>The limit that was broken last.</summary>
    public MetaMissionTarget_CriteriaNames TargetMissionFailureCriteria { get; set; }

    public int LevelSpecialTargetsKilled { get; set; }

    public int LevelNumSpecialTargets { get; set; }

    public int CoverSpecialTargetsKilled { get; set; }

    public int CoverNumSpecialTargets { get; set; }

    public float PlayerTotalTime { get; private set; }

    public float PlayerTimeInIdle { get; private set; }

    public int ScoreReward_Crew0 => (int)scoreRewardTotal[0];

    /// <summary>A share of the leader's score, not of this member's own.</summary>
    public int ScoreReward_Crew1 => (int)(scoreRewardTotal[0] * MetaConstsManager.MetaConsts.Crew1XPPercentage / 100);

    /// <inheritdoc cref="ScoreReward_Crew1"/>
    public int ScoreReward_Crew2 => (int)(scoreRewardTotal[0] * MetaConstsManager.MetaConsts.Crew2XPPercentage / 100);

    /// <returns>The hit's score, multiplied.</returns>
    public int RegisterScoreReward(HitInfo hitInfo)
    {
        // The multiplier rises before the score is worked out, so the special target itself
        // profits: at 2, a hit worth 50 brings 50 * 3 = 150.
        if (hitInfo.HitBonus.HasFlag(HitBonus.SpecialTarget))
            SetScoreMultiplier(scoreMultiplier + 1);
        // Tested second, so a hit with both flags ends with a multiplier of 1.
        if (hitInfo.HitBonus.HasFlag(HitBonus.Civilian))
            ClearScoreMultiplier();

        // Penalties and zero are not multiplied, or a good streak would make a penalty harsher.
        var score = hitInfo.ScoreReward > 0 ? hitInfo.ScoreReward * scoreMultiplier : hitInfo.ScoreReward;
        // The cast to uint turns a negative slot into a huge number, so one comparison rules out
        // sources both before and after the squad's. Such hits add to no total, but their score is
        // still returned.
        var crew = hitInfo.AttackSource - Weapon.AttackSource.Crew_Slot0;
        if ((uint)crew < scoreRewardTotal.Length)
            scoreRewardTotal[crew] = MathF.Max(0, scoreRewardTotal[crew] + score);
        return score;
    }

    public int GetScoreMultiplier() => scoreMultiplier;

    public void ClearScoreMultiplier() => SetScoreMultiplier(1);

    /// <summary>
    /// Clears the totals and the multiplier only; times, cover damage and the noted limits stay as
    /// they are.
    /// </summary>
    public void ClearMissionScore()
    {
        Array.Clear(scoreRewardTotal);
        ClearScoreMultiplier();
    }

    public void RegisterPlayerDamage(float damage) => coverDamageTaken += damage;

    /// <summary>
    /// Both grow by the same step, so a second call within a step would count its time twice.
    /// </summary>
    public void UpdatePlayerTime() =>
        (PlayerTotalTime, coverTimeTaken) = (PlayerTotalTime + Clock.Delta, coverTimeTaken + Clock.Delta);

    public void UpdatePlayerTimeOutOfCover() => playerTimeOutOfCover += Clock.Delta;

    public void UpdatePlayerTimeInIdle() => PlayerTimeInIdle += Clock.Delta;

    public float GetCoverDamageTaken() => coverDamageTaken;

    public float GetCoverTimeTaken() => coverTimeTaken;

    /// <summary>
    /// Counts the human player's kills alone, not those of the squad's AI.
    /// </summary>
    public int GetCiviliansKilled() => WeaponStatManager.GetCivilianKills(Weapon.OwnerType.PlayerHuman);

    public float GetNormalisedSpecialTargetScore() =>
        SpecialTargetScore(CoverSpecialTargetsKilled, CoverNumSpecialTargets);

    public float GetLevelSpecialTargetScore() => SpecialTargetScore(LevelSpecialTargetsKilled, LevelNumSpecialTargets);

    public Dictionary<MetaMissionTarget_CriteriaNames, int> EnumerateMissionTargets(RuntimeMissionStage stage) =>
        stage.TargetCriteriaMap;

    public Dictionary<string, string> EnumerateMissionTargetNames(RuntimeMissionStage stage) =>
        stage.TargetCriteriaNamesMap;

    public bool TestTargetParameters_Work2Targets_LevelEnd() =>
        TestTargetParameters_Work2Targets(testAllConditions: true);

    /// <param name="testAllConditions">Also those that can still be reached while the mission goes on.</param>
    public bool TestTargetParameters_Work2Targets(bool testAllConditions)
    {
        // Without an active mission the list is empty and the test passes. It stops at the first
        // broken limit, so criteria after that one are not evaluated and their noted limits keep
        // their former values.
        foreach (var (criterion, value) in activeMissionInstance?.ActiveTargetCriteria ?? [])
        {
            if (EvaluateParameter_Work2Targets(criterion, value, testAllConditions))
                continue;

            // Set on failure only: after a test that passes, it still names an earlier failure.
            TargetMissionFailureCriteria = criterion;
            return false;
        }

        return true;
    }

    /// <summary>Also notes the limit, for the screens that show it.</summary>
    public bool EvaluateParameter_Work2Targets(
        MetaMissionTarget_CriteriaNames criteria, int testValue, bool testAllConditions)
    {
        const Weapon.OwnerType Player = Weapon.OwnerType.PlayerHuman;
        // Each case notes its limit before comparing, so the limit can be shown even when the test
        // fails. Shots and civilians are tested at once, because such counts do not fall again;
        // accuracy and damage may still rise, so they fail only when testAllConditions is set.
        switch (criteria)
        {
            case MaxBullets:
                maxShotsAllowed = testValue;
                return WeaponStatManager.Global_GetShotsFired(Player) <= testValue;
            case MaxCivilians:
                maxCiviliansKillsAllowed = testValue;
                return GetCiviliansKilled() < testValue;
            case MinAccuracy:
                minAccuracyRequired = testValue;
                // The cast drops the fraction: 49.9 percent counts as 49 and misses a target of
                // 50.
                return !testAllConditions || (int)WeaponStatManager.GetShotHitPercentage(Player) >= testValue;
            case PropertyDamage:
                minPropertyDamageValue = testValue;
                // Damage done by the AI members counts towards the target too, unlike the shots
                // and civilians above.
                var byHelpers = WeaponStatManager.Global_GetDamageCash(Weapon.OwnerType.PlayerAI);
                return !testAllConditions || WeaponStatManager.Global_GetDamageCash(Player) + byHelpers >= testValue;
            // A criterion without a case here cannot fail the mission.
            default:
                return true;
        }
    }

    /// <summary>Tells the cartel's chat that its boss was hurt, or has fallen.</summary>
    public Steps UpdateRaidMissionChat_Async()
    {
        // Nothing is sent without a mission, or while its boss is unhurt.
        if (activeMissionInstance is not { BossIsHurt: true } raid)
            yield break;

        var answer = new ServerWait();
        Profile.RequestCartelChatPutNew(
            [
                $"CARTELMESSAGE_MissionProgress_{raid.StageType}{(HeadquartersFell ? "_Fallen" : "")}",
                $"{raid.MissionUID}:{raid.MissionStageIndex}",
            ],
            answer.Done);
        // Waits here until the request has called Done; Failed has no meaning before that.
        yield return answer;
        if (answer.Failed)
            ServerErrorHandler.ProcessServerError();
    }

    /// <summary>
    /// The cast keeps the division from being a whole-number one. With 2 targets the divisor is 2 *
    /// 4 = 8, so a killed value of 6 gives 0.75. A count below 1 gives 0 rather than a division by
    /// zero.
    /// </summary>
    static float SpecialTargetScore(int killed, int count) =>
        count < 1 ? 0 : (float)killed / (count * PointsPerSpecialTarget);

    /// <summary>
    /// Change the multiplier through this method, not the field, or the active mission will not
    /// receive the new value. It is passed on even if it equals the old one.
    /// </summary>
    void SetScoreMultiplier(int multiplier)
    {
        scoreMultiplier = multiplier;
        activeMissionInstance?.Sm.Add(multiplier);
    }
}
