using System.Diagnostics;

namespace QOR;

public static partial class Utils
{
    /// <summary>A labelled stopwatch around a step of loading, for a debugger to read. It writes nothing.</summary>
    public sealed class DebugTimeSpan(string str)
    {
        readonly Stopwatch stopWatch = Stopwatch.StartNew();

        public string Info => str;

        public TimeSpan Elapsed => stopWatch.Elapsed;

        public bool LogCalled { get; private set; }

        public void Log() => LogCalled = true;
    }

    /// <summary>A failure that the library itself has found.</summary>
    public sealed class QORException(string str) : Exception(str)
    {
        public string Text => Message;

        /// <summary>The message as a report, with the version of the build.</summary>
        public static string ExceptionMsg(string msg) => $"{msg}\n\n{GetProductVersion(out var built)} ({built})";

        internal static QORException At(string fileName, int lineNum, string errorMsg) =>
            new($"File: {fileName}\nLine: {lineNum}\n\n{errorMsg}");
    }

    /// <summary>Reads a text file and counts its lines, so that an error can name the place.</summary>
    public sealed class JEXStreamReader : StreamReader
    {
        readonly string fileName;

        public JEXStreamReader(string fileName) : base(fileName) => this.fileName = fileName;

        /// <summary>The line that was read last; the first is 1.</summary>
        public int LineNum { get; private set; }

        public override string? ReadLine()
        {
            LineNum++;
            return base.ReadLine();
        }

        public void Error(string errorMsg) => throw QORException.At(fileName, LineNum, errorMsg);
    }

    /// <summary>Writes a text file and counts the formatted lines, so that an error can name the place.</summary>
    public sealed class JEXStreamWriter : StreamWriter
    {
        readonly string fileName;

        public JEXStreamWriter(string fileName) : base(fileName) => this.fileName = fileName;

        public int LineNum { get; private set; }

        public override void WriteLine(string format, params object?[] arg)
        {
            LineNum++;
            base.WriteLine(format, arg);
        }

        public void Error(string errorMsg) => throw QORException.At(fileName, LineNum, errorMsg);
    }

    /// <summary>Sorts from the largest to the smallest.</summary>
    public sealed class ReverseComparer : IComparer<int>
    {
        public int Compare(int x, int y) => y.CompareTo(x);
    }

    /// <summary>A list that holds each text once.</summary>
    public sealed class UniqueStringList : List<string>
    {
        /// <returns>The index at which the text stands.</returns>
        public new int Add(string str)
        {
            this.AddUnique(str);
            return IndexOf(str);
        }
    }
}
