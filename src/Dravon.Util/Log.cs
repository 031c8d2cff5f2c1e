namespace Dravon.Util;

public delegate void LogHandler(string text, string stack, LogKind kind);

/// <summary>The log of the whole process. Any thread may write; who wants the lines listens.</summary>
public static class Log
{
    /// <summary>Begins each line that tells of a name which names nothing. A played test fails on such a line.</summary>
    public const string WrongNameMark = "Wrong name: ";

    const int RepeatWindowMs = 1000;

    static readonly Lock Gate = new();
    static readonly Dictionary<string, string> StageNotes = [];
    static readonly HashSet<(string What, string Name)> WrongNames = [];
    static int mainThread = Environment.CurrentManagedThreadId;
    static (string Text, LogKind Kind, long AtMs, int Repeats) last = ("", LogKind.Info, 0, 0);

    /// <summary>Lines written on the main thread.</summary>
    public static event LogHandler? Line;

    /// <summary>Lines written on any other thread; handlers run on that thread.</summary>
    public static event LogHandler? OtherThreadLine;

    /// <summary>What the program was doing, for a crash report.</summary>
    public static KeyValuePair<string, string>[] Notes
    {
        get
        {
            lock (Gate)
                return [.. StageNotes];
        }
    }

    public static void Info(string text) => Write(text, "", LogKind.Info);

    public static void Warn(string text) => Write(text, "", LogKind.Warning);

    public static void Error(string text) => Write(text, "", LogKind.Error);

    public static void Error(string doing, Exception failure) =>
        Write($"{doing}: {failure.GetType().Name}: {failure.Message}", failure.StackTrace ?? "", LogKind.Exception);

    /// <summary>Tells, once for each name, that code or content has asked for something that does not exist.</summary>
    /// <param name="what">The kind of thing, such as "sprite".</param>
    /// <param name="asker">Where it was asked for. Its text is made only if the line is written.</param>
    public static void WrongName(string what, string name, object? asker = null)
    {
        lock (Gate)
        {
            if (!WrongNames.Add((what, name)))
                return;
        }

        Error($"{WrongNameMark}there is no {what} \"{name}\"{(asker == null ? "" : $" for {asker}")}");
    }

    public static void Note(string key, string value)
    {
        lock (Gate)
            StageNotes[key] = value;
    }

    /// <summary>Makes the calling thread the one whose lines go to <see cref="Line"/>.</summary>
    public static void ClaimMainThread() => mainThread = Environment.CurrentManagedThreadId;

    /// <summary>The next line is written even if it repeats an earlier one.</summary>
    public static void ForgetRepeats()
    {
        lock (Gate)
        {
            last = ("", LogKind.Info, 0, 0);
            WrongNames.Clear();
        }
    }

    static void Write(string text, string stack, LogKind kind)
    {
        int repeats;
        LogKind repeatedKind;
        lock (Gate)
        {
            var nowMs = Environment.TickCount64;
            if (text == last.Text && kind == last.Kind && nowMs - last.AtMs < RepeatWindowMs)
            {
                last.Repeats++;
                return;
            }

            (repeats, repeatedKind) = (last.Repeats, last.Kind);
            last = (text, kind, nowMs, 0);
        }

        var handlers = Environment.CurrentManagedThreadId == mainThread ? Line : OtherThreadLine;
        if (repeats > 0)
            handlers?.Invoke($"(the last line came {repeats} more times)", "", repeatedKind);
        handlers?.Invoke(text, stack, kind);
    }
}
