using static Dravon.LogicModeBase;

namespace Dravon;

/// <summary>A state machine whose modes are known by number. Its owner steps it.</summary>
/// <remarks>
/// A switch runs to its end inside the call and answers whether it happened. Handlers may switch again.
/// </remarks>
public class LogicControllerBase
{
    readonly OrderedDictionary<int, LogicModeBase> logicModes = [];
    LogicModeBase? currentLogicMode;

    /// <summary>Whether ordinary and forced switches broadcast a <see cref="LogicModeChangedEvent"/>.</summary>
    public bool RaiseEvents { get; set; }

    public int CurrentMode { get; private set; } = NoMode;

    /// <summary>Forced switches do not change it.</summary>
    public int PreviousMode { get; private set; } = NoMode;

    public bool RegisterLogicMode(
        int id, BeginDelegate? begin, UpdateDelegate? update, EndDelegate? end = null, ChangeDelegate? change = null) =>
        RegisterLogicMode(id, new LogicModeBase(begin, update, end, change));

    /// <returns>False if the id is taken; the first mode stays.</returns>
    public bool RegisterLogicMode(int id, LogicModeBase mode)
    {
        if (logicModes.ContainsKey(id))
            return false;

        Enter(id, mode);
        return true;
    }

    public bool ReplaceLogicMode(
        int id, BeginDelegate? begin, UpdateDelegate? update, EndDelegate? end = null, ChangeDelegate? change = null) =>
        ReplaceLogicMode(id, new LogicModeBase(begin, update, end, change));

    /// <summary>If the replaced mode is the current one, it goes on until the next switch.</summary>
    public bool ReplaceLogicMode(int id, LogicModeBase mode)
    {
        if (RawLogicMode(id) is not { } old)
            return false;

        old.OnDeregister();
        Enter(id, mode);
        return true;
    }

    /// <summary>If the removed mode is the current one, it goes on until the next switch.</summary>
    public bool DeRegisterLogicMode(int id)
    {
        RawLogicMode(id)?.OnDeregister();
        return logicModes.Remove(id);
    }

    public int GetLogicMode() => CurrentMode;

    public LogicModeBase? RawLogicMode() => currentLogicMode;

    public LogicModeBase? RawLogicMode(int id) => logicModes.TryGetValue(id, out var mode) ? mode : null;

    /// <summary>The first mode of exactly this class; one of a derived class does not count.</summary>
    public LogicModeBase? RawLogicMode(Type type)
    {
        foreach (var (_, mode) in logicModes)
        {
            if (mode.GetType() == type)
                return mode;
        }

        return null;
    }

    public float LogicModeTime() => currentLogicMode?.ModeTime ?? 0;

    public bool LogicModeTimeElapsed(float duration) => duration <= LogicModeTime();

    /// <summary>The ordinary switch: the current mode is asked and may refuse.</summary>
    public bool SetLogicMode(int newMode)
    {
        if (!CanSwitchTo(newMode) || !AskAndEnd(newMode))
            return false;

        (PreviousMode, CurrentMode) = (CurrentMode, newMode);
        Announce(PreviousMode, newMode);
        BeginCurrent(PreviousMode);
        return true;
    }

    /// <summary>As <see cref="SetLogicMode"/>, but silent, and the current mode may be entered anew.</summary>
    public bool ChangeLogicMode(int newMode, bool canChangeToSameMode)
    {
        var allowed = canChangeToSameMode ? logicModes.ContainsKey(newMode) : CanSwitchTo(newMode);
        if (!allowed || !AskAndEnd(newMode))
            return false;

        (PreviousMode, CurrentMode) = (CurrentMode, newMode);
        BeginCurrent(PreviousMode);
        return true;
    }

    /// <summary>Switches without asking the current mode.</summary>
    public bool ForceLogicMode(int newMode)
    {
        if (!CanSwitchTo(newMode))
            return false;

        var oldMode = CurrentMode;
        currentLogicMode?.CallEnd(newMode);
        CurrentMode = newMode;
        Announce(oldMode, newMode);
        BeginCurrent(oldMode);
        return true;
    }

    /// <summary>A silent forced switch whose new mode is told that it comes from another one.</summary>
    public bool ForceLogicMode_Alias(int newMode, int aliasPreviousMode)
    {
        if (!CanSwitchTo(newMode))
            return false;

        currentLogicMode?.CallEnd(newMode);
        CurrentMode = newMode;
        BeginCurrent(aliasPreviousMode);
        return true;
    }

    /// <summary>Leaves the current mode, if it agrees, without entering another.</summary>
    public bool SetNoMode()
    {
        if (CurrentMode == NoMode || !AskAndEnd(NoMode))
            return false;

        CurrentMode = NoMode;
        currentLogicMode = null;
        return true;
    }

    /// <summary>Ends the current mode and begins it again.</summary>
    public void ResetLogicMode()
    {
        currentLogicMode?.CallEnd(CurrentMode);
        RestartLogicMode();
    }

    /// <summary>Begins the current mode again without ending it.</summary>
    public void RestartLogicMode() => currentLogicMode?.CallBegin(CurrentMode);

    public void UpdateController() => currentLogicMode?.CallUpdate();

    public void LateUpdateController() => currentLogicMode?.CallLateUpdate();

    /// <summary>Tells all modes and stops stepping. <see cref="CurrentMode"/> keeps its value.</summary>
    public void Shutdown()
    {
        foreach (var mode in logicModes.Values.ToArray())
            mode.CallShutdown();
        currentLogicMode = null;
    }

    void Enter(int id, LogicModeBase mode)
    {
        mode.OnRegister();
        mode.ModeID = id;
        logicModes[id] = mode;
    }

    bool CanSwitchTo(int newMode) => newMode != CurrentMode && logicModes.ContainsKey(newMode);

    bool AskAndEnd(int newMode)
    {
        if (currentLogicMode?.CallCanChange(newMode) == false)
            return false;

        currentLogicMode?.CallEnd(newMode);
        return true;
    }

    void Announce(int oldMode, int newMode)
    {
        if (RaiseEvents)
            new LogicModeChangedEvent(oldMode, newMode).BroadcastFrom(this);
    }

    void BeginCurrent(int previousMode)
    {
        currentLogicMode = RawLogicMode(CurrentMode);
        currentLogicMode?.CallBegin(previousMode);
    }
}
