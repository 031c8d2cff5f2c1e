namespace Dravon;

/// <summary>A scene-placed controller that knows whether the routines it started are still running.</summary>
public abstract class ResourceController<T> : MonoSingleton<T>, ICoroutineManager
    where T : ResourceController<T>
{
    ICoroutineManagerImpl MyCoroutineManager => field ??= new ICoroutineManagerImpl(Host);

    public bool ResourceBusy() => RunningCoroutines() > 0;

    public int ResourceBusyCount() => RunningCoroutines();

    /// <summary>Unlike <c>Run</c>, the routine is counted, and does not end with this component.</summary>
    public Routine StartCoroutine(Steps routine) => GetCoroutineManager().StartManagedCoroutine(routine);

    public void TraceRunningCoroutines() => MyCoroutineManager.TraceRunningCoroutines();

    public virtual int RunningCoroutines() => MyCoroutineManager.RunningCoroutines();

    public virtual CoroutineManager GetCoroutineManager() => MyCoroutineManager.GetCoroutineManager();
}
