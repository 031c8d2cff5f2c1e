using System.Text;

namespace Dravon;

// Numbers, times and labels, written the same way on every screen.
public static partial class MenuMode_Helpers
{
    const int DaysToAges = 1825;
    const int TopLeague = 8;
    const int StepsPerLeague = 3;

    /// <summary>The longest run that one range in a list of indices may stand for.</summary>
    const int MostIndicesInRange = 10_000;

    public static string FormatNumber(long number) => LanguageManager.FormatNumberForGameCulture(number);

    public static string FormatFPNumber(float number) => LanguageManager.FormatFPNumberForGameCulture(number);

    /// <summary>With its sign, which not every language sets in the same way.</summary>
    public static string FormatPercentage(float percent) =>
        TextManager.Msg("NUMBERFORMAT_Percentage", ("<VALUE>", FormatFPNumber(percent)));

    public static string FormatLabelled(string label, string value) =>
        TextManager.Msg("NUMBERFORMAT_Labelled", ("<LABEL>", label), ("<VALUE>", value));

    /// <summary>
    /// 12.4k for 12,499: cut off, never rounded up, so that a player is not shown more than they have.
    /// </summary>
    public static string FormatNumberToMinimal(long number)
    {
        var magnitude = Int128.Abs(number);
        if (magnitude < 1000)
            return FormatNumber(number);

        var (key, unit) =
            magnitude < 1_000_000 ? ("MINIMALNUMBER_Thousands", 1000) : ("MINIMALNUMBER_Millions", 1_000_000);
        var whole = magnitude / unit;
        var text = TextManager.Msg(
            whole < 100 ? key : $"{key}_NoFraction",
            ("<WHOLE>", whole), ("<FRACTION>", magnitude % unit / (unit / 10)));
        return number < 0 ? $"-{text}" : text;
    }

    /// <param name="required">Of the next level; 0 at the top one, where there is no goal to tell.</param>
    public static string FormatXPProgress(long progress, int required) => required == 0
        ? FormatNumberToMinimal(progress)
        : $"{FormatNumberToMinimal(progress)}/{FormatNumberToMinimal(required)}";

    public static string FormatTime(TimeSpan span) => FillTime(span, span switch
    {
        { Days: >= 1, Hours: >= 1 } => "TIMEREMAINING_DaysHours",
        { Days: >= 2 } => "TIMEREMAINING_Days",
        { Days: 1 } => "TIMEREMAINING_Day",
        { Hours: >= 1, Minutes: >= 1 } => "TIMEREMAINING_HoursMins",
        { Hours: >= 2 } => "TIMEREMAINING_Hours",
        { Hours: 1 } => "TIMEREMAINING_Hour",
        { Minutes: >= 1, Seconds: >= 1 } => "TIMEREMAINING_MinsSecs",
        { Minutes: >= 2 } => "TIMEREMAINING_Mins",
        { Minutes: 1 } => "TIMEREMAINING_Min",
        _ => "TIMEREMAINING_Secs",
    });

    public static string FormatTimeShort(TimeSpan span) => FillTime(span, span switch
    {
        { Days: >= 1, Hours: >= 1 } => "TIMEREMAININGSHORT_DaysHours",
        { Days: >= 1 } => "TIMEREMAININGSHORT_Days",
        { Hours: >= 1, Minutes: >= 1 } => "TIMEREMAININGSHORT_HoursMins",
        { Hours: >= 1 } => "TIMEREMAININGSHORT_Hours",
        { Minutes: >= 1, Seconds: >= 1 } => "TIMEREMAININGSHORT_MinsSecs",
        { Minutes: >= 1 } => "TIMEREMAININGSHORT_Mins",
        _ => "TIMEREMAININGSHORT_Secs",
    });

    /// <summary>03:59:07, and 335:59:07 for two weeks.</summary>
    public static string FormatCountdown(int seconds) =>
        $"{seconds / 3600:00}:{seconds / 60 % 60:00}:{seconds % 60:00}";

