namespace Dravon;

/// <summary>Gathers the player's changes to land and buildings, and sends them in batches.</summary>
public sealed class LandscapingManager : MonoSingletonAuto<LandscapingManager>
{
    public const float LongestFlushInterval = 3600;

    const int MostQueuedRequests = 1000;

    readonly List<LandscapingRequest> landscapingRequests = [];
    readonly List<BuildMoveRequest> buildMoveRequests = [];

    /// <summary>Of the home island, sent and not answered yet.</summary>
    readonly List<BuildMoveRequest> movesUnderWay = [];

    int flushesInProgress;
    float flushTimer;

    public bool InFlight => flushesInProgress > 0;

    public IReadOnlyList<LandscapingRequest> LandscapingRequests => landscapingRequests;

    public IReadOnlyList<BuildMoveRequest> BuildMoveRequests => buildMoveRequests;

    /// <summary>The screens of a layout and of a resource base send their edits when they are left.</summary>
    static bool SendsByItself => !RBaseManager.Instance.EnteredRBase && !MapEditorManager.LayoutEditorOpen;

    public static void UpdateIslandCardLandscaping(IslandCards? islandCards, List<LandscapingRequest>? requests)
    {
        if (requests is not { Count: > 0 } || islandCards?.FirstCard(CardTypes.Island) is not { } island)
            return;

        if (island is { X: null, Y: null, A: null })
            (island.X, island.Y, island.A) = ([], [], []);
        if (island is not { X: { } x, Y: { } y, A: { } heights } || x.Length != y.Length || x.Length != heights.Length)
            return;

        foreach (var edit in requests)
        {
            var index = x.Zip(y).ToList().IndexOf((edit.Column, edit.Row));
            if (index >= 0)
                heights[index] = edit.NewHeight;
            else
                (x, y, heights) = ([.. x, edit.Column], [.. y, edit.Row], [.. heights, edit.NewHeight]);
        }

        (island.X, island.Y, island.A) = (x, y, heights);
    }

    public static void UpdateIslandCardBuilding(IslandCards? islandCards, List<BuildMoveRequest>? requests)
    {
        foreach (var move in requests ?? [])
        {
            if (islandCards?.CardFromMetaID(CardTypes.Building, move.CardID) is { ValidPosition: true } card)
                (card.GridX, card.GridY, card.GridA) = (move.Column, move.Row, move.GridA);
        }
    }

    /// <summary>Puts the buildings of a new model of the home island where the player has put them.</summary>
    public void ShowMovesUnderWay(IslandCards home) => UpdateIslandCardBuilding(home, movesUnderWay);

    public void AddRequest(LandscapingRequest request)
    {
        var queued = landscapingRequests.Find(
            other => (other.Row, other.Column, other.EditRBase) == (request.Row, request.Column, request.EditRBase));
        if (queued != null)
            queued.NewHeight = request.NewHeight;
        else
            landscapingRequests.Add(request);

        flushTimer = 0;
    }

    /// <summary>Moves do not start the timer: they go with the next land edit, or when somebody flushes.</summary>
    public void AddRequest(BuildMoveRequest request)
    {
        var index = buildMoveRequests.FindIndex(other => other.CardID == request.CardID);
        if (index >= 0)
            buildMoveRequests[index] = request;
        else
            buildMoveRequests.Add(request);

        flushTimer = 0;
    }

    /// <param name="layouts">Where the edits of the home island go; null for the live layout.</param>
    /// <param name="del">Always called. A refusal by the server counts as an error.</param>
    /// <returns>False if nothing was sent because a flush is in flight.</returns>
    public bool FlushRequests(List<int>? layouts, ServerResponseDel del)
    {
        if (InFlight)
        {
            del(false);
            return false;
        }

        Run(FlushRequests_Async(layouts ?? [0], del));
        return true;
    }

    /// <summary>Sends what waits at once, also behind a flush that is in flight.</summary>
    /// <remarks>
    /// Commands reach the server in order: whatever is sent after this call finds the edits made. So the player may turn
    /// to a layout or a resource base right after it, and no edit ends up on the wrong island.
    /// </remarks>
    public void FlushHomeRequests(ServerResponseDel? del = null) => Run(FlushRequests_Async([0], del ?? (_ => { })));

    /// <summary>Sends what waits as soon as no other flush is in flight, and waits for the answer.</summary>
    /// <param name="layouts">Null for the live layout.</param>
    public Steps FlushWhenFree(ServerWait answer, List<int>? layouts = null)
    {
        yield return Wait.While(() => InFlight);
        FlushRequests(layouts, answer.Done);
        yield return answer;
    }

