/*
 * Logs in with a platform account beside the device's identity. Execute first obtains authID, then
 * logs in or creates a profile, lets ResolveLinkError settle a conflict between the two, and
 * finally queries the profile permutation. The steps share GotResponse, on which the Response wait
 * depends: whatever starts something to wait for sets it to false, and the reply, sign-in or click
 * sets it to true. Errors are not passed along but read from the transport, so each login or
 * creation clears the last one before it is sent.
 */
namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>
    /// Logs in with the device's identity and the platform account, and settles it when the two disagree.
    /// </summary>
    public sealed class LoginHandlerVessaSocial(ProfileManager prof, LoginHandlerVessaSocial.Params p)
        : LoginHandler(prof, p.AuthProvider)
    {
        /// <summary>
        /// With NoLogin neither sign-in call can be reached, so an account is used only if the
        /// platform already has a user.
        /// </summary>
        public static readonly Params LoginParams = new(
            AuthProvider: "G",
            ProfError4Title: "SRVERR_TITLE_LoginProfileError4_Android",
            ProfError4Body: "SRVERR_BODY_LoginProfileError4_Android",
            ProfError4Btn1: "SRVERR_BTN_LoginProfileError4_Android",
            ProfError5Title: "SRVERR_TITLE_LoginProfileError5_Android",
            ProfError5Body: "SRVERR_BODY_LoginProfileError5_Android",
            ProfError5Btn1: "SRVERR_BTN1_LoginProfileError5_Android",
            ProfError5Btn2: "SRVERR_BTN2_LoginProfileError5_Android",
            ProfError5AgainTitle: "SRVERR_TITLE_LoginProfileError5Again_Android",
            ProfError5AgainBody: "SRVERR_BODY_LoginProfileError5Again_Android",
            ProfError5AgainBtn1: "SRVERR_BTN1_LoginProfileError5Again_Android",
            ProfError5AgainBtn2: "SRVERR_BTN2_LoginProfileError5Again_Android",
            ProfError5AdviseTitle: "SRVERR_TITLE_LoginProfileError5Advise_Android",
            ProfError5AdviseBody: "SRVERR_BODY_LoginProfileError5Advise_Android",
            ProfError5AdviseBtn1: "SRVERR_BTN1_LoginProfileError5Advise_Android",
            ProfError7Title: "SRVERR_TITLE_LoginProfileError7_Android",
            ProfError7Body: "SRVERR_BODY_LoginProfileError7_Android",
            ProfError7Btn1: "SRVERR_BTN_LoginProfileError7_Android",
            LoginMethod: Params.SocialLoginMethod.NoLogin);

        /// <summary>
        /// These are the button indices of the question, so the first button must be the one that
        /// replaces and the second the one that keeps.
        /// </summary>
        const int Replace = 0, Keep = 1;

        /// <summary>The signed-in platform account; empty if there is none.</summary>
        string authID = "";

        public override Steps Execute(LoginDelegate? del)
        {
            // Reset before the first possible exit, so a login that ends early does not leave the
            // permutation of an earlier one.
            Prof.ProfilePermutation = (int)ProfilePermutationEnum.Unknown0;
            if (!MetaConstsManager.Loaded)
            {
                // The sign-in needs the constants for its cache settings. Setting an error here
                // makes Finish report Error and not Success, though no command has been sent.
                Log.Error("[LOGIN HANDLER] MetaConstsManager.metaConsts == null ???");
                Transport.SetServerError(ServerErrorType.DataUpdate, "");
                Finish(del);
                yield break;
            }

            RequestSocialPlatformLogin(MetaConstsManager.MetaConsts);
            // Passes at once when no sign-in was started, since GotResponse is then already true.
            yield return Response;

            if (LoadIdentity())
                RequestLogIn(authID);
            else
                RequestCreateProfile(authID);
            yield return Response;
            // Comes before the check for failure, because a link error can still be cured by a
            // second command.
            yield return Wait.For(ResolveLinkError());

            // What remains is an error that ResolveLinkError does not handle, or one from its
            // second command. Conflicts are settled in a single pass, so a new link error goes to
            // Finish.
            if (!ServerFailed)
            {
                RequestQueryProfilePermutation(authID);
                yield return Response;
            }

            // Checked again because the query itself may have failed. The notified errors are
            // forgotten only when every step went well.
            if (!ServerFailed)
            {
                Log.Info($"[LOGIN HANDLER] Profile Permutation = {Prof.ProfilePermutation}");
                Prof.ForgetNotifiedErrors();
            }

            Finish(del);
        }

        static void ClearLastReportedServerError() => Transport.ClearServerError();

        Steps ResolveLinkError()
        {
            // Each wait before a command falls through if its question is not asked: the last response still stands.
            switch (Transport.GetErrorType())
            {
                case ServerErrorType.ProfileError4:
                    Log.Info("[LOGIN HANDLER] ProfileError4 - Create new profile for non-linked social account.");
                    if (!Prof.ProfileError4Notified)
                        PromptUserAboutToCreateAndLinkNewSocialAccountProfile();
                    yield return Response;
                    // The dialog has one button and offers no choice: any click leads to the
                    // creation.
                    RequestCreateProfile(authID);
                    break;

                case ServerErrorType.ProfileError5:
                    Log.Info("[LOGIN HANDLER] ProfileError5 - " +
                        "Prompt to replace non-secured profile with linked social account.");
                    // Decides the case in which the question is not asked again: the login then
                    // goes on to recover the account's profile. If it is asked, the final answer
                    // overwrites this value.
                    LastDialogButtonClicked = Replace;
                    if (!Prof.ProfileError5Notified)
                        AskUserToReplaceUnsecuredProfileWithSocialAccountProfile();
                    yield return Response;
                    // Keeping the device's profile means logging in with an empty account, so the
                    // platform account plays no part in that command.
                    if (LastDialogButtonClicked == Replace)
                        RequestRecoverProfile(authID);
                    else
                        RequestLogIn("");
                    break;

                case ServerErrorType.ProfileError7:
                    Log.Info(
                        "[LOGIN HANDLER] ProfileError7 - Automatically recover other social account linked profile.");
                    if (!Prof.ProfileError7Notified)
                        PromptUserAboutToRecoverOtherSocialAccountProfile();
                    yield return Response;
                    RequestRecoverProfile(authID);
                    break;
            }

            // Waits for the command sent by the chosen case. Without a link error nothing was
            // sent, and the wait passes on the earlier reply.
            yield return Response;
        }

        void RequestSocialPlatformLogin(MetaConsts tunables)
        {
            // Each bit switches one setting. A value of 5 has bits 1 and 4, so achievement caching
            // and string builder marshaling are on and player caching is off.
            QORGPGCache.EnableAchievementCaching = (tunables.GPGCacheEnable & 1) != 0;
            QORGPGCache.EnablePlayerCaching = (tunables.GPGCacheEnable & 2) != 0;
            QORGPGCache.EnableStringBuilderMarshaling = (tunables.GPGCacheEnable & 4) != 0;

            // Assumes the outcome of the paths that start nothing: no account, and nothing to wait
            // for. Without the second assignment, Execute could wait for a callback that does not
            // come.
            authID = "";
            GotResponse = true;
            if (!QORVessaSocialHelper.ValidInstance())
            {
                Log.Info("[LOGIN HANDLER] RequestSocialPlatformLogin : there is no platform sign-in");
                return;
            }

            var platform = QORVessaSocialHelper.Instance;
            var first = platform.IsFirstTimeSignIn();
            const QORVessaSocialHelper.InitCallbackStage Stage =
                QORVessaSocialHelper.InitCallbackStage.AfterUserAuthenticate;
            if (first && !platform.AppShouldAutoSignIn)
            {
                Log.Info("[LOGIN HANDLER] RequestSocialPlatformLogin : App should not auto sign-in!");
            }
            else if (first && p.LoginMethod == Params.SocialLoginMethod.SilentOnly && platform.CanSilentSignIn())
            {
                // Set before the call, so that a callback which runs during it is not undone
                // afterwards.
                GotResponse = false;
                platform.TrySilentSignIn(OnSocialAccountLoginResult, Stage, forceSignInPage: false);
            }
            else if (first && p.LoginMethod == Params.SocialLoginMethod.Always)
            {
                GotResponse = false;
                platform.SignIn(OnSocialAccountLoginResult, Stage, forceSignInPage: false);
            }
            else
            {
                // Also reached with SilentOnly when a silent sign-in is not possible. No sign-in
                // is started; the user ID that the platform holds is taken as it is.
                OnSocialAccountLoginResult(isAuthenticated: true, authTimeout: false, platform.GetUserID());
            }
        }

        /// <summary>
        /// A failed sign-in leaves authID empty, and the login goes on with the device's identity
        /// alone.
        /// </summary>
        void OnSocialAccountLoginResult(bool isAuthenticated, bool authTimeout, string id)
        {
            if (isAuthenticated)
                authID = id;
            Log.Info($"[LOGIN HANDLER] authID = {authID}");
            GotResponse = true;
        }

        void RequestLogIn(string account)
        {
            // Removes the error being resolved, so that ServerFailed afterwards speaks of this
            // command and not of the one before.
            ClearLastReportedServerError();
            Prof.RequestLogIn2(account, AuthProvider, Awaited());
        }

        void RequestCreateProfile(string account)
        {
            ClearLastReportedServerError();
            Prof.RequestCreateProfile2(account, AuthProvider, Awaited());
        }

        /// <summary>The server answers a creation for an account that it knows with that account's profile.</summary>
        void RequestRecoverProfile(string account) => RequestCreateProfile(account);

        void RequestQueryProfilePermutation(string account) =>
            Prof.RequestQueryGameCentre2(account, AuthProvider, Awaited());

        void PromptUserAboutToCreateAndLinkNewSocialAccountProfile() =>
            ShowDialog1("ProfileError4Warn", p.ProfError4Title, p.ProfError4Body, p.ProfError4Btn1);

        void PromptUserAboutToRecoverOtherSocialAccountProfile() =>
            ShowDialog1("ProfileError7Warn", p.ProfError7Title, p.ProfError7Body, p.ProfError7Btn1);

        /// <summary>
        /// Runs beside ResolveLinkError, which waits on Response. That wait holds because the first
        /// ShowDialog2 sets GotResponse to false.
        /// </summary>
        void AskUserToReplaceUnsecuredProfileWithSocialAccountProfile() =>
            Prof.Run(AskUserToReplaceUnsecuredProfileWithSocialAccountProfileAsync());

        /// <summary>Replacing loses the device's profile for good, so it takes two yeses.</summary>
        Steps AskUserToReplaceUnsecuredProfileWithSocialAccountProfileAsync()
        {
            // The clicks go into this local and not into GotResponse, so the login keeps waiting
            // until the last dialog is closed. One wait serves all the dialogs: it reads the
            // variable anew, and setting that to null makes it hold again.
            int? answer = null;
            var answered = Wait.While(() => answer == null);
            void Clicked(string dialogId, int btnIndex) => answer = btnIndex;

            ShowDialog2(
                "ProfileError5Ask", p.ProfError5Title, p.ProfError5Body, p.ProfError5Btn1, p.ProfError5Btn2, Clicked);
            yield return answered;

            if (answer == Replace)
            {
                answer = null;
                ShowDialog2(
                    "ProfileError5AskAgain", p.ProfError5AgainTitle, p.ProfError5AgainBody,
                    p.ProfError5AgainBtn1, p.ProfError5AgainBtn2, Clicked);
                yield return answered;
            }

            // Clicks 0 and 0 give Replace; 0 and 1 give Keep; a first 1 gives Keep without the
            // second question. The result is stored now because the single button of the advice
            // reports 0, which would read as Replace.
            var choice = answer == Replace ? Replace : Keep;
            if (choice == Keep)
            {
                answer = null;
                ShowDialog1("ProfileError5Advise", p.ProfError5AdviseTitle,
                    p.ProfError5AdviseBody, p.ProfError5AdviseBtn1, Clicked);
                yield return answered;
            }

            // Only now is the outer wait released, with the final choice in
            // LastDialogButtonClicked.
            OnDialogButtonClicked("ProfileError5Ask", choice);
        }

        /// <summary>
        /// The provider's letter, the text keys of the questions, and whether the login may start a sign-in.
        /// </summary>
        public sealed record Params(
            string AuthProvider,
            string ProfError4Title, string ProfError4Body, string ProfError4Btn1,
            string ProfError5Title, string ProfError5Body, string ProfError5Btn1, string ProfError5Btn2,
            string ProfError5AgainTitle, string ProfError5AgainBody,
            string ProfError5AgainBtn1, string ProfError5AgainBtn2,
            string ProfError5AdviseTitle, string ProfError5AdviseBody, string ProfError5AdviseBtn1,
            string ProfError7Title, string ProfError7Body, string ProfError7Btn1,
            Params.SocialLoginMethod LoginMethod)
        {
            /// <summary>
            /// Always and SilentOnly start a sign-in only if the platform reports a first one and
            /// the app may sign in by itself.
            /// </summary>
            public enum SocialLoginMethod { Always, SilentOnly, NoLogin }
        }
    }
}
