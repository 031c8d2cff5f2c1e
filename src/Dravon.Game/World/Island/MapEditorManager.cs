namespace Dravon;

/// <summary>Keeps the layouts of the home island that the player edits.</summary>
public sealed class MapEditorManager : MonoSingletonAuto<MapEditorManager>
{
    public static bool LayoutEditorOpen { get; private set; }

    public IslandCards? EditorIslandCards(bool refresh) => new(ProfileManager.Instance.GetCards());

    public static EnemyCard? PullEnemyCard(string deckName) => null;

    public bool MapEditorEnabled { get; private set; }
}
