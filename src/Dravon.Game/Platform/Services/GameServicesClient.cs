namespace Dravon;

/// <summary>
/// Stands in for a platform's game services: an account, achievements and best scores, kept on this machine.
/// </summary>
public sealed class GameServicesClient : MonoSingletonAuto<GameServicesClient>
{
    /// <summary>
    /// Always the same. To the server another id is another player, so one that could get lost with the settings would
    /// take the island along.
    /// </summary>
    const string AccountID = "local";

    /// <summary>Makes every request fail, to try that road.</summary>
    public bool Fails { get; set; }

    /// <summary>Null while nobody is signed in.</summary>
    public QORGPGCache.PInfo? Player { get; private set; }

    /// <summary>Answers in a later step, as a real service would.</summary>
    public void SignIn(Action<bool> done) => Run(Answer(done, () =>
    {
        Player = new QORGPGCache.PInfo(AccountID, "Captain");
        QORGPGCache.TrySaveCachedPlayer(Player);
        return true;
    }));

    public void SignOut() => Player = null;

    /// <param name="percent">100 unlocks it.</param>
    public void ReportProgress(string achievementId, float percent, Action<bool> done) =>
        Run(Answer(done, () => KeepBest($"Achievement_{achievementId}", (int)MathF.Min(percent, 100))));

    public void ReportScore(string leaderboardId, int score, Action<bool> done) =>
        Run(Answer(done, () => KeepBest($"Score_{leaderboardId}", score)));

    public int ProgressOf(string achievementId) => Prefs.GetInt($"GameServices_Achievement_{achievementId}");

    public int BestScoreOn(string leaderboardId) => Prefs.GetInt($"GameServices_Score_{leaderboardId}");

    bool KeepBest(string what, int value)
    {
        var key = $"GameServices_{what}";
        if (Player != null)
            Prefs.Set(key, Math.Max(value, Prefs.GetInt(key)));
        return Player != null;
    }

    Steps Answer(Action<bool> done, Func<bool> work)
    {
        yield return Wait.Frame;
        done(!Fails && work());
    }
}
