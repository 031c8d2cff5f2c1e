namespace Dravon;

/// <summary>Tells of a switch of modes, after the old one has ended and before the new one begins.</summary>
public sealed class LogicModeChangedEvent(int oldMode, int newMode) : EventBase(ID)
{
    public const string ID = "SYS/LogicModeChanged";

    public int OldMode => oldMode;

    public int NewMode => newMode;
}
