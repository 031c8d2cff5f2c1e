namespace Dravon;

/// <summary>One mode of a <see cref="LogicControllerBase"/>, made of handlers of which each may be missing.</summary>
public class LogicModeBase
{
    public const int NoMode = -1;

    public delegate void BeginDelegate(int previousMode);

    public delegate void UpdateDelegate();

    public delegate void EndDelegate(int nextMode);

    /// <returns>False forbids the switch.</returns>
    public delegate bool ChangeDelegate(int nextMode);

    public delegate void LateUpdateDelegate();

    public delegate void ShutdownDelegate();

    BeginDelegate? delegateBegin;
    UpdateDelegate? delegateUpdate;
    EndDelegate? delegateEnd;
    ChangeDelegate? delegateChange;
    LateUpdateDelegate? delegateLate;
    ShutdownDelegate? delegateShutdown;

    public LogicModeBase()
    {
    }

    public LogicModeBase(BeginDelegate? begin, UpdateDelegate? update, EndDelegate? end, ChangeDelegate? change) =>
        AssignDelegates(begin, update, end, change, null, null);

    public int ModeID { get; set; } = NoMode;

    /// <summary>What the begin handler was last told.</summary>
    public int PreviousModeID { get; private set; } = NoMode;

    /// <summary>The mode that this one was last asked about, whatever it answered.</summary>
    public int NextModeID { get; private set; } = NoMode;

    /// <summary>Scaled seconds since the begin handler ran. A mode without one never starts from 0 again.</summary>
    public float ModeTime { get; private set; }

    public void AssignDelegates(
        BeginDelegate? begin,
        UpdateDelegate? update,
        EndDelegate? end,
        ChangeDelegate? change,
        LateUpdateDelegate? late,
        ShutdownDelegate? shutdown)
    {
        (delegateBegin, delegateUpdate, delegateEnd) = (begin, update, end);
        (delegateChange, delegateLate, delegateShutdown) = (change, late, shutdown);
    }

    /// <summary>Runs before <see cref="ModeID"/> is set.</summary>
    public virtual void OnRegister()
    {
    }

    public virtual void OnDeregister()
    {
    }

    public void CallBegin(int previousMode)
    {
        if (delegateBegin == null)
            return;

        PreviousModeID = previousMode;
        ModeTime = 0;
        delegateBegin(previousMode);
    }

    public void CallUpdate()
    {
        ModeTime += Clock.Delta;
        delegateUpdate?.Invoke();
    }

    public void CallLateUpdate() => delegateLate?.Invoke();

    public bool CallCanChange(int nextMode)
    {
        NextModeID = nextMode;
        return delegateChange?.Invoke(nextMode) ?? true;
    }

    public void CallEnd(int nextMode) => delegateEnd?.Invoke(nextMode);

    public void CallShutdown() => delegateShutdown?.Invoke();
}
