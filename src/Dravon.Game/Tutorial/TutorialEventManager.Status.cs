namespace Dravon;

// Which steps are done. The server keeps that as the client's data, a "key:1" or "key:0" for each, always all at once.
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
    public void Consume(string id) => Mark(id, done: true);

    /// <summary>Also waits until the server has answered.</summary>
    public Steps Consume_Async(string id)
    {
        yield return Mark(id, done: true);
    }

    public void Reset(string id) => Mark(id, done: false);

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

    bool IsDone(TutorialData? step) => step != null && tutorialStatus.TryGetValue(step.ProfileID, out var done) && done;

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

    Wait? Mark(string id, bool done)
    {
        if (!DebugNewTutorial || GetData(id) is not { } step)
            return null;

        // Only the home island would notice, and the other screens' arrows hold back for the active step.
        if (done && id == activeTutorialID)
            activeTutorialID = "";

        (tutorialStatus[step.ProfileID], tutorialStatusDirty) = (done, true);
        return Run(WriteStatus_Async());
    }

    /// <summary>A new boot drops the queued commands unanswered: all later writes would wait for such a one.</summary>
    void AbandonWrites()
    {
        StopAll();
        (statusWriteRequests, tutorialStatusDirty) = (0, false);
    }
}
