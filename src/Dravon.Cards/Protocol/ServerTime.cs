using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>A moment on the server's clock, with the text in which the server sent it.</summary>
[JsonConverter(typeof(ServerTimeConverter))]
public sealed class ServerTime
{
    const long NanosecondsPerTick = 100;
    const long TicksPerTenth = TimeSpan.TicksPerSecond / 10;

    readonly string? rawString;
    DateTime time;

    /// <param name="time">Nanoseconds since 1970; null, "" and "Empty" stand for no time.</param>
    /// <exception cref="FormatException">The text is no such number.</exception>
    public ServerTime(string? time)
    {
        if (time is null or "" or "Empty")
            return;

        if (!TryReadNumber(time, out var nanoseconds))
            throw new FormatException($"\"{time}\" is no server time");

        rawString = time;
        this.time = DateTime.UnixEpoch.AddTicks((long)Math.Round(nanoseconds / (decimal)NanosecondsPerTick));
    }

    /// <param name="seconds">Since 1970; 0 stands for no time.</param>
    public ServerTime(long seconds)
    {
        if (seconds != 0)
            time = DateTime.UnixEpoch.AddSeconds(seconds);
    }

    public ServerTime(DateTime time) => this.time = time;

    public DateTime Time => time;

    public DateTime LocalTime => time.ToLocalTime();

    /// <summary>The server's own text, for commands that name something by its time stamp.</summary>
    public string? RawString => rawString;

    /// <summary>The text in which this time travels.</summary>
    public string WireText => rawString ?? (time == DateTime.MinValue
        ? "Empty"
        : ((time - DateTime.UnixEpoch).Ticks * NanosecondsPerTick).ToString(CultureInfo.InvariantCulture));

    public static implicit operator ServerTime(string? time) => new(time);

    public static implicit operator ServerTime(long seconds) => new(seconds);

    /// <summary>For texts that may hold a time or something else.</summary>
    public static bool TryParse(string text, [NotNullWhen(true)] out ServerTime? time)
    {
        time = TryReadNumber(text, out _) ? new ServerTime(text) : null;
        return time != null;
    }

    /// <summary>
    /// Whole tenths of a second since 1970: the unit of the probe, of command stamps and of heartbeats.
    /// </summary>
    public static long Tenths(DateTime time) => (time - DateTime.UnixEpoch).Ticks / TicksPerTenth;

    /// <param name="date">"day/month/year"</param>
    public void ServerTimeFromDate(string date)
    {
        var parts = date.Split('/');
        time = Midnight(parts[2], parts[1], parts[0]);
    }

    /// <param name="date">"year-month-day"</param>
    public void SetFromDorvDate(string date)
    {
        var parts = date.Split('-');
        time = Midnight(parts[0], parts[1], parts[2]);
    }

    /// <summary>True for every time, the empty one too: only a missing record says "none".</summary>
    public bool IsValid() => ToString().Length > 0;

    public bool IsInTheFuture(ServerTime comparedTo) => time > comparedTo.time;

    public bool IsInThePast(ServerTime comparedTo) => !IsInTheFuture(comparedTo);

    public string SendString() => string.Format(
        CultureInfo.InvariantCulture,
        "{0}-{1:d2}-{2:d2} {3:d2}:{4:d2} {5}",
        time.Year,
        time.Month,
        time.Day,
        time.Hour > 12 ? time.Hour - 12 : time.Hour,
        time.Minute,
        time.Hour < 12 ? "AM" : "PM");

    public override string ToString() => time.ToString(CultureInfo.InvariantCulture);

    static bool TryReadNumber(string text, out long number) =>
        long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out number);

    static DateTime Midnight(string year, string month, string day) =>
        new(int.Parse(year), int.Parse(month), int.Parse(day));
}
