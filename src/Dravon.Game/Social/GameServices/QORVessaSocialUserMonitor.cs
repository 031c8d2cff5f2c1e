/*
 * Checks each newly reported platform account against the profile in play. The helper's listener
 * puts the account into pendingUserID, and OnStep moves a small state machine along: wait until a
 * query is possible, query the server or use the remembered digest, let
 * ResolveProfilePermutationResult choose a dialog, then restart or begin again. The dialog
 * routines do not act themselves; they leave their outcome in gotDialogResult for OnStep to pick
 * up. ResetStates is the way back to the first stage and invalidates a query that is still out.
 */
using static Dravon.ProfileManager.ProfilePermutationEnum;

namespace Dravon;

/// <summary>
/// Asks the server how a newly signed-in account stands to the profile in play, and restarts the game, with the
/// player's consent, if the account has another.
/// </summary>
public sealed class QORVessaSocialUserMonitor : Script
{
    /// <summary>
    /// The normal round goes down this list and returns to the first stage through ResetStates.
    /// Nothing in OnStep leads out of the last one.
    /// </summary>
    enum CheckStage { CheckForUserChange, WaitProfilePermutationResult, WaitingDialogComplete, WaitingToRestartApp }

    enum DialogResult { None, Continue, Restart }

    /// <summary>Holds the digest of the account to which the profile was last seen linked.</summary>
    const string CacheKey = "Perm36";

    const float SignInDelaySeconds = 3;
    const int Closed = -1, FirstButton = 0, SecondButton = 1;

    /// <summary>The newest account that has not been looked at, and the one that is being looked at.</summary>
    string pendingUserID = "", workingUserID = "";

    CheckStage checkStage;
    DialogResult gotDialogResult;
    /// <summary>
    /// The first is also set without a query, when the digest shows that the account is linked. The
    /// second notes that a login was running when the account was reported.
    /// </summary>
    bool gotServerResult, gotNewUserWhileLoggingIn;

    /// <summary>Rises with every reset, so that the answer to an abandoned query is known as such.</summary>
    int currentQueryID;

    /// <summary>
    /// Result of the latest Ask: Closed, FirstButton or SecondButton. It is a field because a
    /// routine cannot return a value to the one that waits for it.
    /// </summary>
    int lastAnswer;

    static ProfileManager Profile => ProfileManager.Instance;

    static ProfileManager.LoginHandlerVessaSocial.Params Texts => ProfileManager.LoginHandlerVessaSocial.LoginParams;

    /// <summary>The run's one automatic sign-in, once the player has been at home for a moment.</summary>
    public static void TryStartSocialLogin() => MenuController.Instance.Alive?.Run(SignInWhenSettled());

    protected override void OnStarted()
    {
        QORVessaSocialHelper.Instance.Alive?.AddUserChangedListener(OnAuthenticatedUserChanged);
        EventManager.AddListener("OnBeginBootFlow", OnBeginBoot);
    }

    protected override void OnDestroyed()
    {
        QORVessaSocialHelper.CachedInstance.Alive?.RemoveUserChangedListener(OnAuthenticatedUserChanged);
        if (EventManager.ValidInstance)
            EventManager.RemoveListener("OnBeginBootFlow", OnBeginBoot);
    }

    protected override void OnStep()
    {
        // A newer account makes the running query pointless. The reset takes effect before the
        // switch, so the new account can be queried in this same step. Once a dialog stage is
        // reached, the newer account waits for its end.
        if (checkStage == CheckStage.WaitProfilePermutationResult && pendingUserID.Length > 0)
            ResetStates();

        switch (checkStage)
        {
            case CheckStage.CheckForUserChange when pendingUserID.Length > 0 && CanQueryProfilePermutation():
                checkStage = CheckStage.WaitProfilePermutationResult;
                RequestQueryProfilePermutation();
                break;

            case CheckStage.WaitProfilePermutationResult when gotServerResult:
                // The stage changes only inside ResolveProfilePermutationResult, so this request
                // is repeated in each step until that has run.
                Unasked.Show(Unasked.Turn.Account, ResolveProfilePermutationResult);
                break;

            case CheckStage.WaitingDialogComplete when gotDialogResult == DialogResult.Restart:
                checkStage = CheckStage.WaitingToRestartApp;
                ServerErrorHandler.SilentRestart();
                break;

            case CheckStage.WaitingDialogComplete when gotDialogResult == DialogResult.Continue:
                ResetStates();
                break;
        }
    }

