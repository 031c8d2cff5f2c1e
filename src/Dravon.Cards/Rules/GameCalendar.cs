using System.Globalization;

namespace Dravon.Cards;

/// <summary>Days and weeks as conditions count them.</summary>
public static class GameCalendar
{
    /// <summary>From date to date; the times of day do not count.</summary>
    public static int DaysBetween(DateTime from, DateTime to) => (to.Date - from.Date).Days;

    /// <summary>Weeks run from Sunday to Saturday: 0 within one, 1 for a day of the next.</summary>
    public static int WeeksBetween(DateTime from, DateTime to)
    {
        var back = (int)from.DayOfWeek;
        var forward = DayOfWeek.Saturday - to.DayOfWeek;
        if (DaysBetween(DateTime.MinValue, from) < back || DaysBetween(to, DateTime.MaxValue) < forward)
            return 0;

        return (DaysBetween(from, to) + back + forward) / 7;
    }

    /// <summary>Weeks begin on Monday, and the first has at least four days in the year.</summary>
    public static int GetWeekNumber(DateTime date) =>
        CultureInfo.InvariantCulture.Calendar.GetWeekOfYear(date, CalendarWeekRule.FirstFourDayWeek, DayOfWeek.Monday);
}
