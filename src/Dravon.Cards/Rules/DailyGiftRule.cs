namespace Dravon.Cards;

/// <summary>When the calendar's next gift and the next bonus game are due.</summary>
public static class DailyGiftRule
{
    /// <summary>Its value is the next day to claim, from 0; its time stamp says from when.</summary>
    public const string Calendar = "miscDailyLogin";

    public static int NextDay(RuleContext player) => player.FindCard(Calendar)?.Value ?? 0;

    /// <summary>The first gift comes a day after the first login.</summary>
    public static TimeSpan UntilClaim(RuleContext player)
    {
        var due = player.FindCard(Calendar) is { TS: [{ } next, ..] } ? next.Time : FirstLogin(player).AddDays(1);
        return due > player.Now ? due - player.Now : TimeSpan.Zero;
    }

    /// <returns>Null if the calendar is empty.</returns>
    public static string? RewardOf(int day, RuleContext player) =>
        player.Tunables.DailyLoginRewards is [_, ..] rewards
            ? rewards[day % rewards.Length].For(player.Profile.Random)
            : null;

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