    static Steps SignInWhenSettled()
    {
        var delay = SignInDelaySeconds;
        while (delay > 0 || TutorialDialog.IsActiveCheap())
        {
            // Given up, not postponed, when the player leaves the main menu or a restart or an
            // error dialog gets in the way.
            if (MenuController.GetMode() != MenuModes.MainMenu || GameFlowController.ForceRestart
                || GameFlowController.PendingRestart || ServerErrorHandler.DialogOpen)
                yield break;

            // After a conversation there is no more waiting.
            delay = TutorialDialog.IsActiveCheap() ? 0 : delay - Clock.UnscaledDelta;
            yield return Wait.Frame;
        }

        QORVessaSocialHelper.Instance.SignIn(
            null, QORVessaSocialHelper.InitCallbackStage.AfterInitComplete, forceSignInPage: false);
    }

    /// <summary>
    /// The provider is part of the text, so the same account id under another provider does not
    /// match the stored digest.
    /// </summary>
    static string DigestOf(string authID) =>
        ServerDataManager.GetD5($"{Profile.GetLoginHandlerAuthProvider()}:{authID}");

    /// <summary>
    /// Both must hold: the profile itself says that it is linked, and the digest names this very
    /// account. A profile linked to account A therefore still leads to a query for account B.
    /// </summary>
    static bool IsKnownToBeLinked(string authID) =>
        Profile.GetProfilePermutationEnum()
            is NoAuthAccountProfLinked or AuthAccountJustLinkedToThisProf or AuthAccountLinkedToThisProf
        && PlayerPrefsHelper.ReadString(CacheKey, "") == DigestOf(authID);

    static void CacheProfilePermutation(string authID)
    {
        var linked = Profile.IsProfileSecuredAgainstCurrentSocialAccount();
        // An unlinked result overwrites the digest, so that an old link is not believed later.
        PlayerPrefsHelper.WriteString(CacheKey, linked ? DigestOf(authID) : "");
        Prefs.Save();
    }

    void OnBeginBoot(object? source, EventArgs? args)
    {
        StopAll();
        ResetStates();
        // ResetStates leaves the pending account alone, because in OnStep that is the one to be
        // checked next. A new boot drops it too.
        pendingUserID = "";
    }

    void OnAuthenticatedUserChanged(string authID, string socialPlatform)
    {
        if (Hardware.BuildTarget != Hardware.BuildTargets.Android || !ProfileManager.ValidInstance
            || checkStage == CheckStage.WaitingToRestartApp)
            return;

        // If account A is being checked and the player goes to B and back to A before the next
        // step, B is forgotten and the check of A goes on. A sign-out arrives as the empty id and
        // likewise leaves nothing pending.
        pendingUserID = authID == workingUserID ? "" : authID;
        gotNewUserWhileLoggingIn = Profile.IsLoginHandlerExecuting();
        AnalyticsDataManager.Instance.UpdateSocialProperties(pendingUserID, socialPlatform);
    }

    void ResetStates()
    {
        // Raised first of all, so that a late success for the old number is ignored.
        currentQueryID++;
        Unasked.Withdraw(Unasked.Turn.Account);
        (checkStage, gotDialogResult) = (CheckStage.CheckForUserChange, DialogResult.None);
        (workingUserID, gotServerResult, gotNewUserWhileLoggingIn) = ("", false, false);
    }

    bool CanQueryProfilePermutation()
    {
        // The comparison with false also covers a helper that is not there: null differs from
        // false, so no query is made.
        if (!MenuController.IsFreeForInput || !Profile.SafeToRequest() || QORVessaSocialHelper.Instance.Alive?.IsSigningIn != false
            || Profile.IsLoginHandlerExecuting() || ServerDataManager.Instance.RequestsInQueue > 0)
            return false;

        if (gotNewUserWhileLoggingIn && Profile.DoesProfilePermutationInferSocialAccount())
            pendingUserID = ""; // the login has dealt with that account
        // Asked again because the line above may just have emptied it. This check thus changes
        // state and is more than a question.
        return pendingUserID.Length > 0;
    }

    void RequestQueryProfilePermutation()
    {
        (workingUserID, pendingUserID) = (pendingUserID, "");
        // A match stands in for the server's answer, and OnStep goes on with it as it would after
        // a query.
        gotServerResult = IsKnownToBeLinked(workingUserID);
        if (gotServerResult)
        {
            Log.Info("[QORVessaSocialUserMonitor] GetCachedProfilePermutation: GotPermCache");
            // With this value ResolveProfilePermutationResult takes its default case and shows no
            // dialog.
            Profile.ProfilePermutation = (int)AuthAccountLinkedToThisProf;
            return;
        }

        var issuedQueryID = currentQueryID;
        Profile.RequestQueryGameCentre2(workingUserID, Profile.GetLoginHandlerAuthProvider(), error =>
        {
            // If the query went out as number 4 and a reset has made it 5, a success is dropped
            // and the stage is left to the newer check.
            gotServerResult |= !error && issuedQueryID == currentQueryID;
            if (!error)
                return;

            ResetStates();
            pendingUserID = "";
            ServerErrorHandler.ProcessServerError();
        });
    }

