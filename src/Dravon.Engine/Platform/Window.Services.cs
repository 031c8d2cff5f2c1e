using System.ComponentModel;
using System.Diagnostics;
using SDL;

namespace Dravon.Engine;

// What the window does for the game without any scene, font or text being loaded.
public static unsafe partial class Window
{
    /// <summary>One that lasts longer has found a browser, and waits for it.</summary>
    static readonly TimeSpan MostOpenerTime = TimeSpan.FromSeconds(8);

    static readonly Queue<Question> LaterQuestions = [];
    static Question? question;
    static (double Time, Vector2 Pointer) asked;
    static (Rect Button, double Time) lastAnswer;
    static string ownClipboard = "";
    static double spinnerSince;

    public static bool Asking => question != null;

    /// <summary>What the open question says below its title.</summary>
    public static string? QuestionText => question?.Text;

    /// <summary>In shares of the picture; null while it is hidden.</summary>
    public static Vector2? SpinnerPlace { get; private set; }

    /// <summary>Without a window it is the run's own.</summary>
    public static string Clipboard
    {
        get => Handle == null ? ownClipboard : SDL3.SDL_GetClipboardText() ?? "";
        set
        {
            ownClipboard = value;
            if (Handle != null)
                SDL3.SDL_SetClipboardText(value);
        }
    }

    /// <summary>The address that <see cref="OpenLink"/> took last.</summary>
    public static string? OpenedLink { get; private set; }

    /// <summary>What <see cref="Notify"/> was given last.</summary>
    public static (string Title, string Text)? LastNotice { get; private set; }

    /// <summary>Shows the desktop's own notice. Where it has none, the window asks for attention.</summary>
    public static void Notify(string title, string text)
    {
        LastNotice = (title, text);
        if (Display == Display.Window && !DesktopNotice.Show(title, text))
            SDL3.SDL_FlashWindow(Handle, SDL_FlashOperation.SDL_FLASH_UNTIL_FOCUSED);
    }

