using static QOR.TimelineEvent;

namespace QOR;

public sealed partial class TimelineController
{
    /// <summary>
    /// One record for each thread. Threads below the timeline that have none get one from their own members.
    /// </summary>
    public List<TimelineThreadAnimation> ThreadAnimations = [];

    /// <summary>The lowest id that a new thread may get.</summary>
    public int NextFreeThreadID = 1;

    readonly List<TimelineThreadAnimation> activeTimelineThreads = [];
    bool threadsAdopted;

    public int GetThreadAnimationCount() => Records().Count;

    /// <returns>-1 if there is no such thread.</returns>
    public int GetThreadAnimationIndex(int threadID) => Records().FindIndex(record => record.ThreadID == threadID);

    public TimelineThreadAnimation? GetThreadAnimation(int threadID) =>
        Records().Find(record => record.ThreadID == threadID);

    public TimelineThreadAnimation? GetThreadAnimation(TimelineThread thread) =>
        Records().Find(record => record.ThreadComponent == thread);

    public int GetNextFreeThreadID()
    {
        var id = ThreadAnimations.Aggregate(NextFreeThreadID, (free, record) => int.Max(free, record.ThreadID + 1));
        NextFreeThreadID = id + 1;
        return id;
    }

    /// <summary>
    /// The record of that id if it is the thread's own. A thread that claims another's id, as a copy does, gets a copy
    /// of that record; one with an unknown id gets a new record. Both get a new id.
    /// </summary>
    public TimelineThreadAnimation ValidateThreadID(ref int threadID, TimelineThread thread)
    {
        var claimed = GetThreadAnimation(threadID);
        var record = GetThreadAnimation(thread);
        if (record == null)
        {
            record = claimed?.DeepClone(thread) ?? thread.MakeRecord(this);
            (record.ThreadComponent, record.ThreadID) = (thread, GetNextFreeThreadID());
            ThreadAnimations.Add(record);
        }

        threadID = record.ThreadID;
        return record;
    }

    List<TimelineThreadAnimation> Records()
    {
        if (!threadsAdopted)
        {
            threadsAdopted = true;
            AdoptThreadsBelow(Transform);
        }

        return ThreadAnimations;
    }

    void AdoptThreadsBelow(Transform parent)
    {
        for (var i = 0; i < parent.ChildCount; i++)
        {
            var host = parent.Child(i).Host;
            var (thread, marker) = (host.Get<TimelineThread>(), host.Get<TimelineMarker>());
            if (thread == null && marker != null)
            {
                thread = host.Add<TimelineThread>();
                (thread.From, thread.To) = (marker.From, marker.To);
            }

            thread.Alive?.BindTo(this);

            // What lies below another timeline is that one's. A thread on its object is ours, and its clock.
            if (host.Get<TimelineController>() == null)
                AdoptThreadsBelow(host.Transform);
        }
    }

    void HideThreads()
    {
        foreach (var record in Records())
            record.ThreadComponent.Alive?.SetActive(false);
    }

    /// <summary>Animates the threads that the time has entered, and drops those it has left.</summary>
    /// <returns>Whether a callback has changed or held the time.</returns>
    bool ProcessThreads(float time)
    {
        var interrupted = false;
        for (var i = 0; playing && i < activeTimelineThreads.Count; i++)
        {
            var record = activeTimelineThreads[i];
            var thread = record.ThreadComponent;
            var wasShown = thread != null && thread.IsActiveInHierarchy;
            var shown = thread != null && thread.Animate(time, IsSeeking);

            // A thread that was vetoed stays, to be asked about again.
            if (!shown && (thread == null || !thread.WasVetoed) && activeTimelineThreads.Remove(record))
                i--;
            // Below a hidden parent it has not appeared yet.
            shown = shown && thread!.IsActiveInHierarchy;
            if (thread != null && shown != wasShown && !thread.WasVetoed)
                interrupted |= Raise(record, shown ? EventTypes.OnEnable : EventTypes.OnDisable);
        }

        return interrupted || !playing;
    }
}
