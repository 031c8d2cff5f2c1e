/*
 * Decides whether the condition of a stat buff holds for a receiver, who may be null. Holds splits
 * the text into parts and alternatives, and the constructor turns each alternative into a list of
 * tests by looking for known markers. Parsing captures only the arguments; the tests read the
 * receiver, the managers and the random numbers anew at each call.
 */
namespace Dravon;

/// <summary>One alternative in the condition of a buff on a stat, like "ourElement=$RED" or "Rand&lt;%30".</summary>
sealed class StatCondition
{
    const string RarityMarker = "squadRarity=$";

    static readonly ParsedTexts<StatCondition> Alternatives = new(text => new(text));

    /// <summary>
    /// "&amp;&amp;" is split first, so "||" binds tighter, the reverse of C#: "A||B&amp;&amp;C"
    /// means (A or B) and C.
    /// </summary>
    static readonly ParsedTexts<StatCondition[][]> Conditions =
        new(text => [.. text.Split("&&").Select(part => Array.ConvertAll(part.Split("||"), Of))]);

    /// <summary>Each marker, and what makes a test of the text after it. A later test overrules an earlier.</summary>
    static readonly (string Marker, Func<string, Test> Make)[] Markers =
    [
        ("Rand", Chance),
        ("ourElement=$", OwnElement),
        ("BoosterActive=$", place => _ => BuildingController.IsBoosterActive(place)),
        ("SquadAlive=$", id => _ => SquadController.Instance.IsSquadAliveAndSkilled(id)),
        ("SquadActive=$", id => _ => SquadController.Instance.IsSquadActive(id)),
        ("squadElement=$", name => receiver => receiver?.GetDamageElementString() == name),
        (RarityMarker, rarity => receiver => RarityOf(receiver) == rarity),
        ("SkillActive=$", id => _ => SquadSkillManager.Instance.IsSkillActive(id)),
        ("Event=$", id => _ => IsEventOn(id)),
        ("Mission=$", kind => _ => IsMissionOf(kind)),
    ];

    readonly List<Test> tests = [];

    StatCondition(string text)
    {
        if (text.After("HP") is { } healthTest)
        {
            // A stat belongs to nobody in particular, so health always counts as full.
            Log.Error("CheckModifyStatCondition HP condition needs implementing");
            var holds = Comparison(healthTest)?.Invoke(100) ?? false;
            tests.Add(_ => holds);
            return;
        }

        foreach (var (marker, make) in Markers)
        {
            // The argument runs to the end of the alternative, so an id must be the last thing in
            // it.
            if (text.After(marker) is not { } argument)
                continue;

            tests.Add(make(argument));
            // Ends the reading, so no later marker or switch can overrule the rarity test.
            if (marker == RarityMarker)
                return;
        }

        // Must precede the general switch, which would otherwise take this text for a receiver key
        // named "SQUADELEMENTMATCH".
        if (text.Contains("squadElementMatch_ON"))
            tests.Add(receiver => receiver == null ? null : SquadManager.Instance.AllSquadElementMatch);
        else if (text.SwitchedKey() is { } key)
            tests.Add(receiver => receiver?.ActiveKeys.ContainsKey(key));
    }

    /// <returns>Null if the test cannot tell.</returns>
    delegate bool? Test(DamageReceiver? receiver);

    public static StatCondition Of(string alternative) => Alternatives[alternative];

    /// <summary>Every alternative is tested, so that chance is drawn equally often whatever the outcome.</summary>
    public static bool Holds(string condition, DamageReceiver? receiver)
    {
        var all = true;
        foreach (var part in Conditions[condition])
        {
            var any = false;
            foreach (var alternative in part)
                any |= alternative.Holds(receiver);
            all &= any;
        }

        return all;
    }

    public bool Holds(DamageReceiver? receiver)
    {
        // Stays false when there are no tests or none can tell: "Mission=$PVP" with no mission
        // running is not met.
        var result = false;
        foreach (var test in tests)
            result = test(receiver) ?? result;
        return result;
    }

    /// <returns>Null if no number follows the two signs.</returns>
    static Func<float, bool>? Comparison(string text)
    {
        if (text.Length < 2 || !float.TryParse(text.AsSpan(2), out var limit))
            return null;

        // An unknown sign before a valid number gives false, which overrules earlier tests,
        // whereas a missing number gives null and leaves them standing. Equality is "==" here, not
        // the "=%" of damage conditions.
        return text[..2] switch
        {
            "<%" => value => value < limit,
            ">%" => value => value > limit,
            "==" => value => value == limit,
            _ => _ => false,
        };
    }

    /// <summary>
    /// "Rand&lt;%30" holds when the number drawn between 0 and 100 is below 30. The limit is parsed
    /// once, the number drawn at each test; without a valid limit nothing is drawn.
    /// </summary>
    static Test Chance(string text)
    {
        var accepts = Comparison(text);
        return _ => accepts?.Invoke(Rng.Range(0f, 100f));
    }

    /// <summary>
    /// Without a receiver this abstains, unlike "squadElement=$", which then answers false.
    /// </summary>
    static Test OwnElement(string name)
    {
        var element = DamageElementNames.FromName(name);
        return receiver => receiver == null || element == DamageElement.Undefined
            ? null
            : receiver.GetDamageElement() == element;
    }

    /// <summary>
    /// A missing definition gives null, which equals no rarity in a text, so the test answers false
    /// and does not abstain.
    /// </summary>
    static string? RarityOf(DamageReceiver? receiver) =>
        CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(receiver?.OwnerFID)?.Rarity;

    /// <summary>
    /// "ANY" still needs a running event.
    /// </summary>
    static bool IsEventOn(string id) =>
        QuestEventManager.Instance.GetActiveEvent() is { } running && (id == "ANY" || running.FriendlyID == id);

    /// <summary>
    /// Null, and so no say in the result, for another kind or when no mission is active.
    /// </summary>
    static bool? IsMissionOf(string kind) => kind switch
    {
        "PVP" => MissionManager.ActiveMissionInstance?.IsPVPMission,
        "PVE" => MissionManager.ActiveMissionInstance?.IsPVEMission,
        _ => null,
    };
}
