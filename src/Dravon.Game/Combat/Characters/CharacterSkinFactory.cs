namespace Dravon;

/// <summary>Makes the characters of one skin.</summary>
public sealed class CharacterSkinFactory(string skinID)
{
    public string SkinID => skinID;
}
