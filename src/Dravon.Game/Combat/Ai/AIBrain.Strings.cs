namespace Dravon;

public sealed partial class AIBrain
{
    const string ArchetypeFilter = "TYPE:";

    /// <summary>The name on its card, followed by its equipment.</summary>
    [Runtime] public string ArchetypeName = "";

    /// <summary>The AI string that was applied last.</summary>
    [Runtime] public string PreviousAIString = "";

    /// <summary>By action key.</summary>
    public OrderedDictionary<string, AIAction> ActionList { get; } = [];

    /// <summary>Changes the settings of the actions that the brain has, and makes no new ones.</summary>
    public void UpdateActionVariables(string aiString)
    {
        foreach (var parsed in AIBrainManager.Instance.GetCachedActionParameters(aiString, addToCache: true))
        {
            if (!ActionList.TryGetValue(parsed.ActionTypeKey, out var action))
                continue;

            foreach (var setting in parsed.ActionParameters)
                setting.UpdateInstanceParameter(action);
        }

        PreviousAIString = aiString;
    }

    /// <summary>Whether the string is limited by "TYPE:" to some archetypes, and this is one of them.</summary>
    /// <param name="aiString">Loses the limits if they are met, and everything if they are not.</param>
    public bool VerifyArchetypeMatch(ref string aiString)
    {
        if (!aiString.Contains(ArchetypeFilter))
            return false;

        var tokens = aiString.Split(' ').ToLookup(token => token.Contains(ArchetypeFilter));
        var matches = tokens[true].All(
            limit => ArchetypeName.Contains(limit[ArchetypeFilter.Length..], StringComparison.OrdinalIgnoreCase));
        aiString = matches ? string.Concat(tokens[false].Select(token => $"{token} ")) : "";
        return matches;
    }
}
