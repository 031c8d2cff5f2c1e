using static Dravon.ServerDataManager;

namespace Dravon;

/// <summary>The one way in which trouble with the server or the connection is shown to the player.</summary>
public static class ServerErrorHandler
{
    const string ServerError = "serverError";
    const NativeDialog.IconType Alert = NativeDialog.IconType.Alert;
    const int FramesBeforeConnectivityDialog = 6;

    /// <summary>A longer block counts as one for good, and its end is not shown.</summary>
    const int LongestShownBlockDays = 364;

    /// <summary>So long the sender of a failed command has to deal with it in a way of their own.</summary>
    const float HeedSeconds = 3;

    static bool errorDialogActive, connectivityErrorOpen;
    static float unheededSeconds;

    static ServerErrorHandler() =>
        GameLoop.OnReset(() => (errorDialogActive, connectivityErrorOpen, unheededSeconds) = (false, false, 0));

    public static bool DialogOpen => errorDialogActive;

    public static bool ConnectivityErrorOpen => connectivityErrorOpen;

    static ServerDataManager Transport => ServerDataManager.Instance;

    /// <summary>Makes sure of some texts: an error may come before the server has sent any.</summary>
    public static void Initialise() => TextManager.ValidateGameText("QuorlMinimalTextJSON");

    /// <summary>Empties profile and transport for a new boot, and lets failed sendings open the retry dialog.</summary>
    public static void RegisterServerRetryHandler()
    {
        DropQuestions(); // to send a command of the old session again would upset the new one
        ProfileManager.Instance.ClearCards();
        Transport.RegisterNetworkErrorDel(HandleRetryResponse);
    }

    /// <summary>
    /// Shows the current error; its button restarts the game. For the callback of a command that failed.
    /// </summary>
    public static bool ProcessServerError() => ProcessServerError(_ => ForceRestart());

    /// <summary>
    /// For each step, also of a raid and between the levels. A failure stops all sending, also that of a command whose
    /// sender does not listen: unless the player hears of it, whoever asks next waits for ever and nothing more is saved.
    /// </summary>
    public static void ShowUnheededError()
    {
        var unheeded = Transport.ServerErrorFatal && !errorDialogActive && !Window.Asking && !GameFlowController.ForceRestart;
        unheededSeconds = unheeded ? unheededSeconds + Clock.UnscaledDelta : 0;
        if (unheededSeconds < HeedSeconds)
            return;

        unheededSeconds = 0;
        ProcessServerError();
    }

    /// <returns>Whether a dialog or a restart is now under way.</returns>
    public static bool ProcessServerError(Action<string>? posHandler)
    {
        Initialise();
        if (GameFlowController.ForceRestart)
            return false;

        var error = Transport.GetErrorType();
        Log.Info($"ProcessServerError : {error}");
        if (error == ServerErrorType.UserCancel)
            ForceRestart();
        else if (ShowStorageTrouble(() => posHandler?.Invoke("")))
            return true;

        return error switch
        {
            ServerErrorType.UserCancel => true,
            ServerErrorType.TimeOut => false,
            ServerErrorType.DeviceUnsupported => HandleDeviceUnsupportedError(),
            ServerErrorType.ForcedUpdate => HandleForcedUpdateError(),
            ServerErrorType.ServerMaintenance => HandleServerMaintainanceError(),
            ServerErrorType.ProfileBlocked => HandleProfileBlockedError(posHandler),
            ServerErrorType.BeingAttacked => HandleBeingAttackedError(posHandler),
            _ => HandleGenericError(posHandler),
        };
    }

    public static bool HandleGenericError(Action<string>? posHandler)
    {
        // A refusal is forgotten when the callback of its command returns. A routine that waited for it comes later.
        var error = Transport.GetErrorType();
        if (error == ServerErrorType.None)
            error = ServerErrorType.GracefulFail;

        var texts = TextsOr(error, new(
            "Network Error",
            "Unable to connect with the server.\nPlease check your connection and try again.",
            "Try Again"));
        return ShowError(texts with { Body = $"{texts.Body} [{(int)error}]" }, posHandler);
    }

    public static bool HandleProfileBlockedError(Action<string>? posHandler)
    {
        var texts = TextsOr(Transport.GetErrorType(), new("Profile Blocked", "This profile has been blocked.\n", "OK"));
        var parts = Transport.GetErrorString().Split(':');
        var body = $"{texts.Body}\nID : {parts[0]}";
        if (parts.Length > 1 && ServerTime.TryParse(parts[1], out var end)
            && DescribeBlock(end) is { Length: > 0 } left)
            body += $"\n{left}";
        return ShowError(texts with { Body = body }, posHandler);
    }

    public static bool HandleBeingAttackedError(Action<string>? posHandler) =>
        ShowError(WithTimeLeft(Texts("SRVERR", "BeingAttacked")), posHandler);