    /// <returns>Null without a question.</returns>
    Steps? ResolveProfilePermutationResult()
    {
        // Set before the switch, since the default case resets the stage and must have the last
        // word. The digest is also written first, because that reset empties workingUserID.
        checkStage = CheckStage.WaitingDialogComplete;
        CacheProfilePermutation(workingUserID);
        Log.Info("[QORVessaSocialUserMonitor] Processing user change (HIDDEN) profile permutation= <HIDDEN>");
        switch (Profile.GetProfilePermutationEnum())
        {
            case AuthAccountNotLinkedProfLinked:
                return ShowProfileError4Dialog();

            case AuthAccountLinkedProfNotLinked:
                return ShowProfileError5Dialog();

            case AuthAccountLinkedProfLinkedToOther:
                return ShowProfileError7Dialog();

            default:
                ResetStates();
                QuestManager.Instance.TryCheckMissingQuestAchievements(); // not only at the next arrival at home
                return null;
        }
    }

    Steps ShowProfileError4Dialog()
    {
        // The answer is not looked at: closing the dialog leads to the restart just as the button
        // does.
        yield return Wait.For(Ask(Texts.ProfError4Title, Texts.ProfError4Body, Texts.ProfError4Btn1));
        (Profile.ProfileError4Notified, gotDialogResult) = (true, DialogResult.Restart);
    }

    Steps ShowProfileError7Dialog()
    {
        yield return Wait.For(Ask(Texts.ProfError7Title, Texts.ProfError7Body, Texts.ProfError7Btn1));
        (Profile.ProfileError7Notified, gotDialogResult) = (true, DialogResult.Restart);
    }

    /// <summary>Loading the account's profile loses this one for good, so it takes two yeses.</summary>
    Steps ShowProfileError5Dialog()
    {
        yield return Wait.For(
            Ask(Texts.ProfError5Title, Texts.ProfError5Body, Texts.ProfError5Btn1, Texts.ProfError5Btn2));
        if (lastAnswer == FirstButton)
        {
            yield return Wait.For(Ask(
                Texts.ProfError5AgainTitle, Texts.ProfError5AgainBody, Texts.ProfError5AgainBtn1,
                Texts.ProfError5AgainBtn2));
        }

        // Holds the answer to the second question if there was one, otherwise to the first. First
        // button and then second button gives 1, so the profile is kept; closing either dialog,
        // which gives -1, does the same.
        if (lastAnswer == FirstButton)
        {
            (Profile.ProfileError5Notified, gotDialogResult) = (true, DialogResult.Restart);
            yield break;
        }

        yield return Wait.For(Ask(Texts.ProfError5AdviseTitle, Texts.ProfError5AdviseBody, Texts.ProfError5AdviseBtn1));
        gotDialogResult = DialogResult.Continue;
    }

    /// <summary>Takes text keys, and ends with <see cref="lastAnswer"/> set once no dialog is open.</summary>
    Steps Ask(string title, string body, string button1, string? button2 = null)
    {
        // Set before anything can end the routine. Without it, a second question that finds no
        // dialog would inherit the yes given to the first.
        lastAnswer = Closed;
        if (ModalGenericDialog.FetchDialog().Alive is not { } box)
            yield break;

        int? answer = null;
        TutorialEventManager.ResetNagInterval();
        box.SetCloseHandler(_ => answer = Closed);
        box.SetActionHandler(_ => answer = FirstButton);
        box.SetAction2Handler(_ => answer = SecondButton);
        (title, body, button1) = (TextManager.Msg(title), TextManager.Msg(body), TextManager.Msg(button1));
        if (button2 == null)
            box.InvokeDialog(title, body, button1);
        else
            box.InvokeDialog(title, body, button1, TextManager.Msg(button2), cards: null);

        // An answer alone is not enough, as the next dialog must not open over one that is still
        // up. A box that disappears unanswered ends the wait too and counts as closed.
        yield return Wait.While(() => box != null && (answer == null || UIRoot.IsModalActive()));
        lastAnswer = answer ?? Closed;
    }
}
