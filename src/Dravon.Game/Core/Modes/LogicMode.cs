namespace Dravon;

/// <summary>A mode written as a class: override what it needs.</summary>
public class LogicMode : LogicModeBase
{
    public LogicMode() => AssignDelegates(Begin, Update, End, Change, LateUpdate, Shutdown);

    public virtual void Begin(int previousMode)
    {
    }

    public virtual void Update()
    {
    }

    public virtual void End(int nextMode)
    {
    }

    public virtual void LateUpdate()
    {
    }

    /// <returns>False forbids the switch.</returns>
    public virtual bool Change(int nextMode) => true;

    /// <summary>The owner is torn down. Every registered mode hears of it, not only the current one.</summary>
    public virtual void Shutdown()
    {
    }
}
