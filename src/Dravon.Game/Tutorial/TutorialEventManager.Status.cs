namespace Dravon;

// Which steps are done, and what the guides have said. The server keeps that as the client's data, a "key:1" or "key:0" for
// each, always all at once.
public sealed partial class TutorialEventManager
{
    readonly OrderedDictionary<string, bool> tutorialStatus = [];
    bool tutorialStatusDirty;
    int statusWriteRequests;

    public Steps ReadStatus_Async(ServerResponseDel del)
    {
        var answer = new ServerWait();
        Profile.RequestGetClientData(answer.Done);
        yield return answer;

        if (!answer.Failed)
            ProcessData();
        del(answer.Failed);
    }

    /// <summary>Marks the step as done, here and on the server.</summary>
    public void Consume(string id) => Mark(GetData(id)?.ProfileID, done: true);

    /// <summary>Also waits until the server has answered.</summary>
    public Steps Consume_Async(string id)
    {
        yield return Mark(GetData(id)?.ProfileID, done: true);
    }

    public void Reset(string id) => Mark(GetData(id)?.ProfileID, done: false);

    /// <summary>Whether the player has heard it to the end, at any time.</summary>
    public bool HasTold(string topic) => IsMarked($"told{topic}");

    public void NoteTold(string topic) => Mark($"told{topic}", done: true);

    /// <summary>One write is under way at a time. A failed one is made good by the next.</summary>
    public Steps WriteStatus_Async()
    {
        if (!tutorialStatusDirty)
            yield break;

        while (statusWriteRequests > 0)
            yield return Wait.Frame;

        statusWriteRequests++;
        var answer = new ServerWait();
        Profile.RequestSetClientData(
            [.. tutorialStatus.Select(flag => $"{flag.Key}:{(flag.Value ? 1 : 0)}")], answer.Done);
        yield return answer;

        tutorialStatusDirty = false;
        statusWriteRequests--;
        if (answer.Failed)
            ServerErrorHandler.ProcessServerError();
    }

    bool IsMarked(string key) => tutorialStatus.TryGetValue(key, out var done) && done;

    bool IsDone(TutorialData? step) => step != null && IsMarked(step.ProfileID);

    void ProcessData()
    {
        tutorialStatus.Clear();
        foreach (var (key, flag) in Pairs.Texts(Profile.ClientData))
            tutorialStatus[key] = flag != "0";

        foreach (var step in TutorialSteps)
            tutorialStatus.TryAdd(step.ProfileID, false);

        LoadPrefs();
        ResetNagInterval();
        OnBoardingSet = Profile.Commodity("commodityOnboarding");
    }

    Wait? Mark(string? key, bool done)
    {
        if (!DebugNewTutorial || key == null)
            return null;

        (tutorialStatus[key], tutorialStatusDirty) = (done, true);
        return Run(WriteStatus_Async());
    }

    /// <summary>A new boot drops the queued commands unanswered: all later writes would wait for such a one.</summary>
    void AbandonWrites()
    {
        StopAll();
        (statusWriteRequests, tutorialStatusDirty) = (0, false);
    }
}
