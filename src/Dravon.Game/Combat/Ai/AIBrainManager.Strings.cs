using System.Globalization;
using System.Text;

namespace Dravon;

public sealed partial class AIBrainManager
{
    public const string PresetPrefix = "PRESET:";

    /// <summary>Presets that name each other in a circle double their text with each pass, or worse.</summary>
    const int MostPresetPasses = 16, MostDecodedLength = 100_000;

    readonly Dictionary<string, List<AIActionParameterCache>> aiActionParameterCache = [];

    /// <summary>Turns the text of a setting into a value of its field's type.</summary>
    /// <returns>Null if the text is no such value, or if no AI string can set the type.</returns>
    public static object? ParseAIActionParameterValue(Type fieldType, string value)
    {
        if (fieldType == typeof(string))
            return value;
        if (fieldType == typeof(int))
            return int.TryParse(value, out var whole) ? whole : null;
        if (fieldType == typeof(float))
            return float.TryParse(value, NumberStyles.Float, null, out var real) && float.IsFinite(real) ? real : null;
        if (fieldType == typeof(bool))
            return bool.TryParse(value, out var flag) ? flag : null;
        if (fieldType == typeof(List<int>))
            return ParseList<int>(value);
        return fieldType == typeof(List<float>) ? ParseList<float>(value) : null;
    }

    /// <summary>Gives each alternative ("a|b") an entry of its own and writes out the presets, in place.</summary>
    /// <remarks>Afterwards a blank follows every action.</remarks>
    public void DecodeAIStrings(List<string> aiStrings)
    {
        var original = string.Join(", ", aiStrings);
        for (var pass = 1; ; pass++)
        {
            SplitAlternatives(aiStrings);
            var endless = pass > MostPresetPasses || aiStrings.Sum(text => text.Length) > MostDecodedLength;
            var hadPreset = false;
            for (var i = 0; i < aiStrings.Count; i++)
                aiStrings[i] = ExpandPresets(aiStrings[i], dropPresets: endless, ref hadPreset);

            if (hadPreset && endless)
                Log.Error($"AI string \"{original}\": its presets name each other without end");
            if (!hadPreset || endless)
                return;
        }
    }

    public void CacheActionParameters(string aiString) => GetCachedActionParameters(aiString, addToCache: true);

    /// <param name="addToCache">Without it, a text that was never parsed has no actions.</param>
    public IReadOnlyList<AIActionParameterCache> GetCachedActionParameters(string aiString, bool addToCache)
    {
        if (!aiActionParameterCache.TryGetValue(aiString, out var actions) && addToCache)
            aiActionParameterCache[aiString] = actions = BuildActionParametersCache(aiString);
        return actions ?? [];
    }

    /// <summary>Reads "key:field=value:field=value key". Unknown keys and fields are passed over.</summary>
    public List<AIActionParameterCache> BuildActionParametersCache(string aiString)
    {
        List<AIActionParameterCache> actions = [];
        foreach (var token in aiString.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var pieces = token.Split(':');
            if (ActionClass(pieces[0]) is { } actionType)
                actions.Add(new AIActionParameterCache(pieces[0], actionType, pieces[1..]));
        }

        return actions;
    }

    static List<T>? ParseList<T>(string text)
    {
        var items = Array.ConvertAll(text.Split(','), item => ParseAIActionParameterValue(typeof(T), item));
        return items.Contains(null) ? null : [.. items.Cast<T>()];
    }

    /// <summary>The alternatives go to the end; the other entries keep their order.</summary>
    static void SplitAlternatives(List<string> aiStrings)
    {
        var choices = aiStrings.FindAll(text => text.Contains('|'));
        aiStrings.RemoveAll(text => text.Contains('|'));
        aiStrings.AddRange(choices.SelectMany(text => text.Split('|', StringSplitOptions.RemoveEmptyEntries)));
    }

    string ExpandPresets(string aiString, bool dropPresets, ref bool hadPreset)
    {
        var expanded = new StringBuilder();
        foreach (var token in aiString.Split(' ').Where(token => !string.IsNullOrWhiteSpace(token)))
        {
            var isPreset = token.HasPrefix(PresetPrefix);
            hadPreset |= isPreset;
            if (!isPreset || !dropPresets)
                expanded.Append(isPreset ? GetBehaviourPreset(token[PresetPrefix.Length..]) : token).Append(' ');
        }

        return expanded.ToString();
    }

    /// <summary>One action of an AI string with its settings, in their order.</summary>
    public sealed class AIActionParameterCache
    {
        /// <param name="assignments">Each "field=value".</param>
        public AIActionParameterCache(string actionTypeKey, Type actionType, params string[] assignments)
        {
            (ActionTypeKey, ActionType) = (actionTypeKey, actionType);
            foreach (var assignment in assignments)
            {
                if (assignment.Split('=') is not [var name, var text, ..]
                    || MemberTable.Find(actionType, name, MemberUse.Field) is not { } field)
                    continue;

                if (ParseAIActionParameterValue(field.Type, text) is { } value)
                    ActionParameters.Add(new CachedAIActionParameter(field, value));
                else
                    Log.Error($"AI action {actionTypeKey}: {assignment} does not fit a {field.Type.Name}, left out");
            }
        }

        public Type ActionType { get; }

        public string ActionTypeKey { get; }

        public List<CachedAIActionParameter> ActionParameters { get; } = [];
    }

    /// <summary>One setting, ready to be written into any number of actions.</summary>
    public sealed class CachedAIActionParameter(Accessor fieldInfo, object fieldValue)
    {
        /// <summary>Each action gets a list of its own.</summary>
        public void SetInstanceParameter(AIAction instance) => fieldInfo.Set(instance, fieldValue switch
        {
            List<int> whole => new List<int>(whole),
            List<float> numbers => new List<float>(numbers),
            _ => fieldValue,
        });

        /// <summary>For an action that is running: whole numbers join the list that it has.</summary>
        public void UpdateInstanceParameter(AIAction instance)
        {
            if (fieldValue is List<int> more && fieldInfo.Get(instance) is List<int> present)
                present.AddRange(more);
            else
                SetInstanceParameter(instance);
        }
    }
}
