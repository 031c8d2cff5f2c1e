/*
 * Runs a whole client and server for island tests and puts a root object, a marker and a camera
 * into the scene. The constructor, Restart and Rewrite start a session through Launch, which makes
 * a new Root and Camera, so objects taken from an earlier session must be fetched again. Show and
 * ShowHome build an island for looking at, while Raid builds it as a level. Both kinds step the
 * loop before they return, so that callers find the island standing.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Client and server with a place to build islands on, and a camera: no screens.</summary>
sealed class IslandGame : TestGame
{
    readonly LoopOptions options;

    public IslandGame(Action<PlayerProfile>? prepare = null, bool pictures = false)
    {
        options = new() { Content = [Repository.Content], Display = pictures ? Display.Offscreen : Display.None };
        Launch(new TestClock().Now);
        // The edit goes through Rewrite, which needs the profile of a running session to know whom
        // to edit. A game with a prepare action therefore launches twice.
        if (prepare != null)
            Rewrite(prepare);
    }

    public LevelBuilder Builder => LevelBuilder.Instance;

    public IslandCards Home => MapEditorManager.Instance.EditorIslandCards()!;

    public SceneObject Root { get; private set; } = null!;

    public Camera Camera { get; private set; } = null!;

    /// <summary>Gives the player the land and the buildings of the invented base of this strength.</summary>
    public static Action<PlayerProfile> BaseOf(int strength) => profile =>
    {
        // Strength counts from one: 7 reads element 6, and 0 throws.
        var model = Json.Read<Opponent[]>(
            File.ReadAllText(Path.Combine(Repository.Content, "server", "Opponents.JSON")))[strength - 1];
        // ToList takes a copy first, because the loop removes from the very cards being filtered.
        // The pier path card goes in any case, other cards only if they have a valid position and
        // are not island cards.
        foreach (var card in profile.Cards.Where(
            card => card.FID == PierPaths.CardID || (card.ValidPosition && !card.FID.HasPrefix("island"))).ToList())
            profile.Remove(card);
        // The first segment gets no deed from the model.
        foreach (var segment in model.Land.Where(segment => segment != HomeLand.FirstSegment))
            profile.Add(HomeLand.DeedOf(segment));
        foreach (var building in model.Islands[0].BuildingCards())
        {
            var card = profile.Add(building.FID);
            (card.X, card.Y, card.A, card.G) = (building.X, building.Y, building.A, building.G);
        }
    };

    /// <summary>
    /// Close yields the time from which the next session goes on. With the default of zero no time
    /// passes between the two.
    /// </summary>
    public void Restart(TimeSpan away = default) => Launch(Close() + away);

    /// <summary>Changes the stored profile between two sessions, so that cards may also go.</summary>
    public void Rewrite(Action<PlayerProfile> edit)
    {
        // The edit is made on the server, so the client sees it only after the restart.
        Server.Edit(Profile.GetUID(), edit);
        Restart();
    }

    /// <summary>
    /// Steps the game loop until the routine has ended, and fails the test if the loop gives up
    /// before that.
    /// </summary>
    public void Finish(Steps steps)
    {
        var routine = IslandManager.Instance.Run(steps);
        Assert.True(Loop.StepUntil(() => !routine.Running));
    }

    public IslandCards ShowHome()
    {
        MapEditorManager.Instance.SetMapEditorEnabled(true);
        return Show(Home);
    }

    /// <summary>
    /// The lighting is chosen after the build, since the builder is asked which mode the island
    /// needs. The two steps let the new objects run before a test looks at them.
    /// </summary>
    public IslandCards Show(IslandCards island)
    {
        Finish(
            IslandManager.Instance.BuildUIIsland(Root, island, -1, delayedSpawn: true, placementResourceLabels: false));
        Root.Active = true;
        RenderSettingsController.Instance.SetRenderSettingsMode(Builder.GetRequiredRenderSettingsMode(), true);
        Loop.Step(2);
        return island;
    }

    /// <summary>Makes a stage the mission at hand, without asking the server.</summary>
    public IslandCards Choose(string missionUID, int stage = 0)
    {
        var island = ChooseStage(missionUID, stage).IslandCards!;
        MapEditorManager.Instance.SetMapEditorEnabled(false);
        return island;
    }

    /// <summary>
    /// Chooses the mission itself, then loads the assets before the level is built from them.
    /// </summary>
    public IslandCards Raid(string missionUID, int stage = 0)
    {
        var island = Choose(missionUID, stage);
        Finish(Builder.LoadIslandAssets(island, isEditorLevel: false));
        Finish(Builder.BuildLevel(Root, island, inEditMode: false, showPlacementResourceLabels: false));
        RenderSettingsController.Instance.SetRenderSettingsMode(Builder.GetRequiredRenderSettingsMode(), false);
        Loop.Step(2);
        return island;
    }

    /// <summary>Looks as the raid's camera does at a stop.</summary>
    public void LookFrom(RouteSectionPositioner stand)
    {
        // Rot is in radians. At 0 the squad looks along +Z, so the camera stands 25 above and 13.5
        // behind on the -Z side, aimed at a point 6 above the stop.
        var ahead = new Vector3(MathF.Sin(stand.Rot), 0, MathF.Cos(stand.Rot));
        Camera.FieldOfView = 40;
        Camera.Transform.Position = stand.Pos + (Vector3.Up * 25) - (ahead * 13.5f);
        Camera.Transform.LookAt(stand.Pos + (Vector3.Up * 6));
    }

    void Launch(DateTime time)
    {
        Open(time, options);
        Assert.True(Boot(), Transport.GetErrorString());
        Succeed(done => IslandManager.Instance.ValidateIslandCards(false, 0, done));
        DeviceSettings.ApplyTweakSheetProperties();
        GameAssetManager.Instance.LoadGameResources();

        Root = new SceneObject("Island");
        new SceneObject("Marker", typeof(GridAlignment)).Transform.Position = new Vector3(6.72f, 46.5f, -140.9f);
        Camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (Camera.FieldOfView, Camera.Near, Camera.Far, Camera.Background) = (31, 2, 1500, Colour.Magenta);
        (Camera.Transform.Position, Camera.Transform.EulerAngles) =
            (new Vector3(6.73f, 130, -230), new Vector3(45, 0, 0));
    }
}