    /// <summary>Opens an http or https address in the player's browser; nothing else is taken.</summary>
    /// <returns>Whether a browser took it, which may take seconds to tell.</returns>
    public static Task<bool> OpenLink(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var link) || link.Scheme is not ("http" or "https"))
        {
            Log.Warn($"Not a web address, so not opened: {address}");
            return Task.FromResult(false);
        }

        var page = OpenedLink = link.AbsoluteUri;
        return Display != Display.Window ? Task.FromResult(true)
            : OperatingSystem.IsLinux() ? Task.Run(() => LinuxOpens(page))
            : Task.FromResult((bool)SDL3.SDL_OpenURL(page));
    }

    /// <summary>The media library starts the same program, but never hears that it has found no browser.</summary>
    static bool LinuxOpens(string link)
    {
        try
        {
            using var opener = Process.Start("xdg-open", [link]);
            return !opener.WaitForExit(MostOpenerTime) || opener.ExitCode == 0;
        }
        catch (Win32Exception) // there is no such program
        {
            return false;
        }
    }

    /// <summary>
    /// Shows a box over everything. It takes all input, but the loop goes on. While another is open it waits its turn.
    /// </summary>
    /// <param name="answered">Gets the pressed caption, or null for Escape.</param>
    /// <param name="declines">There is only a no, which neither Enter nor Space says.</param>
    public static void Ask(
        string title, string text, string[] buttons, Action<string?> answered, bool declines = false) =>
        Ask(new Question(title, text, buttons, answered) { Declines = declines });

    /// <summary>The same box with a line to type into. Enter presses the last button.</summary>
    /// <param name="answered">Also gets what was typed.</param>
    public static void AskForText(string title, string text, string[] buttons, Action<string?, string> answered)
    {
        var line = new TextEntry();
        Ask(new Question(title, text, buttons, caption => answered(caption, line.Text)) { Line = line });
    }

    /// <summary>Gives the open question's answer. What that asks in turn comes before the questions that wait.</summary>
    public static void Answer(string? caption)
    {
        var answered = question!.Answered;
        question = null;
        try
        {
            if (answered.Target is not EngineObject { Gone: true })
                answered(caption);
        }
        catch (Exception failure)
        {
            Log.Error($"The answer \"{caption}\"", failure);
        }

        if (question == null && !QuitAsked && LaterQuestions.TryDequeue(out var next))
            Ask(next);
    }

    /// <summary>Takes back all questions, for when nobody waits for their answers any more.</summary>
    public static void DropQuestions()
    {
        question = null;
        LaterQuestions.Clear();
    }

    /// <summary>Where the open question's button of this caption is, in pixels from the bottom left.</summary>
    public static Rect? LocateAnswer(string caption) => question?.Locate(caption);

    /// <param name="x">As a share of the picture, from the left.</param>
    /// <param name="y">From the bottom.</param>
    /// <param name="atOnce">Where a place is kept free for it. Elsewhere it spares the player the shortest waits.</param>
    public static void ShowSpinner(float x, float y, bool atOnce = false)
    {
        if (SpinnerPlace == null)
            spinnerSince = atOnce ? double.NegativeInfinity : Clock.Real;
        SpinnerPlace = new(x, y);
    }

    public static void HideSpinner() => SpinnerPlace = null;

    /// <summary>The line that takes what is typed.</summary>
    internal static TextEntry? TypedLine => question == null ? TextEntry.Current : question.Line;

    /// <summary>Where that line lies.</summary>
    internal static Rect TypedPlace => question?.LinePlace ?? TextEntry.Current?.Field.Place ?? default;

    /// <summary>
    /// What is pressed there is not the game's: it is for the text line, or the second click on a question's button.
    /// </summary>
    internal static bool Covers(Vector2 position) =>
        TextEntry.Current?.Field.Place.Contains(position) == true || EndsDoubleClick(position);

    /// <summary>The first click has just answered a question there.</summary>
    internal static bool EndsDoubleClick(Vector2 position) =>
        Clock.UnscaledNow - lastAnswer.Time < Input.DoubleClickSeconds && lastAnswer.Button.Contains(position);

    /// <summary>It was meant for what lay there before the question.</summary>
    internal static bool IsTooEarly(Vector2 position) => EndsDoubleClick(position)
        || (HasJustAsked && question!.Find(position) is >= 0 and var button && button == question.Find(asked.Pointer));

    internal static void TouchOverlay(Vector2 position, TouchPhase phase)
    {
        if (phase == TouchPhase.Began && IsTooEarly(position))
            return;

        if (question?.Touch(position, phase) is { } caption)
        {
            lastAnswer = (question.Locate(caption)!.Value, Clock.UnscaledNow);
            Answer(caption);
        }
        else if (question == null && phase == TouchPhase.Began && TextEntry.Current is { Composition: "" } entry
                 && entry.Field.Place.Contains(position))
        {
            entry.Caret = Overlay.CaretAt(entry, position);
        }
    }

    /// <remarks>Enter and Space press the last button, which stands out, once the question could be read.</remarks>
    internal static void PressInQuestion(Key key)
    {
        var line = question!.Line;
        if (key == Key.Escape)
            Answer(null);
        else if (line == null
            ? key is Key.Enter or Key.Space && !HasJustAsked && !question.Declines
            : key == Key.Enter && line.Composition == "")
            Answer(question.Buttons[^1]);
        else
            line?.Press(key);
    }

    internal static void ResetServices()
    {
        DropQuestions();
        lastAnswer = default;
        (SpinnerPlace, ownClipboard, OpenedLink, LastNotice) = (null, "", null, null);
    }

    static bool HasJustAsked => question != null && Clock.UnscaledNow - asked.Time < Input.FirstMoment;

    static partial void PaintOverlay()
    {
        if (TextEntry.Current != null || SpinnerPlace != null || question != null)
            Overlay.Paint(TextEntry.Current, SpinnerPlace, Clock.Real - spinnerSince, question);
    }

    static void Ask(Question next)
    {
        if (question == null)
            (question, asked) = (next, (Clock.UnscaledNow, Input.Mouse));
        else
            LaterQuestions.Enqueue(next);
    }
}
