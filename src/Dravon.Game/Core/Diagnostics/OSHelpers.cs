namespace QOR;

/// <summary>Which operating system this is, and where it keeps logs.</summary>
public static class OSHelpers
{
    public enum OSType
    {
        WebPlayer,
        WindowsXP,
        WindowsVista7,
        MacOS,
        Unix,
        IOS,
        Android,
        WP8Player,
        WSAPlayer,
    }

    public static OSType GetOperatingSystem()
    {
        if (OperatingSystem.IsIOS())
            return OSType.IOS;
        if (OperatingSystem.IsAndroid())
            return OSType.Android;
        if (OperatingSystem.IsWindows())
            return Environment.OSVersion.Version.Major < 6 ? OSType.WindowsXP : OSType.WindowsVista7;
        if (OperatingSystem.IsMacOS())
            return OSType.MacOS;
        return Environment.OSVersion.Platform == PlatformID.Unix ? OSType.Unix : OSType.WebPlayer;
    }

    public static string GetLogDirectory(OSType type)
    {
        const string App = $"{ProjectGlobals.CompanyName}_{ProjectGlobals.ProjectName}";
        var home = Variable("HOME") ?? Variable("TMP") ?? ".";
        return type switch
        {
            OSType.WindowsXP or OSType.WP8Player or OSType.WSAPlayer =>
                $"{Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData)}/{App}/Logs",
            OSType.WindowsVista7 =>
                $"{Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData)}/{App}/Logs",
            OSType.MacOS => $"{home}/Library/Logs/{App}",
            OSType.IOS => $"{Above(Files.Packaged[..^"/Data".Length])}/Documents/Logs",
            OSType.Android => $"{Above(Files.Data)}/Logs",
            _ => $"{home}/.{App}",
        };
    }

    static string? Variable(string name) =>
        Environment.GetEnvironmentVariable(name) is { Length: > 0 } set ? set : null;

    static string Above(string path) => path[..int.Max(path.LastIndexOf('/'), 0)];
}