    public static string FormatTimeAgo(TimeSpan span)
    {
        var (key, total) = span switch
        {
            { TotalDays: >= DaysToAges } => ("CHAT_PostTime_Ages", 0),
            { TotalDays: >= 1 } => ("CHAT_PostTime_Days", span.TotalDays),
            { TotalHours: >= 1 } => ("CHAT_PostTime_Hours", span.TotalHours),
            { TotalMinutes: >= 1 } => ("CHAT_PostTime_Minutes", span.TotalMinutes),
            _ => ("CHAT_PostTime_Seconds", span.TotalSeconds),
        };
        return TextManager.Msg(key, ("<VALUE>", (int)MathF.Floor((float)total)));
    }

    public static string GetCartelRankAsText(MetaCartelRank rank) => TextManager.Msg(rank switch
    {
        MetaCartelRank.Leader => "CARTEL_Stature_Leader",
        MetaCartelRank.Elder => "CARTEL_Stature_Elder",
        MetaCartelRank.Member => "CARTEL_Stature_Member",
        MetaCartelRank.Banished => "CARTEL_Stature_Banished",
        _ => "CARTEL_Stature_New",
    });

    /// <returns>The key, not its text.</returns>
    public static string GetCartelAccessibilityAsManagedText(MetaCartel.Accessibility accessibility) =>
        accessibility == MetaCartel.Accessibility.InviteOnly ? "CARTEL_Type_InviteOnly" : "CARTEL_Type_AnyoneCanJoin";

    public static string GetCartelIconFromIndex(int index) => $"Icon_{index}";

    /// <param name="minor">The step within the league from 0; -1 below the first league and in the top one.</param>
    public static void DecomposeLeagueIndex(int leagueIndex, out int major, out int minor)
    {
        major = leagueIndex < 1 ? 0 : Math.Min((leagueIndex - 1) / StepsPerLeague + 1, TopLeague);
        minor = major is 0 or TopLeague ? -1 : (leagueIndex - 1) % StepsPerLeague;
    }

    public static void GetLeagueIconsFromIndex(int leagueIndex, out string majorIcon, out string minorIcon)
    {
        DecomposeLeagueIndex(leagueIndex, out var major, out var minor);
        majorIcon = $"LeagueLarge_{major}";
        minorIcon = minor < 0 ? "" : $"LeagueLarge_LVL{StepsPerLeague - minor}";
    }

    public static string GetNonNullText(string? text) => text ?? "";

    public static MetaUTF8String GetNonNullText(MetaUTF8String? text) => text?.Text != null ? text : new("");

    /// <summary>Whatever is not ASCII becomes a question mark.</summary>
    public static bool PurgeUnicodeCharacters(string? text, out string asciiText)
    {
        asciiText = text == null ? "" : Encoding.ASCII.GetString(Encoding.ASCII.GetBytes(text));
        return text != null;
    }

    /// <summary>Reads "1, 3-5, 8". What is neither a number nor a range is left out.</summary>
    public static HashSet<int> ExtractIndicesFromCommaSeparatedString(string? text)
    {
        var indices = new HashSet<int>();
        foreach (var item in text?.Split(',') ?? [])
        {
            var ends = item.Split('-');
            if (ends.Length <= 2 && int.TryParse(ends[0], out var first) && int.TryParse(ends[^1], out var last))
                indices.UnionWith(Enumerable.Range(first, (int)Math.Clamp(1L + last - first, 0, MostIndicesInRange)));
        }

        return indices;
    }

    /// <returns>The bits that the largest of the values needs.</returns>
    public static int CountBitWidth(uint[] values) =>
        32 - BitOperations.LeadingZeroCount(values.Aggregate(0u, (union, value) => union | value));

    /// <param name="hex">Exactly six digits, without a number sign.</param>
    public static Colour ConvertHexToColour(string? hex, Colour fallback) =>
        hex is { Length: 6 } && hex.All(char.IsAsciiHexDigit) ? Colour.Parse($"#{hex}") : fallback;

    public static Colour SetAlpha(Colour colour, float alpha) => colour.WithAlpha(alpha);

    static string FillTime(TimeSpan span, string key) => TextManager.Msg(
        key, ("<DAYS>", span.Days), ("<HOURS>", span.Hours), ("<MINS>", span.Minutes), ("<SECS>", span.Seconds));
}
