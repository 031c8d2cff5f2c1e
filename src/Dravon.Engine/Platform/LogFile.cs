using System.Text;

namespace Dravon.Engine;

/// <summary>Keeps log.txt and the previous run's, and writes a report when an exception ends the program.</summary>
public sealed class LogFile : IDisposable
{
    const int ReportedLines = 500, KeptReports = 10;
    const long MostBytes = 8 << 20;

    readonly Lock gate = new();
    readonly Queue<string> lastLines = new();
    readonly string folder;
    readonly TimeProvider time;
    StreamWriter? writer;

    /// <remarks>A folder that cannot be written to costs the log, never the game.</remarks>
    public LogFile(string folder, TimeProvider? time = null)
    {
        (this.folder, this.time) = (folder, time ?? TimeProvider.System);
        Attempt(BeginFile);
        Log.Line += Write;
        Log.OtherThreadLine += Write;
        AppDomain.CurrentDomain.UnhandledException += OnUnhandled;
    }

    public void Dispose()
    {
        Log.Line -= Write;
        Log.OtherThreadLine -= Write;
        AppDomain.CurrentDomain.UnhandledException -= OnUnhandled;
        lock (gate)
        {
            Attempt(() => writer?.Dispose());
            writer = null;
        }
    }

    /// <returns>The report's file; null if it could not be written.</returns>
    public string? ReportCrash(object failure)
    {
        var report = new StringBuilder()
            .AppendLine($"Version: {Machine.Version}")
            .AppendLine($"Machine: {Machine.Model}, {Machine.Processors} processors, {Machine.MemoryMb} MB")
            .AppendLine($"System: {Machine.System}")
            .AppendLine($"Graphics: {Machine.Graphics}")
            .AppendLine().AppendLine(failure.ToString()).AppendLine();
        foreach (var (key, value) in Log.Notes)
            report.AppendLine($"{key}: {value}");
        lock (gate)
            report.AppendLine().AppendJoin(Environment.NewLine, lastLines).AppendLine();

        var file = Path.Combine(folder, $"crash-{time.GetLocalNow():yyyy-MM-dd-HHmmss}.txt");
        Attempt(() =>
        {
            File.WriteAllText(file, report.ToString());
            var oldestFirst = Directory.GetFiles(folder, "crash-*.txt").Order(StringComparer.Ordinal);
            foreach (var old in oldestFirst.SkipLast(KeptReports))
                File.Delete(old);
        });
        return File.Exists(file) ? file : null;
    }

    static void Attempt(Action writing)
    {
        try
        {
            writing();
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"The log cannot be written: {failure.Message}");
        }
    }

    void OnUnhandled(object sender, UnhandledExceptionEventArgs failure) => ReportCrash(failure.ExceptionObject);

    void BeginFile()
    {
        writer?.Dispose();
        writer = null;
        var file = Path.Combine(Directory.CreateDirectory(folder).FullName, "log.txt");
        if (File.Exists(file))
            File.Move(file, Path.Combine(folder, "log-previous.txt"), overwrite: true);
        writer = new StreamWriter(file) { AutoFlush = true };
    }

    void Write(string text, string stack, LogKind kind)
    {
        // Only an entry begins at the margin, so no text from outside can pose as one.
        text = text.ReplaceLineEndings("\n    ");
        var line = $"{time.GetLocalNow():HH:mm:ss.fff} {kind,-9} {text}{(stack.Length > 0 ? "\n" : "")}{stack}";
        lock (gate)
        {
            lastLines.Enqueue(line);
            if (lastLines.Count > ReportedLines)
                lastLines.Dequeue();

            Attempt(() =>
            {
                if (writer?.BaseStream.Position > MostBytes)
                    BeginFile();
                writer?.WriteLine(line);
            });
        }
    }
}
