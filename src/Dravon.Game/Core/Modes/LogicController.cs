/*
 * Lets a scene component own a state machine by passing its calls to one LogicControllerBase,
 * which holds the modes and the current state. OnStep updates the current mode. A mode must be
 * registered before SetLogicMode can enter it, and until one is entered stepping does nothing.
 */
using static Dravon.LogicModeBase;

namespace Dravon;

/// <summary>A component that is a state machine and steps itself.</summary>
public class LogicController : Script
{
    readonly LogicControllerBase logicController = new();

    public bool RegisterLogicMode(
        int id, BeginDelegate? begin, UpdateDelegate? update, EndDelegate? end = null, ChangeDelegate? change = null) =>
        logicController.RegisterLogicMode(id, begin, update, end, change);

    public bool RegisterLogicMode(int id, LogicModeBase mode) => logicController.RegisterLogicMode(id, mode);

    public bool ReplaceLogicMode(
        int id, BeginDelegate? begin, UpdateDelegate? update, EndDelegate? end = null, ChangeDelegate? change = null) =>
        logicController.ReplaceLogicMode(id, begin, update, end, change);

    public bool ReplaceLogicMode(int id, LogicModeBase mode) => logicController.ReplaceLogicMode(id, mode);

    public bool DeRegisterLogicMode(int id) => logicController.DeRegisterLogicMode(id);

    public int GetLogicMode() => logicController.CurrentMode;

    /// <summary>
    /// False, with the mode unchanged, if the id is unregistered or already current, or if the
    /// current mode refuses.
    /// </summary>
    public bool SetLogicMode(int newMode) => logicController.SetLogicMode(newMode);

    public void ResetLogicMode() => logicController.ResetLogicMode();

    public void RestartLogicMode() => logicController.RestartLogicMode();

    public float LogicModeTime() => logicController.LogicModeTime();

    /// <summary>
    /// Reaching the duration exactly counts as elapsed; with no mode the time is 0.
    /// </summary>
    public bool LogicModeTimeElapsed(float duration) => logicController.LogicModeTimeElapsed(duration);

    public void SetRaiseEvents(bool raiseEvents) => logicController.RaiseEvents = raiseEvents;

    protected override void OnStep() => logicController.UpdateController();
}
