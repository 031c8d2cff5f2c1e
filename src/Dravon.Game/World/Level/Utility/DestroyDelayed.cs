/*
 * Counts a delay down step by step and calls ForceTimeout at zero. InitialiseDestroyDelayed sets
 * the countdown, whether called from outside, by PoolObject_Start or, if neither came first, by
 * OnStarted.
 */
namespace Dravon;

/// <summary>
/// Removes its object when a countdown ends: destroys it, gives it back to its pool, or only switches it off.
/// </summary>
public sealed class DestroyDelayed : Script, IPoolRecycleable
{
    public float Delay;
    public bool PooledObject;
    public bool DestroyOnTimeout = true;

    float delayTimer;
    bool initialised;

    protected override void OnStarted()
    {
        if (!initialised)
            InitialiseDestroyDelayed(Delay);
    }

    protected override void OnStep()
    {
        delayTimer = MathF.Max(0, delayTimer - Clock.Delta);
        if (delayTimer == 0)
            ForceTimeout();
    }

    public void InitialiseDestroyDelayed(float delay)
    {
        // Delay is overwritten too, so a later PoolObject_Start counts the same time again;
        // ForceTime changes only the running countdown.
        Delay = delayTimer = delay;
        initialised = true;
    }

    public void ForceTime(float time) => delayTimer = time;

    public void ForceTimeout()
    {
        delayTimer = 0;
        // Switching off takes precedence over PooledObject, and a pooled object is destroyed
        // outright when there are no pools.
        if (!DestroyOnTimeout)
            Host.Active = false;
        else if (PooledObject && SceneManager.ObjectPools is { } pools)
            pools.Destroy(Host);
        else
            Destroy(Host);
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start() => InitialiseDestroyDelayed(Delay);

    public void PoolObject_OnDestroy() => initialised = false;
}
