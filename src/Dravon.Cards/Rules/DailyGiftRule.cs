namespace Dravon.Cards;

/// <summary>When the calendar's next gift and the next bonus game are due.</summary>
public static class DailyGiftRule
{
    /// <summary>Its value is the next day to claim, from 0; its time stamp says from when.</summary>
    public const string Calendar = "miscDailyLogin";

    const int RecurringDays = 28;

    public static int NextDay(RuleContext player) => player.FindCard(Calendar)?.Value ?? 0;

    /// <summary>The first gift comes a day after the first login.</summary>
    public static TimeSpan UntilClaim(RuleContext player)
    {
        var due = player.FindCard(Calendar) is { TS: [{ } next, ..] } ? next.Time : FirstLogin(player).AddDays(1);
        return due > player.Now ? due - player.Now : TimeSpan.Zero;
    }

    /// <summary>After the last day its last four weeks come round: a veteran gets no beginner's gifts.</summary>
    /// <returns>Null if the calendar is empty.</returns>
    public static string? RewardOf(int day, RuleContext player)
    {
        if (player.Tunables.DailyLoginRewards is not [_, ..] rewards)
            return null;

        var recurring = Math.Min(rewards.Length, RecurringDays);
        var entry = day < rewards.Length ? day : rewards.Length - recurring + (day - rewards.Length) % recurring;
        return rewards[entry].For(player.Profile.Random);
    }

    public static bool BonusGameVisible(RuleContext player) => player.Tunables.ShowPrintFactory_Android
        && player.Commodity("commodityProgression") >= player.Tunables.DailyLoginMinProgression;

    /// <summary>A new player waits some hours for the first game.</summary>
    public static DateTime BonusGameOpens(RuleContext player) =>
        FirstLogin(player).AddHours(player.Tunables.DailyLoginMinHours);

    /// <summary>The midnight after the last game.</summary>
    public static DateTime NextBonusGame(RuleContext player) =>
        NextMidnight(player.Profile.DEPRECATED_RainLastTime?.Time ?? default);

    public static bool BonusGameDue(RuleContext player) =>
        BonusGameVisible(player) && player.Now >= BonusGameOpens(player) && player.Now >= NextBonusGame(player);

    public static DateTime NextMidnight(DateTime time) => DateTime.SpecifyKind(time.Date.AddDays(1), DateTimeKind.Utc);

    static DateTime FirstLogin(RuleContext player) => player.Profile.FirstLogin?.Time ?? player.Now;
}
