namespace Dravon;

/// <summary>The gifts for coming back on later days, counted from the first login.</summary>
public sealed class RewardManager : MonoSingletonAuto<RewardManager>
{
    static RewardManager() => GameLoop.OnReset(() => PullRewards = []);

    /// <summary>By ascending day.</summary>
    public static IReadOnlyList<RetentionGift> PullRewards { get; private set; } = [];

    public static int EnumerateData() => 1;

    public static void LoadData() =>
        ServerDataManager.Instance.RequestRecords<ListRetentionGift>(
            "RetentionPull.JSON", file => PullRewards = file.Data);

    /// <summary>The start of the day; for the server's times days turn at midnight UTC.</summary>
    public static DateTime QuantiseToDay(DateTime dt) => DateTime.SpecifyKind(dt.Date, DateTimeKind.Utc);

    /// <returns>0 on the day of the first login, and before any login.</returns>
    public static int GetRetentionDay() => GetRetentionDayAndQuantisedDates(out _, out _);

    /// <inheritdoc cref="GetRetentionDay"/>
    public static int GetRetentionDayAndQuantisedDates(out DateTime nowDt, out DateTime firstLoginDt)
    {
        var profile = ProfileManager.Instance;
        if (profile.GetProfile().FirstLogin is not { } firstLogin)
        {
            nowDt = firstLoginDt = Clock.UtcNow.ToLocalTime();
            return 0;
        }

        (nowDt, firstLoginDt) = (QuantiseToDay(profile.GetServerTime()), QuantiseToDay(firstLogin.Time));
        return GameCalendar.DaysBetween(firstLoginDt, nowDt);
    }

    /// <summary>The entry's amounts of commodities; null for no entry.</summary>
    public static List<(string Commodity, int Amount)>? ConvertRewards(RetentionGift? rewards) =>
        rewards == null ? null : [.. Pairs.Numbers(rewards.Reward).Where(pair => pair.Name.Length > 0)];

    /// <summary>A gift waits at the temple.</summary>
    public static bool TempleGiftWaits => !GetRewardTempleTimeRemaining(out _, out var gift) && gift != null;

    /// <param name="rewards">The gift that is ready now, if one is.</param>
    /// <returns>Whether the next gift is still to be waited for.</returns>
    public static bool GetRewardTempleTimeRemaining(out TimeSpan timeRemaining, out RetentionGift? rewards)
    {
        var profile = ProfileManager.Instance;
        var today = GetRetentionDayAndQuantisedDates(out _, out var firstDay);
        var claimed = profile.CardByFriendlyID(CardTypes.Misc, MiscCards.TempleGift)?.Value ?? -1;
        var next = RetentionGift.Next(PullRewards, claimed);
        rewards = next?.DayToPull <= today ? next : null;
        timeRemaining =
            next?.DayToPull > today ? firstDay.AddDays(next.DayToPull) - profile.GetServerTime() : TimeSpan.Zero;
        return timeRemaining > TimeSpan.Zero;
    }

    sealed class ListRetentionGift : DataList<RetentionGift>;
}
