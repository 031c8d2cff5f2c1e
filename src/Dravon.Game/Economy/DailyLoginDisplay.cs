namespace Dravon;

/// <summary>One day in the row of bonus games: one that is to come, or one that was played.</summary>
public sealed record DailyLoginDisplay(int Day, int Denomination)
{
    const string Cash = "commodityCash";

    public bool Completed { get; init; }

    public int TimeSeconds { get; init; }

    /// <summary>Null for a day that was played.</summary>
    public ServerTime? StartTime { get; init; }

    /// <summary>What the day promises, and what it has paid: each "commodity:amount".</summary>
    public string[] Rewards { get; init; } = [];

    /// <inheritdoc cref="Rewards"/>
    public string[] Rewarded { get; init; } = [];

    public static DailyLoginDisplay Of(MakeItRainData day, ServerTime start) =>
        new(day.Day, day.CashValue) { TimeSeconds = day.Seconds, StartTime = start };

    /// <param name="result">"day|cash|tickets|denomination"; what is missing at its end has a default.</param>
    public static DailyLoginDisplay Of(string result)
    {
        var parts = result.Split('|');
        var denomination = 0;
        if (int.TryParse(parts[0], out var day) && int.TryParse(parts.ElementAtOrDefault(3) ?? "10", out var note))
            denomination = note;
        return new(day, denomination) { Completed = true, Rewarded = [$"{Cash}:{parts.ElementAtOrDefault(1) ?? "100"}"] };
    }

    public static int CommodityValue(string? text, int fallback) =>
        Pairs.TryParse(text, out _, out var amount) ? amount : fallback;

    public bool Pending() => StartTime?.IsInTheFuture() == true;

    public TimeSpan TimeTillStart() => Pending() ? StartTime!.SpanToServer() : TimeSpan.Zero;

    /// <returns>-1 for none.</returns>
    public int CashReward() => CashIn(Rewards);

    /// <returns>-1 for none.</returns>
    public int CashRewarded() => CashIn(Rewarded);

    public string NoteMaterialID() =>
        $"Assets/Interface/MetaGame_Quorl/SpinForCashUI/Materials/1/MET_SpinForCash_{Denomination}_MAT.mat";

    static int CashIn(string[] goods) => CommodityValue(Array.Find(goods, entry => entry.Contains(Cash)), -1);
}
