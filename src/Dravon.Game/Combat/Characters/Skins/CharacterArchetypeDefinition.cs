namespace Dravon;

/// <summary>A build of body. Its id is "archetype" and four letters.</summary>
public sealed class CharacterArchetypeDefinition : CardDefinition
{
    /// <summary>The rig that all skins of this build are fitted onto.</summary>
    public string AvatarPrefab = "";

    public string[] BodyParts = [];
}
