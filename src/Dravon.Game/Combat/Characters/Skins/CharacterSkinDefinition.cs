using System.Text.Json.Serialization;

namespace Dravon;

/// <summary>The look of one character: a build, and a model for each part of it.</summary>
public sealed class CharacterSkinDefinition : CardDefinition
{
    public string ArchetypeID = "";

    /// <summary>The colours of one who wears no element's: a storyteller has his own.</summary>
    public string ColourSet = "skinColourNONE";

    [JsonInclude] readonly string[] bodyPartPrefabMap = [];
    Dictionary<string, string>? resolvedBodyPartPrefabMap;

    /// <summary>The path of each part's model, by the part's name.</summary>
    public Dictionary<string, string> BodyPartPrefabMap()
    {
        if (resolvedBodyPartPrefabMap != null)
            return resolvedBodyPartPrefabMap;

        if (bodyPartPrefabMap.Any(entry => entry.Count(':') != 1))
            Log.Error($"Incorrectly formatted body part map in {FriendlyID}");
        return resolvedBodyPartPrefabMap = Pairs.ToMap(bodyPartPrefabMap);
    }

    public override void AfterRead()
    {
        PoolBaseStrings();
        Pool(ref ArchetypeID!);
        Pool(ref ColourSet!);
    }
}