    public static bool HandleDeviceUnsupportedError() =>
        ShowLast("deviceUnsupported", Texts("SRVERR", "DeviceUnsupported"), Window.Quit);

    public static bool HandleServerMaintainanceError() =>
        ShowLast("serverMaintainance", WithTimeLeft(Texts("SRVERR", "ServerMaintainance")), Window.Quit);

    /// <summary>The game does not go on after it.</summary>
    public static bool HandleForcedUpdateError()
    {
        var address = Transport.GetErrorString();
        return ShowLast("appVersionMismatch", Texts("SRVERR", "ForcedUpdate"), () =>
        {
            Log.Info($"Update URL : {address}");
            Window.OpenLink(address); // it opens nothing but http and https
        });
    }

    /// <summary>Shows any three texts; the button calls <paramref name="del"/>, then restarts the game.</summary>
    public static bool ShowCustomPrompt(string titleKey, string bodyKey, string buttonKey, Action? del = null)
    {
        Initialise();
        var texts = DialogTexts.LookUp(titleKey, bodyKey, buttonKey);
        MessageBox1(ServerError, texts.Title, texts.Body, Alert, texts.Button, _ =>
        {
            del?.Invoke();
            ForceRestart();
        });
        return true;
    }

    /// <summary>Asks whether a command that did not get through shall be sent again.</summary>
    public static void HandleRetryResponse(ServerErrorType errorType)
    {
        Initialise();
        if (ShowStorageTrouble(() => Restart("")))
            return;

        var name = $"Retry_{errorType}";
        var texts = DialogTexts.LookUp($"SRVERR_TITLE_{name}", $"SRVERR_BODY_{name}", $"SRVERR_BTNA_{name}");
        var restart = TextManager.Msg($"SRVERR_BTNB_{name}");
        errorDialogActive = true;
        MessageBox2(ServerError, texts.Title, texts.BodyInLines, Alert, restart, texts.Button, Restart, Retry);

        void Retry(string caption)
        {
            Log.Warn($"Error : {errorType}");
            Log.Warn("Retry");
            SafeKeeping.Revive();
            Transport.RetryLastRequest();
            errorDialogActive = false;
        }

        void Restart(string caption)
        {
            Log.Warn($"Error : {errorType}");
            Log.Warn("Restart");
            if (!Transport.FailLastRequest())
                Log.Error("Request Queue Empty! - restart will fail");
            errorDialogActive = false;

            // The queue stays blocked until the next boot, and not every command has a caller that would restart.
            if (!GameFlowController.ForceRestart)
                ForceRestart();
        }
    }

    /// <summary>For every step of the menus and of play.</summary>
    /// <returns>False while the connection is missing and its dialog has the player.</returns>
    public static bool UpdateConnectivity()
    {
        if (!MetaConstsManager.MetaConsts.ProcessConnectivity)
            return true;
        if (connectivityErrorOpen)
            return false;
        if (Transport.Connectivity == MetaConnectivity.OK)
            return true;

        MissionManager.Instance.StartCoroutine(HandleConnectivityError(Transport.Connectivity));
        return false;
    }

    public static Steps HandleConnectivityError(MetaConnectivity state)
    {
        connectivityErrorOpen = true;
        try
        {
            for (var i = 0; i < FramesBeforeConnectivityDialog; i++)
                yield return Wait.Frame;

            for (; state != MetaConnectivity.OK; state = Transport.Connectivity)
                yield return Wait.For(AskAndProbe(state));
        }
        finally
        {
            connectivityErrorOpen = false;
        }
    }

    /// <summary>Drops whatever the game is doing and boots again.</summary>
    public static void ForceRestart()
    {
        GameFlowController.PendingRestart = true;

        // Screens and levels go, and with them whoever asked. A boot runs on to its end, and may need its answers.
        if (MenuController.MenuRunning || LevelController.LevelRunning)
            DropQuestions();
        TextEntry.Current?.Cancel(); // it would outlive the screen that it was opened for
        MenuController.PanicExit();
        LevelController.PanicExit();
        Audio.StopAll(fade: 0.2f);
        GameFlowController.ForceRestart = true;
    }

    /// <summary>For restarts that are no error, such as after a change of language.</summary>
    public static void SilentRestart() => ForceRestart();

    public static void MessageBox1(
        string id, string title, string body, NativeDialog.IconType icon, string posCaption,
        Action<string>? posHandler) =>
        MessageBox3(id, title, body, icon, posCaption, "", "", posHandler, null, null);

    public static void MessageBox2(
        string id, string title, string body, NativeDialog.IconType icon,
        string posCaption, string negCaption, Action<string>? posHandler, Action<string>? negHandler) =>
        MessageBox3(id, title, body, icon, posCaption, "", negCaption, posHandler, null, negHandler);

