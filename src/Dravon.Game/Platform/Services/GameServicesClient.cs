namespace Dravon;

/// <summary>
/// Stands in for a platform's game services: an account, achievements and best scores, kept on this machine. Like a
/// real service it answers in a later step.
/// </summary>
public sealed class GameServicesClient : Script
{
    const int Complete = 100;

    /// <summary>
    /// Always the same outside tests. To the server another id is another player, so one that could get lost with the
    /// settings would take the island along.
    /// </summary>
    public string AccountID { get; set; } = "local";

    /// <summary>Makes every request fail, to try that road.</summary>
    public bool Fails { get; set; }

    /// <summary>Leaves every request unanswered, to try that road.</summary>
    public bool Hangs { get; set; }

    /// <summary>Null while nobody is signed in.</summary>
    public QORGPGCache.PInfo? Player { get; private set; }

    /// <summary>Rises whenever an achievement or a score is stored.</summary>
    public int Version { get; private set; }

    /// <summary>Those that the quests carry.</summary>
    public IReadOnlyList<Achievement> Achievements =>
    [
        .. from name in QuestManager.Instance.Achievements
           let id = QORVessaSocialHelper.Instance.GetInternalAchievementID(name)
           select new Achievement(id, name, ProgressOf(id) >= Complete),
    ];

    public void SignIn(Action<bool> done) => Answer(done, () =>
    {
        Player = new QORGPGCache.PInfo(AccountID, "Captain");
        QORGPGCache.TrySaveCachedPlayer(Player);
        return true;
    });

    public void SignOut() => Player = null;

    /// <param name="percent">100 unlocks it.</param>
    public void ReportProgress(string achievementId, double percent, Action<bool> done) =>
        Answer(done, () => KeepBest($"Achievement_{achievementId}", (long)percent));

    /// <summary>Every achievement here has a hundred steps.</summary>
    public void Increment(string achievementId, int steps, Action<bool> done) =>
        Answer(
            done,
            () => KeepBest($"Achievement_{achievementId}", Math.Min(ProgressOf(achievementId) + steps, Complete)));

    public void ReportScore(string leaderboardId, long score, Action<bool> done) =>
        Answer(done, () => KeepBest($"Score_{leaderboardId}", score));

    /// <param name="done">Gets null after a failure.</param>
    public void LoadAchievements(Action<IReadOnlyList<Achievement>?> done) =>
        Answer(success => done(success ? Achievements : null), () => Player != null);

    public void ShowAchievements() => ModalGameServicesDialog.ShowAchievements(this);

    /// <param name="leaderboardId">Null for all, which is one.</param>
    public void ShowLeaderboard(string? leaderboardId) => ModalGameServicesDialog.ShowScore(BestScoreOn(
        leaderboardId ?? QORVessaSocialHelper.Instance.GetInternalLeaderboardID(SocialLeaderboards.XPLeaderboard)));

    public long ProgressOf(string achievementId) => Stored($"Achievement_{achievementId}");

    public long BestScoreOn(string leaderboardId) => Stored($"Score_{leaderboardId}");

    static long Stored(string what) =>
        long.TryParse(Prefs.GetString($"GameServices_{what}"), out var value) ? value : 0;

    bool KeepBest(string what, long value)
    {
        if (Player == null)
            return false;

        Prefs.Set($"GameServices_{what}", $"{Math.Max(value, Stored(what))}");
        Version++;
        return true;
    }

    void Answer(Action<bool> done, Func<bool> work)
    {
        if (!Hangs)
            CallLater(() => done(!Fails && work()), 0);
    }

    /// <param name="Name">The game's own id, which its texts go by.</param>
    public sealed record Achievement(string Id, string Name, bool Completed);
}
