using System.Runtime.InteropServices;
using System.Text.Json;
using Dravon.Server;

namespace Dravon.Desktop;

/// <summary>
/// <c>dravon server</c>: the game server alone. A game started with the same data folder connects to it.
/// </summary>
static class ServerProgram
{
    /// <returns>The exit code, once the process has been asked to end.</returns>
    public static int Run(ServerSettings settings)
    {
        LogHandler print = (text, stack, _) => Console.WriteLine(stack.Length == 0 ? text : $"{text}\n{stack}");
        Log.Line += print;
        Log.OtherThreadLine += print;

        using var stopped = new ManualResetEventSlim();
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
        try
        {
            using var server = new LocalServer(settings);
            stopped.Wait();
            return 0;
        }
        catch (Exception e) when (e is IOException or JsonException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"The server could not start: {e.Message}");
            return 1;
        }

        void Stop(PosixSignalContext signal)
        {
            signal.Cancel = true;
            stopped.Set();
        }
    }
}
