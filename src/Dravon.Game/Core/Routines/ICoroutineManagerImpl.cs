namespace Dravon;

/// <summary>Gives a controller its routine manager, on a proxy object beside it that is made when needed.</summary>
public sealed class ICoroutineManagerImpl(SceneObject goManagerOwner) : ICoroutineManager
{
    CoroutineManager? coroutineManager;

    public CoroutineManager GetCoroutineManager()
    {
        if (coroutineManager != null)
            return coroutineManager;

        var proxy = new SceneObject($"{goManagerOwner.Name}CoroutineProxy");
        if (goManagerOwner != null)
            proxy.Transform.SetParent(goManagerOwner.Transform.Parent);

        coroutineManager = Helper.GetOrAddComponent<CoroutineManager>(proxy);
        coroutineManager.Owner = goManagerOwner;
        return coroutineManager;
    }

    public int RunningCoroutines() => GetCoroutineManager().RunningCoroutines();

    public void TraceRunningCoroutines() => GetCoroutineManager().TraceRunningCoroutines();
}
