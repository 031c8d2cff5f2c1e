namespace Dravon;

/// <summary>What the screens of the home island share: its model, and the state of the layout editor.</summary>
public sealed partial class MapEditorManager : MonoSingletonAuto<MapEditorManager>
{
    IslandCards? editorIslandCards;
    MissionDecks? editorMissionDecks;

    /// <summary>What the model was made from.</summary>
    CardsWatch cards;

    bool mapEditorCardsEnabled;

    public static bool MapEditorLoaded => MenuController.ValidInstance();

    /// <summary>What opens new land, while the home island is on show.</summary>
    public MapEditor? MapEditor { get; private set; }

    /// <summary>The player is looking at an island of their own.</summary>
    public bool MapEditorEnabled { get; private set; }

    /// <summary>Newly bought land is being shown; whatever else would take the player's eye waits.</summary>
    public bool IsRevealingSegment => MapEditorEnabled && MapEditor != null && MapEditor.IsRevealIslandSegmentActive();

    /// <summary>Enemies are drawn from the home island's decks.</summary>
    public bool EditorCardsEnabled => MapEditorEnabled || mapEditorCardsEnabled;

    public static void OnEditorEnable(MapEditor theEditor) => SetEditor(theEditor);

    public static void OnEditorDisable() => SetEditor(null);

    public static void OnEditorDestroy() => SetEditor(null);

    public void SetMapEditorEnabled(bool enabled) => MapEditorEnabled = enabled;

    public void SetEditorCardsEnabled(bool enabled) => mapEditorCardsEnabled = enabled;

    /// <returns>Null only before the first refresh.</returns>
    public IslandCards? EditorIslandCards(bool refresh = true)
    {
        if (refresh)
            TryRefreshIslandCards();
        return editorIslandCards;
    }

    public void TryRefreshIslandCards()
    {
        if (!cards.Changes())
            return;

        var edits = LandscapingManager.Instance;
        editorIslandCards = LayoutEditorOpen
            ? new IslandCards(ActiveEditLayout, edits.BuildMoveRequests, edits.LandscapingRequests)
            : new IslandCards(assetLOD: 0);
        editorMissionDecks = null;
        if (!LayoutEditorOpen)
            edits.ShowMovesUnderWay(editorIslandCards);

        // The answer to a late edit renews the model while a mission's island is being loaded or played.
        LevelController.CachedInstance.Alive?.LevelMissionInstance?.IslandCards?.RestoreLook();
    }

    public void InvalidateIslandCards() => cards = default;

    public MissionDecks EditorMissionDecks()
    {
        TryRefreshIslandCards();
        return editorMissionDecks ??= editorIslandCards!.BuildDecks();
    }

    public EnemyCard? PullEnemyCard(string deckName) => EditorMissionDecks().PullEnemyCard(deckName);

    public void AddEnemyDeck(string deckName, EnemyDeck deck) => EditorMissionDecks().AddEnemyDeck(deckName, deck);

    static void SetEditor(MapEditor? theEditor)
    {
        if (!ValidInstance)
            return;

        (Instance.MapEditor, Instance.MapEditorEnabled) = (theEditor, theEditor != null);
        Instance.InvalidateIslandCards();
    }
}
