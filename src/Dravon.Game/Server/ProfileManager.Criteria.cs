using System.Diagnostics.CodeAnalysis;

namespace Dravon;

public sealed partial class ProfileManager
{
    public static int DaysBetween(DateTime from, DateTime to) => GameCalendar.DaysBetween(from, to);

    public static int WeeksBetween(DateTime from, DateTime to) => GameCalendar.WeeksBetween(from, to);

    public static int GetWeekNumber(DateTime date) => GameCalendar.GetWeekNumber(date);

    public float EvaluateExpression(string? expression) => Rules.Criteria.Evaluate(expression);

    public bool EvaluateExpressionBool(string? expression) => Rules.Criteria.Holds(expression);

    /// <summary>Whether all hold; "name:n" means at least n.</summary>
    public bool EvaluateExpressionBool(IReadOnlyList<string>? criterias) => Rules.Criteria.Hold(criterias);

    /// <param name="failed">Gets those that do not hold; it is left alone if there are no criteria.</param>
    public bool EvaluateExpressionBool(IReadOnlyList<string>? criterias, [NotNullWhen(false)] ref List<string>? failed)
    {
        if (criterias is not { Count: > 0 })
            return true;

        failed ??= new List<string>(criterias.Count);
        failed.Clear();
        failed.AddRange(criterias.Where(criterion => !Rules.Criteria.Hold([criterion])));
        return failed.Count == 0;
    }

    public void BuildExpressionParameterMap() => Rules.Criteria.RenewValues();

    /// <summary>The named values that conditions can use.</summary>
    public Dictionary<string, int> GetExpressionMapData()
    {
        BuildExpressionParameterMap();
        return Rules.Criteria.Values;
    }

    public List<string> DebugResolvedExpressionMap() =>
        [.. GetExpressionMapData().Select(named => $"{named.Key} : {named.Value}")];

    /// <summary>"commodity:shortfall" for each "commodity:amount" of which the player has too little.</summary>
    /// <exception cref="ArgumentException">A criterion has another form.</exception>
    public List<string> CheckCriteria(IEnumerable<string>? criterias)
    {
        List<string> shortfalls = [];
        foreach (var criterion in criterias ?? [])
        {
            if (!Pairs.TryParse(criterion, out var commodity, out var needed))
                throw new ArgumentException($"\"{criterion}\" is no amount of a commodity", nameof(criterias));
            if (needed > Commodity(commodity))
                shortfalls.Add($"{commodity}:{needed - Commodity(commodity)}");
        }

        return shortfalls;
    }
}
