namespace Dravon.Cards;

/// <summary>The game in which the player prints banknotes, as it is on one day.</summary>
public sealed record MakeItRainData
{
    /// <summary>The day, and the level of the Town Hut, from which on the game is like this.</summary>
    public int Day, FromHQ;

    /// <summary>The worth of one note.</summary>
    public int CashValue;

    public int Seconds;
    public float MaxMultiplier;
    public float SpecialChance;
    public float XPMult;

    /// <summary>The card pack that a special find is.</summary>
    public string SpecialGacha = "";

    public int CashCap, SpecialCap, XPCap;

    /// <summary>The last whose day and Town Hut the player has reached.</summary>
    /// <param name="games">In ascending order.</param>
    /// <param name="day">How many games the player has come to, this one included.</param>
    public static MakeItRainData? OfDay(IReadOnlyList<MakeItRainData> games, int day, RuleContext player)
    {
        var hqLevel = player.GetHQLevel();
        return games.LastOrDefault(game => game.Day <= day && game.FromHQ <= hqLevel) is { } fitting
            ? fitting with { Day = day }
            : null;
    }
}
