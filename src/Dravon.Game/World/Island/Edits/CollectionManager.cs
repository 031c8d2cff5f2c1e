namespace Dravon;

/// <summary>Gathers the mines that the player taps in a row, and collects them with one command.</summary>
public sealed class CollectionManager : MonoSingletonAuto<CollectionManager>
{
    List<MetaID> requests = [], sentRequests = [];
    bool flushInProgress;
    float flushTimer;

    /// <returns>False if the building's collection is on its way already.</returns>
    public bool AddRequest(MetaID newRequest)
    {
        if (sentRequests.Contains(newRequest))
            return false;

        requests.AddUnique(newRequest);
        flushTimer = 0;
        return true;
    }

    public bool HasRequest(MetaID request) => requests.Contains(request) || sentRequests.Contains(request);

    /// <summary>Asked before the player is told that something is lacking: what they have just tapped is theirs.</summary>
    /// <param name="then">Runs when the goods are in the stores.</param>
    /// <returns>False if none are on their way.</returns>
    public bool WaitFor(Action then)
    {
        if (requests.Count + sentRequests.Count == 0)
            return false;

        UIHelper.ShowServerWaitDialog();
        FlushRequests(error =>
        {
            UIHelper.DismissServerWaitDialog();
            if (!error)
                then();
        });
        return true;
    }

    public void FlushRequests(ServerResponseDel? del)
    {
        if (flushInProgress)
        {
            Run(FlushAfterwards(del));
            return;
        }

        flushInProgress = true;
        (requests, sentRequests) = (sentRequests, requests);
        ProfileManager.Instance.RequestCollectCommodity(sentRequests, error =>
        {
            if (error)
                ServerErrorHandler.ProcessServerError();

            sentRequests.Clear();
            flushInProgress = false;
            del?.Invoke(error);
        });
    }

    // A new login drops the command that was on its way. The mines have kept what was not collected.
    protected override void OnCreate()
    {
        EventManager.AddListener("OnBeginBootFlow", (_, _) => requests.Clear());
        EventManager.AddListener("OnBootResourcesLoaded", (_, _) =>
        {
            StopAll();
            sentRequests.Clear();
            flushInProgress = false;
        });
    }

    protected override void OnStep()
    {
        if (flushInProgress || requests.Count == 0)
            return;

        flushTimer += Clock.Delta;
        var interval = MetaConstsManager.MetaConsts.CommodityCollectionFlushInterval;
        if (flushTimer <= Math.Clamp(interval, 0, LandscapingManager.LongestFlushInterval))
            return;

        FlushRequests(null);
        flushTimer = 0;
    }

    Steps FlushAfterwards(ServerResponseDel? del)
    {
        yield return Wait.While(() => flushInProgress);
        FlushRequests(del);
    }
}
