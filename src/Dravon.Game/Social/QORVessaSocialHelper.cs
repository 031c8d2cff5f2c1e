namespace Dravon;

/// <summary>The game's one gateway to the platform's game services.</summary>
public sealed class QORVessaSocialHelper : MonoSingleton<QORVessaSocialHelper>
{
    public enum InitCallbackStage { AfterUserAuthenticate, AfterInitComplete }

    public delegate void LoginDelegate(bool isAuthenticated, bool authTimeout, string authID);

    bool isFirstTimeSignIn = true;

    /// <summary>Whether the player wants to be signed in without being asked.</summary>
    public bool AppShouldAutoSignIn
    {
        get => Prefs.GetInt("AppShouldAutoSignIn", 1) != 0;
        private set => Prefs.Set("AppShouldAutoSignIn", value ? 1 : 0);
    }

    public bool UsesAchievements { get; set; } = true;

    public bool IsSigningIn { get; private set; }

    public bool IsUserAuthenticated => GameServicesClient.Instance.Player != null;

    public bool IsFirstTimeSignIn() => isFirstTimeSignIn;

    public bool CanSilentSignIn() => true;

    /// <summary>Empty while nobody is signed in.</summary>
    public string GetUserID() => GameServicesClient.Instance.Player?.Id ?? "";

    public void SignIn(LoginDelegate? del, InitCallbackStage callbackAtStage, bool forceSignInPage) =>
        Authenticate(del, silent: false);

    public void TrySilentSignIn(LoginDelegate? del, InitCallbackStage callbackAtStage, bool forceSignInPage) =>
        Authenticate(del, silent: true);

    // Later: both by the platform's own id of the achievement.
    public void UnlockAchievement(string achievementID, Action<bool> del) =>
        GameServicesClient.Instance.ReportProgress(achievementID, 100, del);

    public bool IsAchievementComplete(string friendlyID) => GameServicesClient.Instance.ProgressOf(friendlyID) >= 100;

    void Authenticate(LoginDelegate? del, bool silent)
    {
        IsSigningIn = true;
        GameServicesClient.Instance.SignIn(authenticated =>
        {
            if (authenticated || !silent)
                AppShouldAutoSignIn = authenticated;
            isFirstTimeSignIn &= !authenticated;
            IsSigningIn = false;
            del?.Invoke(authenticated, authTimeout: false, GetUserID());
        });
    }

    public void SetLeaderboardRemaps(string[] currentPlatformRemaps)
    {
        // Later: keeps the platform's names of the rankings.
    }

    public void SetAchievementRemaps(string[] currentPlatformRemaps)
    {
        // Later: keeps the platform's names of the achievements.
    }
}
