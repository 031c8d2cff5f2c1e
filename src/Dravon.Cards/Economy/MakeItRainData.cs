namespace Dravon.Cards;

/// <summary>One day of the game in which the player prints banknotes.</summary>
public sealed record MakeItRainData
{
    public int Day;

    /// <summary>With a Town Hut of this level the player's first game is that of this day.</summary>
    public int FromHQ;

    /// <summary>The worth of one note.</summary>
    public int CashValue;

    public int Seconds;
    public float MaxMultiplier;
    public float SpecialChance;
    public float XPMult;

    /// <summary>The card pack that a special find is.</summary>
    public string SpecialGacha = "";

    public int CashCap, SpecialCap, XPCap;

    /// <summary>The day whose game comes next. A Town Hut that has outgrown the small notes skips theirs.</summary>
    /// <param name="days">In ascending order.</param>
    public static int NextDay(IReadOnlyList<MakeItRainData> days, RuleContext player)
    {
        var fitting = days.LastOrDefault(record => record.FromHQ > 0 && record.FromHQ <= player.GetHQLevel());
        return Math.Max(player.Profile.DEPRECATED_RainDay, fitting?.Day ?? 0);
    }

    /// <summary>
    /// A day without a record repeats the last before it; one before all, the first. Who plays every day gets no larger
    /// notes before their Town Hut is fit for them.
    /// </summary>
    /// <param name="days">In ascending order.</param>
    public static MakeItRainData? OfDay(IReadOnlyList<MakeItRainData> days, int day, RuleContext player)
    {
        var hqLevel = player.GetHQLevel();
        var nearest = days.TakeWhile(record => record.Day <= day && record.FromHQ <= hqLevel).LastOrDefault()
            ?? days.ElementAtOrDefault(0);
        return nearest == null || nearest.Day == day ? nearest : nearest with { Day = day };
    }
}
