namespace Dravon;

/// <summary>What the game asks of the operating system beyond the engine.</summary>
public static class QORNativePlugin
{
    /// <summary>Milliseconds since the machine was started.</summary>
    public static long GetUptime() => Environment.TickCount64;

    /// <summary>
    /// The level of platform features that callers may count on: a desktop has all that they ask about.
    /// </summary>
    public static int GetSDKLevel() => 28;

    /// <summary>A desktop gives no such warnings.</summary>
    public static bool DidReceiveMemoryWarning(bool resetWarning) => false;

    /// <summary>A desktop has no settings page for a program, so this tells where its files are.</summary>
    public static void OpenAppSettings() =>
        NativeDialog.MessageBox1(
            "appSettings", "Dravon", Files.Data, NativeDialog.IconType.Info, TextManager.Msg("NATIVE_Close"), null);
}
