namespace Dravon;

// Scores and achievements. The game knows both by friendly ids, which the tunables may map to the platform's own.
public sealed partial class QORVessaSocialHelper
{
    const double Complete = 100;
    const string NoLeaderboards = $"{Tag} Leaderboard feature not enabled for this platform";

    /// <summary>Lines "friendly id=id at a further leaderboard service".</summary>
    public string[] FurtherLeaderboards = [];

    Dictionary<string, string> leaderboardIDRemap = [], achievementIDRemap = [];
    IReadOnlyList<GameServicesClient.Achievement> achievements = [];

    /// <param name="currentPlatformRemaps">Lines "friendly id=platform id".</param>
    public void SetLeaderboardRemaps(string[] currentPlatformRemaps) =>
        leaderboardIDRemap = Parse(currentPlatformRemaps);

    /// <inheritdoc cref="SetLeaderboardRemaps"/>
    public void SetAchievementRemaps(string[] currentPlatformRemaps) =>
        achievementIDRemap = Parse(currentPlatformRemaps);

    /// <param name="further">The player is ranked by the further service.</param>
    public string ValidateLeaderboardID(string friendlyID, bool further) =>
        further ? Parse(FurtherLeaderboards).GetValueOrDefault(friendlyID, friendlyID) : friendlyID;

    public string GetInternalLeaderboardID(string friendlyID) =>
        leaderboardIDRemap.GetValueOrDefault(friendlyID, friendlyID);

    public string GetInternalAchievementID(string friendlyID) =>
        achievementIDRemap.GetValueOrDefault(friendlyID, friendlyID);

    /// <param name="del">Never called where the platform has no leaderboards.</param>
    public void ReportScore(long score, string leaderboardID, Action<bool>? del)
    {
        if (!UsesLeaderboards)
        {
            Log.Info(NoLeaderboards);
        }
        else if (!IsAuthenticatedTo("report score"))
        {
            del?.Invoke(false);
        }
        else
        {
            Platform.ReportScore(GetInternalLeaderboardID(leaderboardID), score, success =>
            {
                Log.Info(success ? $"{Tag} Reported score successfully" : $"{Tag} Failed to report score");
                del?.Invoke(success);
            });
        }
    }

    /// <param name="leaderboardID">Empty for all.</param>
    public void ShowLeaderboardUI(string leaderboardID = "")
    {
        if (!UsesLeaderboards)
            Log.Info(NoLeaderboards);
        else if (IsAuthenticatedTo("show leaderboard"))
            Platform.ShowLeaderboard(leaderboardID.Length == 0 ? null : GetInternalLeaderboardID(leaderboardID));
    }

    public void ShowAchievementUI()
    {
        if (!UsesAchievements)
            Log.Info($"{Tag} Achievement feature not enabled for this platform");
        else if (IsAuthenticatedTo("achievement UI"))
            Platform.ShowAchievements();
    }

    public void UnlockAchievement(string achievementID, Action<bool>? del) =>
        ReportAchievementProgress(achievementID, Complete, del);

    public void ReportAchievementProgress(
        string achievementID, int currentStepValue, int maxStepValue, Action<bool>? del) =>
        ReportAchievementProgress(
            achievementID, maxStepValue < 1 ? 0 : Complete * currentStepValue / maxStepValue, del);

    /// <param name="progressCompleted">In percent.</param>
    public void ReportAchievementProgress(string achievementID, double progressCompleted, Action<bool>? del) => Report(
        achievementID, "update achievement", "progress", del,
        (id, done) => Platform.ReportProgress(id, Math.Clamp(progressCompleted, 0, Complete), done));

    public void IncrementAchievement(string achievementID, int steps, int expectedMaxSteps, Action<bool>? del) =>
        Report(
            achievementID, "increment achievement", $"incremented by {steps}", del,
            (id, done) => Platform.Increment(id, steps, done));

    public bool IsAchievementComplete(string friendlyID) =>
        IsInternalAchievementComplete(GetInternalAchievementID(friendlyID));

    public bool IsInternalAchievementComplete(string internalID) =>
        GetInternalAchievement(internalID)?.Completed == true;

    /// <summary>From the list that was loaded last.</summary>
    public GameServicesClient.Achievement? GetInternalAchievement(string internalID) =>
        achievements.FirstOrDefault(achievement => achievement.Id == internalID);

    public void LoadAchievements() => LoadAchievements(ProcessLoadedAchievements);

    public void LoadAchievements(Action<IReadOnlyList<GameServicesClient.Achievement>?> del) =>
        Platform.LoadAchievements(del);

    /// <summary>Of two lines for one id the later counts.</summary>
    static Dictionary<string, string> Parse(string[] lines)
    {
        Dictionary<string, string> remap = [];
        foreach (var line in lines)
        {
            if (line.Split('=') is [var friendlyID, var platformID, ..])
                remap[friendlyID] = platformID;
        }

        return remap;
    }

    void ProcessLoadedAchievements(IReadOnlyList<GameServicesClient.Achievement>? list)
    {
        achievements = list ?? [];
        if (achievements.Count == 0)
            Log.Info($"{Tag} Error: no achievements found");
    }

    bool IsAuthenticatedTo(string action)
    {
        if (!IsUserAuthenticated)
            Log.Info($"{Tag} Can't {action} - user not authenticated");
        return IsUserAuthenticated;
    }

    void Report(string friendlyID, string action, string change, Action<bool>? del, Action<string, Action<bool>> send)
    {
        var id = GetInternalAchievementID(friendlyID);
        if (!UsesAchievements || !IsAuthenticatedTo(action))
        {
            del?.Invoke(false);
        }
        else if (IsInternalAchievementComplete(id))
        {
            del?.Invoke(true);
        }
        else
        {
            send(id, success =>
            {
                if (success)
                    LoadAchievements();
                Log.Info(
                    $"{Tag} {(success ? "Successfully reported" : "Failed to report")} achievement ({id}) {change}");
                del?.Invoke(success);
            });
        }
    }
}
