using System.Globalization;

namespace Dravon.Engine;

/// <summary>The line that the player types into. Its opener polls it.</summary>
public sealed class TextEntry
{
    // Whatever the clipboard holds, one line must stay cheap to draw.
    const int LongestText = 4096;

    string text = "";

    static TextEntry() => GameLoop.OnReset(() => Current = null);

    internal TextEntry(TextEntryOptions options = default) => Options = options;

    /// <summary>The line that is open.</summary>
    public static TextEntry? Current { get; private set; }

    /// <summary>
    /// Writing another text puts the caret at its end, unless it stands inside and the text before it stays.
    /// </summary>
    public string Text
    {
        get => text;
        set
        {
            if (value == text)
                return;

            var stays = Caret > 0 && Caret < text.Length && value.StartsWith(text[..Caret], StringComparison.Ordinal);
            (text, Caret) = (value, stays ? Caret : value.Length);
        }
    }

    public bool Visible => Current == this;

    /// <summary>The player pressed Enter.</summary>
    public bool Done { get; private set; }

    /// <summary>What was typed is not meant.</summary>
    public bool Cancelled { get; private set; }

    internal TextEntryOptions Options { get; }

    internal TextField Field => Options.Field == null ? OverlayLook.LowerLine : Options.Field() ?? default;

    internal int Caret
    {
        get;
        set => (field, AllMarked) = (value, false);
    }

    /// <summary>How far the text was moved to show the caret, when it was last drawn.</summary>
    internal float Slide { get; set; }

    /// <summary>What is typed next takes the place of the whole text. Moving the caret ends it.</summary>
    internal bool AllMarked { get; private set; }

    /// <summary>What an input method shows at the caret before it commits.</summary>
    internal string Composition { get; private set; } = "";

    /// <summary>Closes the line that was open before. Null while a question waits for its answer.</summary>
    public static TextEntry? Open(string text, TextEntryOptions options = default) =>
        Window.Asking ? null : Current = new TextEntry(options) { Text = text };

    public void Close()
    {
        if (Visible)
            Current = null;
    }

    /// <summary>Closes it as Escape does.</summary>
    public void Cancel()
    {
        Cancelled = true;
        Close();
    }

    internal void Type(string typed, bool committed)
    {
        Composition = committed ? "" : typed;
        if (!committed)
            return;

        if (AllMarked && typed.Length > 0)
            Remove(0, text.Length);

        var room = (Options.MaxLength > 0 ? Options.MaxLength : LongestText) - text.LetterCount;
        for (var letters = StringInfo.GetTextElementEnumerator(typed); letters.MoveNext();)
        {
            var letter = letters.GetTextElement();
            if (char.IsControl(letter[0]))
                letter = char.IsWhiteSpace(letter[0]) ? " " : "";
            if ((room -= letter.LetterCount) < 0)
                return;

            text = text.Insert(Caret, letter);
            Caret += letter.Length;
        }
    }

    internal void Press(Key key)
    {
        if (Composition.Length > 0)
            return; // the keys are the input method's

        switch (key)
        {
            case Key.Enter:
                Done = true;
                Close();
                break;
            case Key.Escape:
                Cancel();
                break;
            case Key.Backspace or Key.Delete when AllMarked:
                Remove(0, text.Length);
                break;
            case Key.Backspace:
                Remove(BeforeCaret(), Caret);
                break;
            case Key.Delete:
                Remove(Caret, AfterCaret());
                break;
            case Key.Left or Key.Right:
                Caret = key == Key.Left ? BeforeCaret() : AfterCaret();
                break;
            case Key.Home or Key.End:
                Caret = key == Key.Home ? 0 : text.Length;
                break;
            case Key.A when Input.ShortcutHeld:
                (Caret, AllMarked) = (text.Length, true);
                break;
            case Key.V when Input.ShortcutHeld:
                Type(Window.Clipboard, committed: true);
                break;
            case Key.C when Input.ShortcutHeld:
                Window.Clipboard = text;
                break;
        }
    }

    void Remove(int from, int to) => (text, Caret) = (text.Remove(from, to - from), from);

    // The caret moves by what the player sees as one letter, so that no emoji or accent is cut in half.
    int AfterCaret() => Caret + StringInfo.GetNextTextElementLength(text, Caret);

    int BeforeCaret() => StringInfo.ParseCombiningCharacters(text[..Caret]).LastOrDefault();
}
