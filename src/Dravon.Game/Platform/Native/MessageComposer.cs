namespace Dravon;

/// <summary>Shows a prepared message and offers to copy it: the game opens no other program but the browser.</summary>
static class MessageComposer
{
    public static void Show(string title, string message) => NativeDialog.MessageBox2(
        "composer",
        title,
        message,
        NativeDialog.IconType.Email,
        TextManager.Msg("NATIVE_Copy"),
        TextManager.Msg("NATIVE_Close"),
        _ => QORClipboard.SetClipboard(message),
        null);
}
