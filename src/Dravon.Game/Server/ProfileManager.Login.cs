using static Dravon.ProfileManager.ProfilePermutationEnum;

namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>How the device's profile and the signed-in platform account stand to each other.</summary>
    public enum ProfilePermutationEnum
    {
        Unknown = -1,
        Unknown0,
        NoAuthAccountProfNotLinked,
        NoAuthAccountProfLinked,
        AuthAccountJustLinkedToThisProf,
        AuthAccountNotLinkedProfLinked,
        AuthAccountLinkedProfNotLinked,
        AuthAccountLinkedToThisProf,
        AuthAccountLinkedProfLinkedToOther,
    }

    LoginHandler? loginHandler;
    ILoginDialogHandler? dialogHandler;

    /// <summary>Shows the questions of a login in place of the native dialogs.</summary>
    public interface ILoginDialogHandler
    {
        void PresentMessageBox1(
            string dialogId, string title, string body, string button1, LoginHandler.DialogButtonClicked clicked);

        void PresentMessageBox2(
            string dialogId, string title, string body, string button1, string button2,
            LoginHandler.DialogButtonClicked clicked);
    }

    /// <summary>A <see cref="ProfilePermutationEnum"/> as the server sent it.</summary>
    [Runtime]
    public int ProfilePermutation { get; set; }

    /// <summary>
    /// The player has answered the question of this error before the restart, so the login does not ask again.
    /// </summary>
    [Runtime]
    public bool ProfileError4Notified { get; set; }

    /// <inheritdoc cref="ProfileError4Notified"/>
    [Runtime]
    public bool ProfileError5Notified { get; set; }

    /// <inheritdoc cref="ProfileError4Notified"/>
    [Runtime]
    public bool ProfileError7Notified { get; set; }

    public ProfilePermutationEnum GetProfilePermutationEnum() => (ProfilePermutationEnum)ProfilePermutation;

    /// <summary>The profile is linked to some platform account.</summary>
    public bool IsProfileSecured() => IsProfileSecuredAgainstCurrentSocialAccount()
        || GetProfilePermutationEnum() is NoAuthAccountProfLinked or AuthAccountNotLinkedProfLinked
            or AuthAccountLinkedProfLinkedToOther;

    public bool IsProfileSecuredAgainstCurrentSocialAccount() =>
        GetProfilePermutationEnum() is AuthAccountJustLinkedToThisProf or AuthAccountLinkedToThisProf;

    /// <summary>A platform account is signed in.</summary>
    public bool DoesProfilePermutationInferSocialAccount() =>
        GetProfilePermutationEnum() is >= AuthAccountJustLinkedToThisProf and <= AuthAccountLinkedProfLinkedToOther;

    public string GetLoginHandlerAuthProvider() => loginHandler?.AuthProvider ?? "A";

    public string GetLoginHandlerKeyChainRecoveryKey() => loginHandler?.GetKeyChainRecoveryKey() ?? "";

    public bool IsLoginHandlerExecuting() => loginHandler is { IsExecuting: true };

    public void SetDialogHandler(ILoginDialogHandler? handler) => dialogHandler = handler;

    /// <summary>Installs the handler that knows platform accounts, unless there is one already.</summary>
    public void SetLoginHandler()
    {
        if (loginHandler != null)
            return;

        loginHandler = new LoginHandlerVessaSocial(this, LoginHandlerVessaSocial.LoginParams);
        ForgetNotifiedErrors();
    }

    public void LoginAsync(LoginHandler.LoginDelegate? del)
    {
        if (loginHandler == null)
            del?.Invoke(LoginHandler.LoginResult.Error);
        else
            Run(loginHandler.Login(del));
    }

    void ForgetNotifiedErrors() => ProfileError4Notified = ProfileError5Notified = ProfileError7Notified = false;
}
