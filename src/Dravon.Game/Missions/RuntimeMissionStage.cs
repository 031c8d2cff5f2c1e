/*
 * Holds a stage's deck maps and target criteria, with static builders that turn the sheet's texts
 * into such maps. BuildDeckDefinitions sends each line through Expand before EnemyManager
 * tokenizes the result; the criteria builders rely on Pairs. The builders return new maps and
 * leave the fields alone, so the caller stores what it gets. MissionExtensions answers questions
 * from the same sheet fields.
 */
namespace Dravon;

/// <summary>A stage of the older kind, with the decks and targets that its texts describe.</summary>
public sealed class RuntimeMissionStage : DEPRECATED_StageSpreadSheet
{
    const string Import = "import:";

    public Dictionary<string, List<string>> EnemyDeckMap = [], DestructionDeckMap = [], DestructionDefaultDeckMap = [];
    public List<string> EnemyDeckBuffs = [];
    public Dictionary<MetaMissionTarget_CriteriaNames, int> TargetCriteriaMap = [];
    public Dictionary<string, string> TargetCriteriaNamesMap = [];

    public string ActionStageString => SingleString(ActionStages);

    public string StageFlowString => SingleString(StageFlow);

    public string StageTimeString => SingleString(TimeOverrides);

    public string StageTextString => SingleString(TextOverrides);

    /// <summary>
    /// Null means that the stage overrides no decks; an empty array gives the empty text instead.
    /// </summary>
    public string? StageDeckString => DeckOverrides == null ? null : SingleString(DeckOverrides);

    public static string SingleString(string[]? pieces) => string.Concat(pieces ?? []);

    /// <summary>A line "import:name" stands for the lines of that deck set.</summary>
    public static Dictionary<string, List<string>> BuildDeckDefinitions(IEnumerable<string> lines, string pattern) =>
        EnemyManager.TokenizeEnemyDeck(lines.SelectMany(Expand), pattern, level: 0);

    /// <summary>What names no criterion or no number is left out.</summary>
    public static Dictionary<MetaMissionTarget_CriteriaNames, int> BuildTargetCriteria(IEnumerable<string> parameters)
    {
        Dictionary<MetaMissionTarget_CriteriaNames, int> criteria = [];
        foreach (var (name, limit) in Pairs.Numbers(parameters))
        {
            // Enum.Parse throws on an unknown name, so the name is checked first. Of two limits
            // for one criterion the later wins.
            if (EnumHelper.Contains<MetaMissionTarget_CriteriaNames>(name))
                criteria[Enum.Parse<MetaMissionTarget_CriteriaNames>(name)] = limit;
        }

        return criteria;
    }

    public static Dictionary<string, string> BuildTargetCriteriaNames(IEnumerable<string> parameters) =>
        Pairs.ToMap(parameters);

    /// <summary>
    /// The stage's own text wins. Otherwise the index counts from 0: 2 gives "Hard", 3 and above
    /// "Extreme".
    /// </summary>
    public string ResolveDifficulty(int stageIndex) => Difficulty is { Length: > 0 } own
        ? own
        : stageIndex switch { 0 => "Easy", 1 => "Medium", 2 => "Hard", _ => "Extreme" };

    static string[] Expand(string line)
    {
        if (!line.Contains(Import))
            return [line];
        // Exactly two parts are needed: "import:boss" asks for "boss", while "import:boss:2" adds
        // no lines.
        if (line.Split(':') is not [_, var deckID])
            return [];
        if (EnemyManager.Instance.GetImportEnemyDeck(deckID) is { Length: > 0 } imported)
            return imported;

        // A missing or empty deck set is logged and adds nothing; the other lines still count.
        Log.Error($"ERROR - FAILED TO IMPORT DECK : {deckID}");
        return [];
    }
}

/// <summary>Questions about stages of the older kind.</summary>
public static class MissionExtensions
{
    /// <summary>
    /// Matches the filter anywhere in a criterion, minding case.
    /// </summary>
    public static List<string> FilteredEntryCriteria(this DEPRECATED_StageSpreadSheet stage, string filter) =>
        [.. (stage.EntryCriteria ?? []).Where(criterion => criterion.Contains(filter))];

    public static bool DepositBoxStage(this DEPRECATED_StageSpreadSheet stage) =>
        stage.Type is "DepositBoxLocal" or "DepositBoxSingle" or "CartelDepositBox";

    public static bool DepositBoxStage(this DEPRECATED_MetaStage stage) => stage.StageSS?.DepositBoxStage() == true;
}
