namespace Dravon.Server;

/// <summary>Without numbers it claims the calendar's day; with two it hands in the bonus game's cash and tickets.</summary>
sealed class DailyReward : Command
{
    const string NotDue = "not due yet";

    /// <summary>A bonus game takes half a minute, and may have been paused.</summary>
    static readonly TimeSpan LongestGame = TimeSpan.FromMinutes(5);

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var done = request.Ints is [var cash, var tickets]
            ? PayBonusGame(cash, tickets, profile, reply)
            : PayDay(profile, reply);
        if (!done)
            reply.Refuse(NotDue);
    }

    /// <summary>A day that the player misses is not lost: the calendar waits.</summary>
    static bool PayDay(PlayerProfile profile, Reply reply)
    {
        var day = DailyGiftRule.NextDay(profile.Context);
        if (DailyGiftRule.UntilClaim(profile.Context) > TimeSpan.Zero
            || DailyGiftRule.RewardOf(day, profile.Context) is not { } reward)
            return false;

        var calendar = profile.Card(DailyGiftRule.Calendar);
        (calendar.Value, calendar.TS) = (day + 1, [new ServerTime(DailyGiftRule.NextMidnight(profile.Now))]);
        reply.Reveal(profile, [reward]);
        return true;
    }

    /// <summary>The notes are worth gold, and each ticket a card pack.</summary>
    static bool PayBonusGame(int cash, int tickets, PlayerProfile profile, Reply reply)
    {
        var (record, player) = (profile.Record, profile.Context);
        if (!DailyGiftRule.BonusGameDue(player)
            || MakeItRainData.OfDay(profile.Data.BonusGameDays, record.DEPRECATED_RainDay, player) is not { } day)
            return false;

        // A game that runs across midnight is that of the day before.
        var (due, began) = (DailyGiftRule.NextBonusGame(profile.Context), profile.Now - LongestGame);
        record.DEPRECATED_RainDay = day.Day + 1;
        record.DEPRECATED_RainLastTime = new ServerTime(began > due ? began : due);
        profile.Give(Commodities.Gold, Math.Min(cash, day.CashCap));
        reply.Reveal(profile, Enumerable.Repeat(day.SpecialGacha, Math.Clamp(tickets, 0, day.SpecialCap)));
        return true;
    }
}
