namespace Dravon;

/// <summary>Holds back shuffled routes until the player has stopped shuffling, then sends them together.</summary>
public sealed class RouteCommitManager : MonoSingletonAuto<RouteCommitManager>
{
    public sealed class RouteCommitRequest(int pierID, bool rBase, List<GridLocation> route)
    {
        public int PierID => pierID;

        public bool RBase => rBase;

        public List<GridLocation> Route { get; private set; } = [.. route];

        public bool TryRefresh(int id, bool rb, List<GridLocation> locations)
        {
            if (id != pierID || rb != rBase)
                return false;

            Route = [.. locations];
            return true;
        }

        public List<int> RouteIntStream() => [.. Route.SelectMany(cell => (int[])[cell.Row, cell.Column])];
    }

    readonly List<RouteCommitRequest> requests = new(32);
    int flushesInProgress;
    float flushTimer;

    public bool HasRequests => requests.Count > 0;

    public static void WriteBackPathsToIslandCard(IslandCards? islandCards)
    {
        if (islandCards?.GetPierPathCard() is { } card)
            card.GetPierPaths().EncodeToCard(card);
    }

    public void AddRequest(int pierID, List<GridLocation> route, bool isRBaseRoute)
    {
        if (!requests.Exists(request => request.TryRefresh(pierID, isRBaseRoute, route)))
            requests.Add(new RouteCommitRequest(pierID, isRBaseRoute, route));
        flushTimer = 0;
    }

    /// <summary>The pier's new route if it has not been sent yet. An island that is built anew shows that one.</summary>
    public List<GridLocation>? QueuedRoute(int pierID, bool isRBaseRoute) =>
        requests.Find(request => request.PierID == pierID && request.RBase == isRBaseRoute)?.Route;

    /// <summary>The screens call this in every step, and with force when they are left.</summary>
    /// <returns>Whether a send has begun. Only then is the callback called.</returns>
    public bool UpdateFlushRequests(bool force, ServerResponseDel? del)
    {
        // Who forces will not come again, so the routes line up behind those that are on their way.
        if (requests.Count == 0 || (flushesInProgress > 0 && !force))
            return false;

        flushTimer += Clock.Delta;
        var interval = Math.Clamp(
            MetaConstsManager.MetaConsts.RouteShuffleFlushInterval, 0, LandscapingManager.LongestFlushInterval);
        if (!force && flushTimer < interval)
            return false;

        flushTimer = 0;
        return FlushRequests(del);
    }

    public bool FlushRequests(ServerResponseDel? del)
    {
        if (requests.Count == 0)
        {
            del?.Invoke(false);
            return false;
        }

        RouteCommitRequest[] bufferedRequests = [.. requests];
        requests.Clear();
        Run(FlushRequests_Async(bufferedRequests, del));
        return true;
    }

    public void ClearRequests() => requests.Clear();

    public void ClearRBaseRequests() => requests.RemoveAll(request => request.RBase);

    // The old session lasts while the logo plays. The login then drops whatever has not been answered.
    protected override void OnCreate()
    {
        EventManager.AddListener("OnBeginBootFlow", (_, _) => SendBeforeLeaving());
        EventManager.AddListener("OnBootResourcesLoaded", (_, _) =>
        {
            StopAll();
            ClearRequests();
            flushesInProgress = 0;
        });
    }

    protected override void OnAppPause(bool paused)
    {
        if (paused)
            SendBeforeLeaving();
    }

    /// <summary>The routes of a layout count only when the player saves it.</summary>
    void SendBeforeLeaving()
    {
        if (!MapEditorManager.LayoutEditorOpen)
            FlushRequests(null);
    }

    Steps FlushRequests_Async(RouteCommitRequest[] bufferedRequests, ServerResponseDel? del)
    {
        flushesInProgress++;
        var failed = false;
        foreach (var side in bufferedRequests.GroupBy(request => request.RBase).OrderBy(side => side.Key))
        {
            var sent = new ServerWait();
            var islandCards = side.Key ? SendRBase(side, sent.Done) : SendHome(side, sent.Done);
            yield return sent;

            failed = sent.Failed;
            if (failed)
                break;

            WriteBackPathsToIslandCard(islandCards);
        }

        flushesInProgress--;
        del?.Invoke(failed);
    }

    static IslandCards? SendHome(IEnumerable<RouteCommitRequest> routes, ServerResponseDel done)
    {
        var islandCards = MapEditorManager.Instance.EditorIslandCards(refresh: true);
        foreach (var request in routes)
            IslandManager.SetPierPath(islandCards, request.PierID, request.Route);
        IslandManager.CommitPathsToProfile(islandCards, done);
        return islandCards;
    }

    static IslandCards? SendRBase(IEnumerable<RouteCommitRequest> routes, ServerResponseDel done)
    {
        var islandCards = RBaseManager.Instance.RBaseIslandCards;
        foreach (var request in routes)
            IslandManager.SetPierPathRBase(islandCards, request.PierID, request.Route);
        IslandManager.RBaseCommitPathsToProfile(islandCards, done);
        return islandCards;
    }
}
