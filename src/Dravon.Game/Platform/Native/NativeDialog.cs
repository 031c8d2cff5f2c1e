namespace Dravon;

/// <summary>An alert that the window draws itself, so it works before anything is loaded.</summary>
public static class NativeDialog
{
    static string posCaption = "";
    static string ntlCaption = "";
    static string negCaption = "";

    static NativeDialog() => GameLoop.OnReset(ResetMessageBoxButtonHandlers);

    public static event Action<string>? MsgBox_positiveButtonHandler;

    public static event Action<string>? MsgBox_neutralButtonHandler;

    public static event Action<string>? MsgBox_negativeButtonHandler;

    /// <summary>Callers name one with every box; the window's alert shows none.</summary>
    public enum IconType
    {
        Alert,
        Info,
        Email,
        Dialer,
        Map,
        Star,
    }

    public static void MessageBox1(
        string id, string title, string msg, IconType icon, string posCaption, Action<string>? posHandler) =>
        MessageBox3(id, title, msg, icon, posCaption, "", "", posHandler, null, null);

    public static void MessageBox2(
        string id, string title, string msg, IconType icon, string posCaption, string negCaption,
        Action<string>? posHandler, Action<string>? negHandler) =>
        MessageBox3(id, title, msg, icon, posCaption, "", negCaption, posHandler, null, negHandler);

    /// <summary>The neutral answer has no button: it is what the back key means.</summary>
    public static void MessageBox3(
        string id, string title, string msg, IconType icon, string posCaption, string? ntlCaption, string? negCaption,
        Action<string>? posHandler, Action<string>? ntlHandler, Action<string>? negHandler) =>
        Window.Ask(title, msg, string.IsNullOrEmpty(negCaption) ? [posCaption] : [posCaption, negCaption], caption =>
        {
            Audio.Post("Hud/Select");

            // Not before: the box may have waited for the answer to another.
            (NativeDialog.posCaption, NativeDialog.ntlCaption) = (posCaption, ntlCaption ?? "");
            NativeDialog.negCaption = negCaption ?? "";
            MsgBox_positiveButtonHandler = posHandler;
            MsgBox_neutralButtonHandler = ntlHandler;
            MsgBox_negativeButtonHandler = negHandler;
            if (caption == null)
                OnMessageBoxCancel();
            else
                OnMessageBoxButton(caption);
        });

    public static void OnMessageBoxButton(string caption)
    {
        if (caption == posCaption)
            OnMessageBoxButtonPositive(caption);
        else if (caption == ntlCaption)
            OnMessageBoxButtonNeutral(caption);
        else if (caption == negCaption)
            OnMessageBoxButtonNegative(caption);
    }

    /// <summary>The back key gives the most cautious answer that the box has.</summary>
    public static void OnMessageBoxCancel()
    {
        Log.Info("OnMessageBoxCancel");
        if (ntlCaption.Length > 0)
        {
            Log.Info("OnMessageBoxCancel: m_ntlCaption");
            OnMessageBoxButtonNeutral(ntlCaption);
        }
        else if (negCaption.Length > 0)
        {
            Log.Info("OnMessageBoxCancel: m_negCaption");
            OnMessageBoxButtonNegative(negCaption);
        }
        else if (posCaption.Length > 0)
        {
            Log.Info("OnMessageBoxCancel: m_posCaption");
            OnMessageBoxButtonPositive(posCaption);
        }
        else
        {
            Log.Info("OnMessageBoxCancel: no path");
        }
    }

    public static void OnMessageBoxButtonPositive(string caption) => Answer(MsgBox_positiveButtonHandler, caption);

    public static void OnMessageBoxButtonNeutral(string caption) => Answer(MsgBox_neutralButtonHandler, caption);

    public static void OnMessageBoxButtonNegative(string caption) => Answer(MsgBox_negativeButtonHandler, caption);

    public static void ResetMessageBoxButtonHandlers() =>
        MsgBox_positiveButtonHandler = MsgBox_neutralButtonHandler = MsgBox_negativeButtonHandler = null;

    static void Answer(Action<string>? handler, string caption)
    {
        // Cleared first: the handler may open the next box, which must keep its own.
        ResetMessageBoxButtonHandlers();
        handler?.Invoke(caption);
    }
}
