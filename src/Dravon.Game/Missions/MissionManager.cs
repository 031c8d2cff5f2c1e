namespace Dravon;

/// <summary>The definitions of missions and the one that is being played.</summary>
public sealed class MissionManager : ResourceControllerAuto<MissionManager>
{
    /// <summary>The island in view; null while there is none.</summary>
    public static IslandCards? GetIslandCards() => MapEditorManager.EditorIslandCards(true);
}
