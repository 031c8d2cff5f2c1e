using System.Text.RegularExpressions;

namespace Dravon.Cards;

/// <summary>Evaluates the conditions of the data files, such as "hqLevel>=3", for one player.</summary>
/// <remarks>
/// A name is one of the named values, or else the value of the owned card with that friendly id; behind a backquote
/// it is 1 if the player owns that card. All values, also those of the clock, are as of the last change of a card.
/// </remarks>
public sealed partial class Criteria(RuleContext player)
{
    sealed class ExpressionParamMap
    {
        public readonly Dictionary<string, int> MapData = new(128);
        public int? CardsVersion;
    }

    /// <summary>An expression with numbers for its names, and what it comes to.</summary>
    readonly record struct CachedExpression(string Expression, float Value, int? CardsVersion);

    readonly ExpressionParamMap expressionParamMap = new();
    readonly Dictionary<string, CachedExpression> expressionCacheMap = new(64);

    public Dictionary<string, int> Values => expressionParamMap.MapData;

    /// <summary>Finds the names in a condition.</summary>
    [GeneratedRegex(@"[a-zA-Z`]\w+")]
    public static partial Regex Names { get; }

    public float Evaluate(string? expression)
    {
        if (string.IsNullOrEmpty(expression))
            return 0;

        RenewValues();
        var version = expressionParamMap.CardsVersion;
        if (version != null && expressionCacheMap.TryGetValue(expression, out var cached)
            && cached.CardsVersion == version)
            return cached.Value;

        var numbers = Names.Replace(expression, name => ValueOf(name.Value).ToString());
        var value = ExpressionEval.Eval(numbers);
        expressionCacheMap[expression] = new CachedExpression(numbers, value, version);
        return value;
    }

    public bool Holds(string? expression) => Evaluate(expression) == 1;

    /// <summary>Whether all hold; "name:n" means that the name's value is at least n.</summary>
    public bool Hold(IReadOnlyList<string>? criteria) =>
        criteria is not { Count: > 0 } || Holds(AllOf(criteria));

    /// <summary>One expression that says the same.</summary>
    public static string AllOf(IReadOnlyList<string> criteria) => string.Join("&&", criteria.Select(AsTerm));

    public void RenewValues()
    {
        if (player.CardsVersion != null && player.CardsVersion == expressionParamMap.CardsVersion)
            return;

        Values.Clear();
        AddCommodities();
        AddBuildings();
        AddProgress();
        AddTimes();
        player.AddOfferValues(Values);
        Values["TRUE"] = Values["true"] = 1;
        Values["FALSE"] = Values["false"] = 0;
        Values["Android"] = 1;
        expressionParamMap.CardsVersion = player.CardsVersion;
    }

    static string AsTerm(string criterion) =>
        criterion.Split(':') is [var name, var least] ? $"({name}>={least})" : $"({criterion})";

    static int Flag(bool value) => value ? 1 : 0;

    int ValueOf(string name)
    {
        if (!Values.TryGetValue(name, out var value))
            Values[name] = value = name[0] == '`' ? Flag(player.FindCard(name[1..]) != null) : player.Commodity(name);
        return value;
    }

    void AddCommodities()
    {
        foreach (var card in player.Cards(CardTypes.Commodity))
        {
            Values[card.FID] = card.Value;
            if (card.ValueUsed >= 1)
                Values[card.FID + "Used"] = card.ValueUsed;
            if (card.ValuePvP >= 1)
                Values[card.FID + "PvP"] = card.ValuePvP;
            if (card.ValuePvE >= 1)
                Values[card.FID + "PvE"] = card.ValuePvE;
        }
    }

    void AddBuildings()
    {
        foreach (var card in player.Cards(CardTypes.Building))
        {
            if (player.Building(card) is not { Level: not 0 } building)
                continue;

            var (count, level) = (building.BaseID + "Count", building.BaseID + "Level");
            Values[count] = Values.GetValueOrDefault(count) + 1;
            Values[level] = Math.Max(Values.GetValueOrDefault(level), building.Level);
        }
    }

    void AddProgress()
    {
        if (player.FindCard(MiscCards.Uncovered) is { } uncovered)
            Values[uncovered.FID] = uncovered.X?.Length ?? 0;

        Values["heroLevel"] = player.GetHeroXPLevel();
        Values["hqLevel"] = player.GetHQLevel();
        Values["inClan"] = Flag(player.InCartel);
        Values["pvpUnlocked"] = Flag(player.FindCard(AttributeCardDefinition.Carrier) != null);
        Values["VIP"] = player.VIP();
        Values["VIPMember"] = 1;
        Values["VIPActive"] = Flag(Values["VIP"] >= 1);
        Values["numBuilders"] = player.NumBuilders();

        foreach (var mission in player.MissionStats)
        {
            Values[$"mission{mission.Hash}_Stage"] = mission.Stage;
            Values[$"mission{mission.Hash}_TotalWon"] = mission.TotalWon;
        }

        foreach (var quest in player.FindCard(QuestItem.Logbook)?.Collection ?? [])
            Values[$"collectedQuest_{quest}"] = 1;
    }

    void AddTimes()
    {
        var now = player.Now;
        var firstLogin = player.Profile.FirstLogin?.Time ?? now;
        var played = now - firstLogin;
        Values["daysSinceFirstLogin"] = (int)played.TotalDays;
        Values["hoursSinceFirstLogin"] = (int)played.TotalHours;
        Values["minsSinceFirstLogin"] = (int)played.TotalMinutes;
        Values["weeksSinceFirstLogin"] = GameCalendar.WeeksBetween(firstLogin, now);
        Values["dayOfWeek"] = (int)now.DayOfWeek;
        Values["weekOfYear"] = GameCalendar.GetWeekNumber(now);
    }
}