    /// <summary>A native dialog during which the game counts as paused.</summary>
    public static void MessageBox3(
        string id, string title, string body, NativeDialog.IconType icon,
        string posCaption, string ntlCaption, string negCaption,
        Action<string>? posHandler, Action<string>? ntlHandler, Action<string>? negHandler)
    {
        OnDialogOpen();
        NativeDialog.MessageBox3(
            id, title, body, icon, posCaption, ntlCaption, negCaption,
            ThenClose(posHandler), ThenClose(ntlHandler), ThenClose(negHandler));
    }

    public static void OnDialogOpen() => PauseManager.Instance.OnApplicationPause(true);

    public static void OnDialogClose() => PauseManager.Instance.OnApplicationPause(false);

    static void DropQuestions()
    {
        Window.DropQuestions();
        errorDialogActive = false;
    }

    static Action<string> ThenClose(Action<string>? handler) => caption =>
    {
        handler?.Invoke(caption);
        OnDialogClose();
    };

    /// <returns>False if the player's files are not to blame.</returns>
    static bool ShowStorageTrouble(Action tryAgain)
    {
        SafeKeeping.NoteElsewhere(Transport.GetErrorString());
        if (SafeKeeping.Trouble is not { } trouble)
            return false;

        errorDialogActive = true;
        SafeKeeping.Explain(trouble, () =>
        {
            errorDialogActive = false;
            tryAgain();
        });
        return true;
    }

    /// <summary>One at a time: the first error is the one that explains the others.</summary>
    static bool ShowError(DialogTexts texts, Action<string>? posHandler)
    {
        if (errorDialogActive)
            return false;

        errorDialogActive = true;
        MessageBox1(ServerError, texts.Title, texts.BodyInLines, Alert, texts.Button, caption =>
        {
            errorDialogActive = false;
            posHandler?.Invoke(caption);
        });
        return true;
    }

    /// <summary>A dialog after which the game does not go on. It needs no scene, so it outlives all of them.</summary>
    static bool ShowLast(string id, DialogTexts texts, Action pressed)
    {
        MessageBox1(id, texts.Title, texts.BodyInLines, Alert, texts.Button, _ => pressed());
        return true;
    }

    static Steps AskAndProbe(MetaConnectivity state)
    {
        // A failed command has its own question, which will do here.
        var texts = Texts("CNERR", state.ToString());
        if (!Window.Asking)
            MessageBox1(ServerError, texts.Title, texts.Body, Alert, texts.Button, _ => ProbeAgain());
        yield return Wait.While(() => Window.Asking);

        ActivityIndicatorView.StartActivityIndicator(0.5f, 0.5f);
        try
        {
            var frames = (int)(MetaConstsManager.MetaConsts.RetryConnectivityDelay * Clock.Rate);
            for (var i = 0; i < frames || Transport.Connectivity == MetaConnectivity.Undefined; i++)
                yield return Wait.Frame;
        }
        finally
        {
            ActivityIndicatorView.StopActivityIndicator();
        }
    }

    static void ProbeAgain()
    {
        SafeKeeping.Revive();
        Transport.RetryConnectivity();
    }

    static DialogTexts Texts(string area, string name) =>
        DialogTexts.LookUp($"{area}_TITLE_{name}", $"{area}_BODY_{name}", $"{area}_BTN_{name}");

    static DialogTexts TextsOr(ServerErrorType error, DialogTexts builtIn) =>
        TextManager.GetHasMessage($"SRVERR_TITLE_{error}") ? Texts("SRVERR", error.ToString()) : builtIn;

    /// <summary>Fills in the time that the error names. If it names none, the sentence must do with a sign.</summary>
    static DialogTexts WithTimeLeft(DialogTexts texts)
    {
        if (!ServerTime.TryParse(Transport.GetErrorString(), out var end))
            return texts with { Body = texts.Body.Replace("<TIME>", "?") };

        var left = end.SpanToServer();
        var time = left.Hours < 1 ? $"{left.Minutes}m" : $"{left.Hours}h {left.Minutes}m";
        return texts with { Body = texts.Body.Replace("<TIME>", time) };
    }

    static string DescribeBlock(ServerTime end)
    {
        var left = end.SpanToServer();
        return left.Days >= LongestShownBlockDays
            ? ""
            : Part(left.Days, "d ") + Part(left.Hours, "h ") + Part(left.Minutes, "m");

        static string Part(int amount, string unit) => amount > 0 ? amount + unit : "";
    }

    readonly record struct DialogTexts(string Title, string Body, string Button)
    {
        /// <summary>Text files write a line break as backslash and n.</summary>
        public string BodyInLines => Body.Replace("\\n", "\n");

        public static DialogTexts LookUp(string titleKey, string bodyKey, string buttonKey) =>
            new(TextManager.Msg(titleKey), TextManager.Msg(bodyKey), TextManager.Msg(buttonKey));
    }
}
