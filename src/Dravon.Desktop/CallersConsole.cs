using System.Runtime.InteropServices;

namespace Dravon.Desktop;

/// <summary>Where the program prints, and hears of Ctrl+C, when somebody calls it from a command line.</summary>
static partial class CallersConsole
{
    const int Caller = -1;

    /// <summary>Windows gives a program with a window no console of its own, and none if it is double-clicked.</summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows())
            _ = AttachConsole(Caller);
    }

    [LibraryImport("kernel32")]
    private static partial int AttachConsole(int process);
}
