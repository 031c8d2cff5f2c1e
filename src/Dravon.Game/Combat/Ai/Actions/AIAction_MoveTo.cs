namespace Dravon;

/// <summary>Walks a character to its brain's stand position.</summary>
public class AIAction_MoveTo : AIAction
{
    public enum MovementMode
    {
        Cower = -1,
        Idle,
        StartStop,
        Walk,
        Run,
    }
}
