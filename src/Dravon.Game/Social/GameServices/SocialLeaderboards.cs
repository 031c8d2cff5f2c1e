/*
 * Reports the player's total experience to the platform and opens its leaderboard and achievement
 * screens. PostToXPLeaderboard works only with a player who is already signed in, while the two
 * Show methods start routines that first sign the player in behind a wait dialog. Each routine
 * then checks the sign-in itself and shows either the screen or a notice.
 */
namespace Dravon;

/// <summary>The platform's ranking by experience, and the way to its screens.</summary>
public static class SocialLeaderboards
{
    public const string XPLeaderboard = "vuxleaderboard1";

    static ProfileManager Profile => ProfileManager.Instance;

    static QORVessaSocialHelper Services => QORVessaSocialHelper.Instance;

    static string XPLeaderboardID => Services.ValidateLeaderboardID(XPLeaderboard, Profile.GetProfile().Specere);

    /// <summary>With what the captain's levels have used up.</summary>
    public static long GetTotalXP() =>
        Profile.FindCard(Commodities.XP) is { } card ? (long)card.Value + card.ValueUsed : 0;

    public static void PostToXPLeaderboard()
    {
        if (Profile.SafeToRequest() && !Profile.GetProfile().IsAdministrator && GetTotalXP() > 0
            && Services.Alive?.IsUserAuthenticated == true)
            Services.ReportScore(GetTotalXP(), XPLeaderboardID, null);
    }

    /// <summary>
    /// Board and total are fixed at this call, so experience gained during the sign-in is not in
    /// the score sent.
    /// </summary>
    public static void ShowXPLeaderboardUI() =>
        MenuController.Instance.StartCoroutine(ShowSocialLeaderboardAsync(XPLeaderboardID, GetTotalXP()));

    public static void ShowAchievementsUI() => MenuController.Instance.StartCoroutine(ShowSocialAchievementsAsync());

    static Steps ShowSocialLeaderboardAsync(string leaderboardID, long updatedScore)
    {
        UIHelper.ShowServerWaitDialog();
        yield return RequestSocialAccountSignIn();
        if (!Services.IsUserAuthenticated)
        {
            MenuMode_Helpers.ShowNotice(
                "LBOARD_NoGameCenter_Title", "LBOARD_NoGooglePlay_Body", "LBOARD_NoGameCenter_Btn");
            UIHelper.DismissServerWaitDialog();
            yield break;
        }

        if (updatedScore > 0 && Profile.GetProfile().NGC4826 == 0)
        {
            var scoreReported = false;
            // A refused score ends the wait as well, since the result is ignored.
            Services.ReportScore(updatedScore, leaderboardID, _ => scoreReported = true);
            var timeout = MetaConstsManager.MetaConsts.GameCenterPostScoreTimeout;
            // The board opens even if no answer comes. With frames of 0.1 and a limit of 0.25 the
            // loop waits two frames, as the third sum, 0.3, is over the limit.
            for (var timer = Clock.Delta; !scoreReported && timer <= timeout; timer += Clock.Delta)
                yield return Wait.Frame;
        }

        Services.ShowLeaderboardUI(leaderboardID);
        UIHelper.DismissServerWaitDialog();
    }

    static Steps ShowSocialAchievementsAsync()
    {
        UIHelper.ShowServerWaitDialog();
        yield return RequestSocialAccountSignIn();
        if (Services.IsUserAuthenticated)
        {
            Services.ShowAchievementUI();
        }
        else
        {
            MenuMode_Helpers.ShowNotice(
                "ACHIEVEMENT_NoGooglePlay_Title", "ACHIEVEMENT_NoGooglePlay_Body", "ACHIEVEMENT_NoGooglePlay_Btn");
        }

        UIHelper.DismissServerWaitDialog();
    }

    /// <summary>
    /// The wait ends on failure and timeout too, because the helper answers those as well, so
    /// callers must look at IsUserAuthenticated afterwards. If the player is signed in already,
    /// there is nothing to wait for.
    /// </summary>
    static Wait RequestSocialAccountSignIn()
    {
        var answered = Services.IsUserAuthenticated;
        if (!answered)
        {
            Services.SignIn(
                (_, _, _) => answered = true, QORVessaSocialHelper.InitCallbackStage.AfterInitComplete,
                forceSignInPage: false);
        }

        return Wait.While(() => !answered);
    }
}
