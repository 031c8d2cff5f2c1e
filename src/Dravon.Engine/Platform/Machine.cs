using System.Globalization;
using System.Net.NetworkInformation;
using System.Reflection;
using System.Runtime.InteropServices;
using SDL;

namespace Dravon.Engine;

/// <summary>Facts about the computer and the program. 0 and "" stand for unknown.</summary>
public static class Machine
{
    static readonly Lazy<(string Language, string Country)> Locale = new(ReadLocale);

    public static string Model => field ??= FirmwareFact("product_name") is { Length: > 0 } name
        ? name
        : $"Desktop {RuntimeInformation.OSArchitecture}";

    public static string System => RuntimeInformation.OSDescription;

    /// <summary>The graphics driver's version and name; "" without a window.</summary>
    public static string Graphics { get; internal set; } = "";

    /// <summary>The player's first choice in the system, as "de".</summary>
    public static string Language => Locale.Value.Language;

    /// <summary>As "CH".</summary>
    public static string Country => Locale.Value.Country;

    /// <summary>The program's, as "1.2.0".</summary>
    public static string Version => field ??= typeof(Machine).Assembly
        .GetCustomAttribute<AssemblyInformationalVersionAttribute>()?.InformationalVersion.Split('+')[0] ?? "";

    public static int Processors => Environment.ProcessorCount;

    public static int Megahertz => field > 0 ? field : field = ReadMegahertz();

    public static int MemoryMb => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>Cheats and debugging aids may show themselves. The program sets it at its start.</summary>
    public static bool Developer { get; set; }

    /// <summary>The machine is online, and only through a mobile network, where data may cost money.</summary>
    /// <remarks>Setting it says so for a link that the system does not report as mobile.</remarks>
    public static bool IsOnMobileData { get => field || HasOnlyMobileLinks; set; }

    static bool HasOnlyMobileLinks => NetworkInterface.GetAllNetworkInterfaces()
        .Where(link => link.OperationalStatus == OperationalStatus.Up)
        .Select(link => link.NetworkInterfaceType)
        .Where(kind => kind != NetworkInterfaceType.Loopback)
        .DefaultIfEmpty(NetworkInterfaceType.Unknown)
        .All(kind => kind is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2);

    /// <summary>What the firmware says under a name such as "sys_vendor"; empty where the system does not tell.</summary>
    public static string FirmwareFact(string name) => FirstLine($"/sys/class/dmi/id/{name}") ?? "";

    static (string, string) ReadLocale() =>
        (OperatingSystem.IsLinux() ? LocaleOfEnvironment() : LocaleOfSystem()).Split(':', '.', '@')[0].Split('_') is
            [{ Length: 2 or 3 } language, .. var country] // "C" and "POSIX" are no languages
                ? (language, country.FirstOrDefault(""))
                : ("", "");

    /// <summary>By the rules of the system's other programs, of which the window's library knows only a part.</summary>
    static string LocaleOfEnvironment()
    {
        var locale = new[] { "LC_ALL", "LC_MESSAGES", "LANG" }
            .Select(Environment.GetEnvironmentVariable).FirstOrDefault(value => value is { Length: > 0 });
        return locale is null or "C" or "POSIX" ? ""
            : Environment.GetEnvironmentVariable("LANGUAGE") is { Length: > 0 } wishes ? wishes // as "de_CH:en"
            : locale;
    }

    static unsafe string LocaleOfSystem()
    {
        var count = 0;
        var locales = SDL3.SDL_GetPreferredLocales(&count);
        var first = count > 0
            ? $"{SDL3.PtrToStringUTF8(locales[0]->language)}_{SDL3.PtrToStringUTF8(locales[0]->country)}"
            : "";
        SDL3.SDL_free(locales);
        return first;
    }

    static int ReadMegahertz()
    {
        if (OperatingSystem.IsWindows())
        {
            const string FirstProcessor = @"HKEY_LOCAL_MACHINE\HARDWARE\DESCRIPTION\System\CentralProcessor\0";
            return Microsoft.Win32.Registry.GetValue(FirstProcessor, "~MHz", 0) as int? ?? 0;
        }

        if (int.TryParse(FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"), out var kilohertz))
            return kilohertz / 1000;

        var present = FirstLine("/proc/cpuinfo", "cpu MHz").Split(':')[^1];
        return float.TryParse(present, CultureInfo.InvariantCulture, out var megahertz) ? (int)megahertz : 0;
    }

    static string FirstLine(string file, string start = "")
    {
        try
        {
            return File.Exists(file)
                ? File.ReadLines(file).FirstOrDefault(line => line.StartsWith(start, StringComparison.Ordinal))?.Trim()
                    ?? ""
                : "";
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            return "";
        }
    }
}
