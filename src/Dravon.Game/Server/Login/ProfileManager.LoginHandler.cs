namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>One way of logging the device's profile in, or of getting a new one.</summary>
    public class LoginHandler
    {
        public enum LoginResult { Success, Cancel, Error }

        public delegate void LoginDelegate(LoginResult result);

        /// <param name="btnIndex">0 for the first button, 1 for the second.</param>
        public delegate void DialogButtonClicked(string dialogId, int btnIndex);

        public LoginHandler(ProfileManager prof, string authProvider)
        {
            Prof = prof;
            AuthProvider = authProvider;
            Response = Wait.While(() => !GotResponse);
        }

        /// <summary>The letter by which the server knows the kind of account.</summary>
        public string AuthProvider { get; }

        public bool IsExecuting { get; private set; }

        protected ProfileManager Prof { get; }

        /// <summary>The awaited reply, sign-in or click has come.</summary>
        protected bool GotResponse { get; set; }

        /// <summary>Holds until <see cref="GotResponse"/>.</summary>
        protected Wait Response { get; }

        protected int LastDialogButtonClicked { get; set; }

        protected static bool ServerFailed => Transport.GetErrorType() != ServerErrorType.None;

        public string GetKeyChainRecoveryKey() => "usv";

        public Steps Login(LoginDelegate? del)
        {
            IsExecuting = true;
            try
            {
                yield return Wait.For(Execute(del));
            }
            finally
            {
                IsExecuting = false;
            }
        }

        public virtual Steps Execute(LoginDelegate? del)
        {
            del?.Invoke(LoginResult.Success);
            yield break;
        }

        /// <summary>The texts are keys, if the text table knows the title.</summary>
        public void ShowDialog1(
            string dialogId, string title, string body, string button1, DialogButtonClicked? clicked = null)
        {
            var text = BeginDialog(title);
            clicked ??= OnDialogButtonClicked;
            if (Prof.dialogHandler is { } presenter)
                presenter.PresentMessageBox1(dialogId, text(title), text(body), text(button1), clicked);
            else
                ShowNativeDialog1(dialogId, text(title), text(body), text(button1), clicked);
        }

        /// <inheritdoc cref="ShowDialog1"/>
        public void ShowDialog2(
            string dialogId, string title, string body, string button1, string button2,
            DialogButtonClicked? clicked = null)
        {
            var text = BeginDialog(title);
            clicked ??= OnDialogButtonClicked;
            if (Prof.dialogHandler is { } presenter)
                presenter.PresentMessageBox2(dialogId, text(title), text(body), text(button1), text(button2), clicked);
            else
                ShowNativeDialog2(dialogId, text(title), text(body), text(button1), text(button2), clicked);
        }

        public void OnDialogButtonClicked(string dialogId, int btnIndex)
        {
            LastDialogButtonClicked = btnIndex;
            GotResponse = true;
        }

        /// <summary>
        /// The callback for a command whose reply is awaited next. Errors are read from the transport.
        /// </summary>
        protected ServerResponseDel Awaited()
        {
            GotResponse = false;
            return _ => GotResponse = true;
        }

        /// <returns>Whether the device remembers a profile.</returns>
        protected bool LoadIdentity()
        {
            Transport.LoadUID(out Prof.profileID, out Prof.profileSecret);
            return Prof.profileID.Valid;
        }

        /// <summary>Reports success, unless the transport holds an error; that stays for the shell's dialog.</summary>
        protected void Finish(LoginDelegate? del)
        {
            if (ServerFailed)
                Prof.CurrentLogInStatus = LogInStatus.ReportFailed;
            del?.Invoke(ServerFailed ? LoginResult.Error : LoginResult.Success);
        }

        static void ShowNativeDialog1(
            string dialogId, string title, string body, string button1, DialogButtonClicked clicked) =>
            NativeDialog.MessageBox1(
                dialogId, title, body, NativeDialog.IconType.Alert, button1, _ => clicked(dialogId, 0));

        static void ShowNativeDialog2(
            string dialogId, string title, string body, string button1, string button2, DialogButtonClicked clicked) =>
            NativeDialog.MessageBox2(
                dialogId, title, body, NativeDialog.IconType.Alert, button1, button2,
                _ => clicked(dialogId, 0), _ => clicked(dialogId, 1));

        /// <returns>What makes the shown text of each argument.</returns>
        Func<string, string> BeginDialog(string title)
        {
            GotResponse = false;
            LastDialogButtonClicked = 0;
            return TextManager.GetHasMessage(title) ? key => TextManager.Msg(key) : text => text;
        }
    }
}
