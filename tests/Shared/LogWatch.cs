using System.Collections.Concurrent;

namespace Dravon.Tests;

/// <summary>Collects the warnings and errors that are logged while it lives, from every thread.</summary>
sealed class LogWatch : IDisposable
{
    readonly ConcurrentQueue<string> problems = new();

    public LogWatch()
    {
        Log.ForgetRepeats();
        Log.Line += Take;
        Log.OtherThreadLine += Take;
    }

    public IReadOnlyList<string> Problems => [.. problems];

    public void Dispose()
    {
        Log.Line -= Take;
        Log.OtherThreadLine -= Take;
    }

    void Take(string text, string stack, LogKind kind)
    {
        if (kind != LogKind.Info)
            problems.Enqueue(stack.Length == 0 ? text : $"{text}\n{stack}");
    }
}
