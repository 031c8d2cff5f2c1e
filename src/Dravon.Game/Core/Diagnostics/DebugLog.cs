namespace Dravon;

/// <summary>Log lines that only a developer's run writes. A text without arguments is not formatted.</summary>
public static class DebugLog
{
    static bool IsActive => Machine.Developer;

    public static void Debug(object? message, params object?[] args) => Write(Log.Info, message, args);

    public static void Info(object? message, params object?[] args) => Write(Log.Info, message, args);

    public static void Warning(object? message, params object?[] args) => Write(Log.Warn, message, args);

    public static void Error(object? message, params object?[] args) => Write(text => Log.Error(text), message, args);

    static void Write(Action<string> write, object? message, object?[] args)
    {
        if (IsActive)
            write(args.Length == 0 ? $"{message}" : string.Format($"{message}", args));
    }
}
