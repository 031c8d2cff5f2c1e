namespace Dravon;

/// <summary>The archetypes, skins and skin colours of all figures.</summary>
public sealed partial class CharacterManager : MonoSingletonAuto<CharacterManager>
{
    public int EnumerateData() => 3;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestDataFile2("CharacterArchetypes.JSON", _ => { });
        ServerDataManager.Instance.RequestDataFile2("CharacterSkins.JSON", _ => { });
        ServerDataManager.Instance.RequestDataFile2("CharacterSkinColours.JSON", _ => { });
    }
}
