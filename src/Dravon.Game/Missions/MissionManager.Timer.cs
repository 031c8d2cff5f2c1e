namespace Dravon;

// The mission's clock. It goes by real seconds, and on while the fight is paused or the window minimised.
public sealed partial class MissionManager
{
    /// <summary>Made ahead, because each second of a raid shows another.</summary>
    static readonly string[] ClockTexts = [.. Enumerable.Range(0, 600).Select(ClockText)];

    float levelTime, coverBossTimeLimit;
    (MissionInstance Mission, double Since)? missionPause;

    /// <param name="pVe">Buffs may lengthen or shorten it.</param>
    public static void SetLevelTime(float newTime, bool pVe) =>
        SetLevelTimer(pVe ? BuffManager.Instance.ModifyStat(newTime, BuffManager.PVEMissionTimeHash) : newTime);

    public static void SetLevelTimer(float t) => Instance.levelTime = t;

    /// <summary>The seconds that are left.</summary>
    public static float GetLevelTime() => Instance.levelTime;

    /// <summary>Like "2:05".</summary>
    public static string GetLevelTimeAsString() =>
        (int)GetLevelTime() is var seconds && seconds < ClockTexts.Length ? ClockTexts[seconds] : ClockText(seconds);

    /// <summary>One step of the clock, which ends the level when it has run out.</summary>
    /// <returns>The seconds that are left.</returns>
    public static float UpdateLevelTimer()
    {
        if (!LevelController.IsLevelPlaying() || !Instance.MissionCanUpdateLevelTimer())
            return GetLevelTime();

        SetLevelTimer(MathF.Max(0, GetLevelTime() - Clock.UnscaledDelta));
        if (GetLevelTime() == 0)
        {
            LevelController.EndLevel(LevelController.LevelExitReason.MissionFail_timeOut);
            DravonGameController.Instance.SetMode(DravonGameController.GameMode.None);
        }

        return GetLevelTime();
    }

    /// <summary>The clock stops while the mech dies.</summary>
    public bool MissionCanUpdateLevelTimer()
    {
        foreach (var enemy in EnemyManager.Instance.EnemyList)
        {
            if (enemy.Alive?.AiBrain.Alive?.Type == AIBrain.EnemyType.MechBoss)
                return !(enemy.IsActive() && enemy.IsDead());
        }

        return true;
    }

    public void ForceBossTimeLimitUp() => coverBossTimeLimit = 0;

    public bool IsBossTimeLimitUp() => coverBossTimeLimit <= 0;

    /// <returns>Whether it is up.</returns>
    public bool UpdateBossTimeLimit(float t)
    {
        if (!MissionCanUpdateLevelTimer())
            return false;

        coverBossTimeLimit -= t;
        return IsBossTimeLimitUp();
    }

    protected override void OnAppPause(bool paused)
    {
        if (!paused && missionPause is var (mission, since) && mission == activeMissionInstance)
            levelTime = MathF.Max(0, levelTime - (float)(Clock.Real - since));

        // During the welcome the clock stands still, however long the player is away.
        var runs = activeMissionInstance != null
            && DravonGameController.Instance.GetMode() != DravonGameController.GameMode.Tutorial;
        missionPause = paused && runs ? (activeMissionInstance!, Clock.Real) : null;
    }

    static string ClockText(int seconds) => $"{seconds / 60}:{seconds % 60:D2}";
}
