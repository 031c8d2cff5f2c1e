namespace Dravon;

/// <summary>An alert that the window draws itself, so it works before anything is loaded.</summary>
public static class NativeDialog
{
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

    /// <summary>
    /// The neutral answer has no button: it is what the back key means. Without one, that gives the most cautious answer
    /// that the box has.
    /// </summary>
    public static void MessageBox3(
        string id, string title, string msg, IconType icon, string posCaption, string? ntlCaption, string? negCaption,
        Action<string>? posHandler, Action<string>? ntlHandler, Action<string>? negHandler)
    {
        var canDecline = !string.IsNullOrEmpty(negCaption);
        Window.Ask(title, msg, canDecline ? [posCaption, negCaption!] : [posCaption], pressed =>
        {
            var caption = pressed
                ?? (!string.IsNullOrEmpty(ntlCaption) ? ntlCaption : canDecline ? negCaption! : posCaption);
            var handler = caption == posCaption ? posHandler : caption == ntlCaption ? ntlHandler : negHandler;
            handler?.Invoke(caption);
        });
    }
}
