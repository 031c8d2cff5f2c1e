/*
 * Requests three JSON files of character definitions, keys each by friendly ID and serves them
 * through lookups. LoadData must run first: until a file's callback has replaced its empty map,
 * the lookups for it find nothing. Apart from that data, it binds skin parts to a rig's bones and
 * stores built skins under one inactive object.
 */
namespace Dravon;

/// <summary>The archetypes, skins and skin colours of all figures.</summary>
public sealed partial class CharacterManager : MonoSingletonAuto<CharacterManager>
{
    CharacterSkinDefinition[] characterSkinDefinitions = [];
    Dictionary<string, CharacterSkinDefinition> characterSkinDefinitionMap = [];
    Dictionary<string, CharacterArchetypeDefinition> characterArchetypeDefinitionMap = [];
    Dictionary<string, CharacterSkinColoursDefinition> characterSkinColoursDefinitionMap = [];
    SceneObject? skinRootGo;

    /// <summary>Binds a part to the rig's bones of the same names, up to the first that the rig lacks.</summary>
    public static void RemapSkinParts(SkinnedRenderer? part, SkinnedRenderer? rig)
    {
        if (part == null || rig == null)
            return;

        // Skin weights refer to bones by index, so the list stops at the first bone the rig lacks;
        // skipping it would shift the later ones. A part with hip, tail and head on a rig with hip
        // and head keeps only hip. Where the rig repeats a name, its last bone wins.
        part.Bones =
        [
            .. part.Bones.Select(bone => Array.FindLast(rig.Bones, own => own.Alive?.Name == bone.Alive?.Name))
                .TakeWhile(bone => bone != null),
        ];
    }

    /// <summary>Keeps a built skin where it is never drawn.</summary>
    public void AddSourceSkin(SceneObject skin)
    {
        if (skinRootGo == null)
        {
            // Being inactive itself, it switches off the skins put below it, whatever their own
            // state.
            skinRootGo = new SceneObject("Source Skins") { Active = false };
            skinRootGo.Transform.SetParent(Transform);
        }

        skin.Name += $" {GameFlow.GameCycleCount()}";
        skin.Transform.SetParent(skinRootGo.Transform);
    }

    /// <summary>
    /// Matches the three requests in LoadData, so change both together.
    /// </summary>
    public int EnumerateData() => 3;

    public void LoadData()
    {
        var files = ServerDataManager.Instance;
        files.RequestRecords<ListCharacterArchetypeDefinition>(
            "CharacterArchetypes.JSON",
            file => characterArchetypeDefinitionMap = ByID(file));
        files.RequestRecords<ListCharacterSkinDefinition>(
            "CharacterSkins.JSON",
            file => (characterSkinDefinitions, characterSkinDefinitionMap) = (file.Data, ByID(file)));
        files.RequestRecords<ListCharacterSkinColoursDefinition>(
            "CharacterSkinColours.JSON",
            file => characterSkinColoursDefinitionMap = ByID(file));
    }

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<CharacterSkinDefinition> SkinDefinitions() => characterSkinDefinitions;

    /// <summary>
    /// An unknown ID gives null, but a null ID throws.
    /// </summary>
    public CharacterSkinDefinition? SkinDefinition(string friendlyID) =>
        characterSkinDefinitionMap.GetValueOrDefault(friendlyID);

    public CharacterArchetypeDefinition? ArchetypeDefinition(string friendlyID) =>
        characterArchetypeDefinitionMap.GetValueOrDefault(friendlyID);

    public CharacterSkinColoursDefinition? SkinColourDefinition(string friendlyID) =>
        characterSkinColoursDefinitionMap.GetValueOrDefault(friendlyID);

    static Dictionary<string, T> ByID<T>(DataList<T> file) where T : CardDefinition
    {
        // Runs before the keys are taken, so an ID that AfterRead changes is stored in its changed
        // form.
        Array.ForEach(file.Data, definition => definition.AfterRead());
        return file.LastBy(definition => definition.FriendlyID);
    }

    sealed class ListCharacterArchetypeDefinition : DataList<CharacterArchetypeDefinition>;

    sealed class ListCharacterSkinDefinition : DataList<CharacterSkinDefinition>;

    sealed class ListCharacterSkinColoursDefinition : DataList<CharacterSkinColoursDefinition>;
}
