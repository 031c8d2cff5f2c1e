namespace Dravon;

/// <summary>A service that knows whether the routines it started are still running.</summary>
public abstract class ResourceControllerAuto<T> : MonoSingletonAuto<T>, ICoroutineManager
    where T : ResourceControllerAuto<T>, new()
{
    ICoroutineManagerImpl MyCoroutineManager => field ??= new ICoroutineManagerImpl(Host);

    public bool ResourceBusy() => RunningCoroutines() > 0;

    public int ResourceBusyCount() => RunningCoroutines();

    /// <summary>Unlike <c>Run</c>, the routine is counted, and does not end with this component.</summary>
    public Routine StartCoroutine(Steps routine) => GetCoroutineManager().StartManagedCoroutine(routine);

    public virtual int RunningCoroutines() => MyCoroutineManager.RunningCoroutines();

    public virtual CoroutineManager GetCoroutineManager() => MyCoroutineManager.GetCoroutineManager();
}
