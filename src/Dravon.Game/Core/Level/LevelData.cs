/*
 * Maps a level name to its scenes through a fixed table and turns an entry into a SceneGroup on
 * demand. GetSceneGroup looks in the SceneGroups partition first, and CreateSceneGroup runs only
 * when no living group is found there. The partition, not a field of this class, remembers the
 * groups.
 */
namespace Dravon;

/// <summary>
/// Knows the scenes of every level, and keeps one scene group for each level that has been asked for.
/// </summary>
public sealed class LevelData : MonoSingleton<LevelData>
{
    public const string FrontEnd = "FrontEnd", FrontEndScenes = "FrontEndScenes", MissionShell = "Mission Shell";

    List<LevelDefinitionData>? levelDefinitionData;

    /// <summary>
    /// Built at the first read and then kept, so later reads get the same list.
    /// </summary>
    public IReadOnlyList<LevelDefinitionData> LevelDefinitions => levelDefinitionData ??= BuildLevelData();

    /// <returns>Null if there is no such level.</returns>
    public SceneGroup? GetSceneGroup(string levelName) =>
        SceneManager.FindInPartition(PartitionID.SceneGroups, levelName).Alive?.Get<SceneGroup>().Alive
        ?? CreateSceneGroup(levelName);

    public SceneGroup? CreateSceneGroup(string levelName)
    {
        // The name must match exactly, including case; an unknown one returns before a holder is
        // made.
        if (LevelDefinitions.FirstOrDefault(level => level.LevelName == levelName) is not { } definition)
            return null;

        // The holder bears the level's name because GetSceneGroup searches the partition by it.
        var holder = new SceneObject(levelName) { Active = false };
        SceneManager.AddToPartition(holder, PartitionID.SceneGroups);
        var group = holder.Add<SceneGroup>();
        group.CreateSceneList(definition.SceneList);
        return group;
    }

    static List<LevelDefinitionData> BuildLevelData() =>
    [
        new("DebugFrontEnd", "UI", "TestDebugMenu"),
        new(FrontEnd, "UI", "LVL_FrontEnd"),
        new(FrontEndScenes, "UI", "LVL_FrontEndScenes"),
        new(MissionShell, "Game", "LVL_MissionShell"),
        new("EditorDravon", "UI", "Dravon"),
        new("PlayerTestDravon", "UI", "PlayerTest"),
        new("IslandNone", "Island", "TST_NewLargeMap_Version_None"),
        new("Island01", "Island", "TST_NewLargeMap_Version_01"),
        new("Island02", "Island", "TST_NewLargeMap_Version_02"),
        new("Island03", "Island", "TST_NewLargeMap_Version_03"),
        new("Island04", "Island", "TST_NewLargeMap_Version_04"),
        new("Island05", "Island", "TST_NewLargeMap_Version_05"),
    ];
}
