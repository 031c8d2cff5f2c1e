using System.Globalization;

namespace Dravon;

/// <summary>
/// The facts about installation and machine that analytics and the login carry, and a mission's frame rate.
/// </summary>
public static class QORAnalyticsManager
{
    const int HighestRate = 99;
    const int NoiseFrames = 3;

    // Rate and frames, in the order in which each rate was first seen.
    static readonly OrderedDictionary<int, int> FpsDictionary = new(HighestRate + 1);

    static float fpsAverage;

    static QORAnalyticsManager() => GameLoop.OnReset(() =>
    {
        FpsDictionary.Clear();
        fpsAverage = 0;
    });

    public static string BundleVersion => Machine.Version;

    public static string BundleIdentifier => ProjectGlobals.ApplicationID;

    /// <summary>Milliseconds since 1970.</summary>
    public static long FirstInstallTime => ToEpochTime(Directory.GetCreationTimeUtc(Files.Data));

    /// <summary>Milliseconds since 1970.</summary>
    public static long LastUpdateTime => ToEpochTime(Directory.GetLastWriteTimeUtc(AppContext.BaseDirectory));

    public static string GetOsType => Hardware.BuildTarget.ToString();

    public static string GetDeviceModel => Machine.Model;

    public static string GetSystemDevice => AndroidSystemInfo.Device;

    public static string GetSystemHardware => AndroidSystemInfo.Hardware;

    public static string DeviceType => $"{GetDeviceModel}|{GetSystemDevice}|{GetSystemHardware}";

    public static string GetCountry => LanguageManager.SystemCountryCode;

    public static string GetSysLanguage => LanguageManager.SystemLanguage;

    /// <summary>
    /// The mean rate since the last reading, without rates seen in only a few frames. Reading it begins anew.
    /// </summary>
    public static float AverageFPS
    {
        get
        {
            if (FpsDictionary.Count == 0)
                return fpsAverage;

            var usual = FpsDictionary
                .OrderByDescending(rate => rate.Value)
                .TakeWhile((rate, i) => i == 0 || rate.Value > NoiseFrames)
                .ToList();
            float frames = usual.Sum(rate => rate.Value);
            FpsDictionary.Clear();

            // Rates were cut to whole numbers, which loses half a frame on average.
            return fpsAverage = MathF.Round(usual.Aggregate(0.5f, (sum, rate) => sum + rate.Value / frames * rate.Key));
        }
    }

    public static void UpdateAverageFPS()
    {
        if (1 / Clock.Delta is >= 0 and < HighestRate + 1 and var rate)
            FpsDictionary[(int)rate] = FpsDictionary.GetValueOrDefault((int)rate) + 1;
    }

    public static DateTime FromEpochTime(long epochTime) => DateTime.UnixEpoch.AddMilliseconds(epochTime);

    public static float TimeSpanAsSecs(TimeSpan duration) => (float)Math.Round(duration.TotalSeconds, 2);

    public static float TimeSpanAsMins(TimeSpan duration) => (float)Math.Round(duration.TotalMinutes, 2);

    public static DateTime SetTimeZero(DateTime date) => date.Date;

    /// <summary>Writes the clock's reading as it is, without converting it to UTC.</summary>
    public static string ToISO8601(DateTime date) => date.ToString("yyyy-MM-dd'T'HH':'mm':'ss.fff'Z'");

    /// <returns>The smallest date if the text is none.</returns>
    public static DateTime FromISO8601(string? text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var date)
            ? date
            : DateTime.MinValue;

    public static string FixNull(string? text) => text ?? "";

    static long ToEpochTime(DateTime time) => (long)(time - DateTime.UnixEpoch).TotalMilliseconds;
}
