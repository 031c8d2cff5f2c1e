namespace Dravon;

/// <summary>Runs a controller's routines and counts those that have not ended.</summary>
public sealed class CoroutineManager : Script
{
    readonly List<CoroutineWrapper> managedRunning = [];
    readonly List<CoroutineWrapper> deltaList = [];
    readonly Dictionary<Type, int> instanceIDs = [];
    readonly Dictionary<Type, int> runningInstanceCounts = [];

    /// <summary>The routines outlive it: a level's exit unloads the level's controller half-way.</summary>
    internal SceneObject? Owner { get; set; }

    public Routine StartManagedCoroutine(Steps routine)
    {
        var kind = routine.GetType();
        if (!instanceIDs.TryGetValue(kind, out var serial))
            serial = Rand.RandomInt();
        instanceIDs[kind] = serial + 1;

        var wrapper = new CoroutineWrapper(this, routine, serial);
        managedRunning.Add(wrapper);
        runningInstanceCounts[kind] = runningInstanceCounts.GetValueOrDefault(kind) + 1;
        return wrapper.CoroutineShell;
    }

    /// <summary>A routine counts from its first wait on: until then it does not see itself.</summary>
    public int RunningCoroutines()
    {
        Sweep();
        return managedRunning.Count;
    }

    /// <summary>For an exit that can wait no longer.</summary>
    public void StopAllBut(Routine survivor)
    {
        foreach (var wrapper in managedRunning.ToArray())
        {
            if (wrapper.CoroutineShell != survivor)
                Stop(wrapper.CoroutineShell);
        }
    }

    public void TraceRunningCoroutines()
    {
        Sweep();
        foreach (var wrapper in managedRunning)
            Log.Error(wrapper.ToString());
    }

    protected override void OnStep()
    {
        // The proxy of a top-level controller belongs to the first scene, which would keep one for every level.
        var orphaned = !ReferenceEquals(Owner, null) && Owner == null;
        if (RunningCoroutines() == 0 && orphaned)
            Destroy(Host);
    }

    void Sweep()
    {
        deltaList.Clear();
        foreach (var wrapper in managedRunning)
        {
            if (!wrapper.Running)
                deltaList.Add(wrapper);
        }

        foreach (var ended in deltaList)
        {
            managedRunning.Remove(ended);
            runningInstanceCounts[ended.WrappedEnumeratorType]--;
        }
    }

    /// <summary>One started routine, and whether it still runs.</summary>
    sealed class CoroutineWrapper
    {
        readonly Steps wrappedEnumerator;
        bool isRunning;

        public CoroutineWrapper(Script host, Steps routine, int instanceID)
        {
            wrappedEnumerator = routine;
            InstanceID = instanceID;
            CoroutineShell = host.Run(Shell());
        }

        public int InstanceID { get; }

        public Routine CoroutineShell { get; }

        public bool Running => isRunning;

        public Type WrappedEnumeratorType => wrappedEnumerator.GetType();

        public override string ToString() => WrappedEnumeratorType.ToString();

        Steps Shell()
        {
            isRunning = true;
            try
            {
                while (wrappedEnumerator.MoveNext())
                    yield return wrappedEnumerator.Current;
            }
            finally
            {
                // Also after a failure, which the engine logs: the exits wait for this count.
                isRunning = false;
                wrappedEnumerator.Dispose();
            }
        }
    }
}
