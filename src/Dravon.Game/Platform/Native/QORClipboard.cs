namespace Dravon;

/// <summary>The system's clipboard, for text.</summary>
public static class QORClipboard
{
    /// <returns>False for an empty text, which leaves the clipboard alone.</returns>
    public static bool SetClipboard(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return false;

        Window.Clipboard = text;
        return true;
    }

    /// <returns>Null if it holds no text.</returns>
    public static string? GetClipboard() => Window.Clipboard is { Length: > 0 } text ? text : null;
}
