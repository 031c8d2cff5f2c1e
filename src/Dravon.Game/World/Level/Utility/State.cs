namespace Dravon;

public delegate void StateCallback();

/// <summary>What a state does when it begins, in each step, and when its time has come.</summary>
public sealed class State(StateCallback? start, StateCallback? update, StateCallback? timedEvent)
{
    public void Start() => start?.Invoke();

    public void Update() => update?.Invoke();

    public void TimedEvent() => timedEvent?.Invoke();
}