    public void ClearRequests()
    {
        landscapingRequests.Clear();
        buildMoveRequests.Clear();
    }

    public void ClearRBaseRequests()
    {
        landscapingRequests.RemoveAll(edit => edit.EditRBase);
        buildMoveRequests.RemoveAll(move => move.EditRBase);
    }

    protected override void OnCreate()
    {
        // The old session lasts while the logo plays. The login then drops whatever has not been answered.
        EventManager.AddListener("OnBeginBootFlow", (_, _) =>
        {
            if (SendsByItself)
                FlushHomeRequests();
            ClearRequests();
        });
        EventManager.AddListener("OnBootResourcesLoaded", (_, _) =>
        {
            StopAll();
            flushesInProgress = 0;
        });
    }

    protected override void OnStep()
    {
        if (InFlight || !SendsByItself)
            return;

        flushTimer += Clock.Delta;
        if (landscapingRequests.Count == 0)
            return;

        var tunables = MetaConstsManager.MetaConsts;
        if (landscapingRequests.Count > Math.Clamp(tunables.LandscapingFlushMaxRequests, 0, MostQueuedRequests)
            || flushTimer > Math.Clamp(tunables.LandscapingFlushInterval, 0, LongestFlushInterval))
        {
            FlushHomeRequests();
            flushTimer = 0;
        }
    }

    // A player who raises a cell and closes the window at once still means it. Only a layout waits to be saved.
    protected override void OnAppPause(bool paused)
    {
        if (paused && !MapEditorManager.LayoutEditorOpen)
            FlushHomeRequests();
    }

    static int[] Triples(List<LandscapingRequest> edits)
    {
        List<int> triples = [];
        edits.ForEach(edit => edit.GetChangeData(triples));
        return [.. triples];
    }

    Steps FlushRequests_Async(List<int> layouts, ServerResponseDel del)
    {
        var land = landscapingRequests.ToLookup(edit => edit.EditRBase);
        var moves = buildMoveRequests.ToLookup(move => move.EditRBase);
        ClearRequests();

        var failed = false;
        flushesInProgress++;
        yield return Wait.For(SendHome(layouts, [.. land[false]], [.. moves[false]], () => failed = true));
        if (!failed)
            yield return Wait.For(SendRBase([.. land[true]], [.. moves[true]], () => failed = true));
        flushesInProgress--;
        del(failed);
    }

    Steps SendHome(List<int> layouts, List<LandscapingRequest> land, List<BuildMoveRequest> moves, Action fail)
    {
        if (land.Count + moves.Count == 0)
            yield break;

        List<MetaMultiMove2> changes = [];
        moves.ForEach(move => move.GetChangeData(changes));
        movesUnderWay.AddRange(moves);
        try
        {
            foreach (var layout in layouts)
            {
                var sent = new ServerWait();
                ProfileManager.Instance.RequestMoveLandAndItems2(layout, Triples(land), [.. changes], sent.Done);
                yield return sent;

                if (sent.Failed || sent.Refused)
                {
                    fail();
                    yield break;
                }
            }
        }
        finally
        {
            movesUnderWay.RemoveAll(moves.Contains);
        }

        // The layout editor may have opened meanwhile, and then the model is that of another layout.
        var editor = MapEditorManager.Instance;
        if (MapEditorManager.LayoutEditorOpen
            && !layouts.Contains(IslandManager.LayoutIndexFromLayoutKey(editor.ActiveEditLayout)))
            yield break;

        var islandCards = editor.EditorIslandCards(refresh: true);
        UpdateIslandCardLandscaping(islandCards, land);
        UpdateIslandCardBuilding(islandCards, moves);
    }

    static Steps SendRBase(List<LandscapingRequest> land, List<BuildMoveRequest> moves, Action fail)
    {
        if (land.Count + moves.Count == 0)
            yield break;

        List<MetaMultiMove> changes = [];
        moves.ForEach(move => move.GetChangeData(changes));
        var sent = new ServerWait();
        ProfileManager.Instance.RequestRBaseMoveLandAndItems(Triples(land), [.. changes], sent.Done);
        yield return sent;

        if (sent.Failed || sent.Refused)
        {
            fail();
            yield break;
        }

        UpdateIslandCardLandscaping(RBaseManager.Instance.RBaseIslandCards, land);
        UpdateIslandCardBuilding(RBaseManager.Instance.RBaseIslandCards, moves);
    }
}
