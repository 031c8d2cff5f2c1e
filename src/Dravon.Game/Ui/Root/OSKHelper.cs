using System.Globalization;
using System.Text;

namespace Dravon;

/// <summary>Runs the one text entry there is at a time, and holds what is typed to the caller's limits.</summary>
/// <remarks>Lengths count what the player sees as one character. Each edit ends accepted, rejected or hidden.</remarks>
public sealed class OSKHelper : MonoSingletonAuto<OSKHelper>
{
    public delegate void OSKDelegate(string text);

    bool forceUpperCase = true;
    bool digitsOnly;
    int maxLength = 144;
    int maxWordLength = 20;
    bool isActive;
    OSKDelegate? delDisplayText;
    OSKDelegate? delFinalise;
    OSKDelegate? delReject;
    OSKDelegate? delHide;
    TextEntry? onScreenKeyboard;

    /// <summary>What has passed the limits.</summary>
    string text = "";

    /// <summary>The part of the result that is not in the entry line.</summary>
    string textPrefix = "";

    public bool GetIsActive() => isActive;

    /// <summary>The button that the text stands in, or its own room. The line that is typed into looks like it.</summary>
    public static TextField? FieldOf(UISystemText text)
    {
        const int UsualTextSize = 28;
        return text != null && UILocator.LocateShown(text.Host.Above<UIButton>().Alive ?? (UIElement)text) is { } place
            ? new(place, text.FontStyle.Alive?.Font?.FontSize ?? UsualTextSize, Wraps: !text.SingleLine)
            : null;
    }

    /// <summary>An edit that is running is accepted first.</summary>
    /// <param name="field">Shows the text. Without one, the line lies at the window's lower edge.</param>
    /// <param name="delDisplayText">Gets the text to show in every step, and once more at the end.</param>
    /// <param name="delHide">Gets the result if the entry line goes away without an answer.</param>
    public void BeginEdit(
        UISystemText? field,
        string initialText,
        bool forceUpperCase,
        bool digitsOnly,
        int maxLength,
        int maxWordLength,
        OSKDelegate? delDisplayText,
        OSKDelegate? delFinalise,
        OSKDelegate? delReject,
        OSKDelegate? delHide)
    {
        Finish(accept: true);
        (this.forceUpperCase, this.digitsOnly) = (forceUpperCase, digitsOnly);
        (this.maxLength, this.maxWordLength) = (maxLength, maxWordLength);
        (this.delDisplayText, this.delFinalise) = (delDisplayText, delFinalise);
        (this.delReject, this.delHide) = (delReject, delHide);
        isActive = true;

        initialText = Shorten(initialText, maxLength);
        (textPrefix, text) = MetaConstsManager.MetaConsts.OskEnablePreload ? ("", initialText) : (initialText, "");
        onScreenKeyboard?.Close();
        var room = maxLength - textPrefix.LetterCount;
        onScreenKeyboard =
            TextEntry.Open(text, new(MaxLength: room, Field: field == null ? null : () => FieldOf(field)));
    }

    public void Finish(bool accept) => End(accept ? delDisplayText + delFinalise : delReject);

    public void Hide() => End(delDisplayText + delHide);

    /// <summary>Leaves the decimal digits, of any script.</summary>
    public static void PurgeNonDigits(ref string text) =>
        text = string.Concat(text.EnumerateRunes().Where(Rune.IsDigit));

    /// <summary>Makes a question mark of every character outside ASCII.</summary>
    public static bool PurgeUnicodeCharacters(string? text, out string ascii)
    {
        ascii = string.Concat((text ?? "").EnumerateRunes().Select(rune => rune.IsAscii ? (char)rune.Value : '?'));
        return text != null;
    }

    protected override void OnStep()
    {
        if (!isActive)
            return;

        if (onScreenKeyboard is { } keyboard)
        {
            // Also in the step of the Enter key, which may bring the last letters with it.
            if (keyboard.Text != text)
                keyboard.Text = text = Filter(keyboard.Text);

            if (keyboard.Done || keyboard.Cancelled)
                Finish(accept: !keyboard.Cancelled);
            else if (!keyboard.Visible)
                Hide();
        }

        if (isActive)
            delDisplayText?.Invoke(text);
    }

    /// <summary>All is cleared before anybody is told, so that a callback may begin the next edit.</summary>
    void End(OSKDelegate? tell)
    {
        if (!isActive)
            return;

        var result = textPrefix + text;
        isActive = false;
        text = textPrefix = "";
        delDisplayText = delFinalise = delReject = delHide = null;
        onScreenKeyboard?.Close();
        tell?.Invoke(result);
    }

    string Filter(string typed)
    {
        if (digitsOnly)
            PurgeNonDigits(ref typed);

        if (forceUpperCase)
            typed = typed.ToUpperInvariant();

        if (typed.LetterCount > text.LetterCount)
            typed = BreakLongWord(typed);

        return Shorten(typed, maxLength - textPrefix.LetterCount);
    }

    /// <summary>
    /// Puts a blank into the last word if it has outgrown the limit. The first word may be of any length.
    /// </summary>
    string BreakLongWord(string typed)
    {
        var wordStart = typed.LastIndexOf(' ') + 1;
        var word = typed[wordStart..];
        if (wordStart < 2 || maxWordLength <= 0 || word.LetterCount <= maxWordLength)
            return typed;

        return typed.Insert(wordStart + Shorten(word, maxWordLength + 1).Length, " ");
    }

    static string Shorten(string text, int length)
    {
        while (text.Length > 0 && text.LetterCount > length)
            text = text[..StringInfo.ParseCombiningCharacters(text)[^1]];
        return text;
    }
}
