/*
 * Prepares a connected game for the tests that derive from it and gives them short ways to its
 * island. The constructor clears the land and opens every segment; a test then adds cards with
 * Own, calls Build and only after that asks for cells, buildings or the route. Cards are put into
 * the profile, while Cards reads the island through the map editor, which is why the editor is
 * switched on. Disposing the test disposes the game.
 */
namespace Dravon.Game.Tests;

/// <summary>
/// A test on the new player's island with all its land open. The headquarters stands at row 10, column 6.
/// </summary>
public abstract class GridTest : IDisposable
{
    protected static readonly GridLocation Centre = new(10, 6);

    private protected readonly ConnectedGame Game;

    protected GridTest(Display display = Display.None)
    {
        Game = new ConnectedGame(display: display);
        Packaged.Load<SceneObject>("Assets/GameData/GameResource/Prefabs/GameResources.prefab")!.Copy();
        // Obstacles and the guard buildings of a new player would stand on cells that the tests
        // want to use.
        Game.Profile.GetCards().RemoveAll(card =>
            card.Type == CardTypes.Placement || card.FID.HasPrefix("buildingGuard"));
        foreach (var segment in IslandCards.IslandUnlockSegments())
            Own(segment);
        // The card for the pier paths must have no column, so the one that Own gives it is taken
        // away again.
        Own(PierPaths.CardID).X = null;
        MapEditorManager.Instance.SetMapEditorEnabled(true);
    }

    protected static LevelBuilder Builder => LevelBuilder.Instance;

    protected static IslandCards Cards => MapEditorManager.Instance.EditorIslandCards()!;

    protected static RouteGenerator Routes => Builder.Route!;

    protected LoopSession Loop => Game.Loop;

    public void Dispose() => Game.Dispose();

    protected static GridCell Cell(int row, int column) => Builder.GetGridCell(new GridLocation(row, column))!;

    protected static BuildingController Building(int row, int column) => Cell(row, column).BuildingController!;

    /// <summary>
    /// The route has to start on the pier, move to an adjoining cell with each step and end on the
    /// centre or right beside it. A gap or a repeated cell gives a distance other than 1.
    /// </summary>
    protected static void AssertLeadsToHeadquarters(RouteGenerator.PierInfo pier, List<GridLocation>? route)
    {
        Assert.Equal(pier.Location, route![0]);
        Assert.InRange(route[^1].DistanceTo(Centre), 0, 1);
        Assert.All(route.Zip(route.Skip(1)), step => Assert.Equal(1, step.First.DistanceTo(step.Second)));
    }

    /// <summary>
    /// Rows go into Y and columns into X. The card is returned so that a test can set more on it,
    /// which it should do before Build. The dirty flag tells the profile that its cards have
    /// changed.
    /// </summary>
    protected MetaCard Own(string id, int row = 0, int column = 0, int rotation = 0)
    {
        var card = new MetaCard { FID = id, IID = MetaID.DebugFreeID(), X = [column], Y = [row], A = [rotation] };
        Game.Profile.GetCards().Add(card);
        Game.Profile.CardsDirty = true;
        return card;
    }

    protected void Build(bool forRaid = false)
    {
        // The marker of an earlier build is used again if it is still alive, so Build can be
        // called twice in one test.
        var marker = SceneObject.First<GridAlignment>().Alive ?? new SceneObject("Marker").Add<GridAlignment>();
        foreach (var steps in (Steps[])
            [Builder.LoadIslandAssets(Cards, !forRaid), Builder.BuildLevel(marker.Host, null, Cards, !forRaid, false)])
        {
            // Each routine runs to its end before the next begins, because the level is built from
            // the assets that the first one loads.
            var routine = marker.Run(steps);
            Assert.True(Loop.StepUntil(() => !routine.Running));
        }

        Loop.Step(2);
    }
}
