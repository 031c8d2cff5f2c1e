namespace Dravon;

// Later: fires a member's weapons while the player holds the screen.
public sealed class ALM_SquadFire
{
    public enum SquadFireMode { Inactive, Idle, Fire }

    public SquadFireMode Mode => SquadFireMode.Inactive;

    public float TimeSinceLastFire => 0;
}

public sealed partial class AIBrain
{
    // Later: the first action in the background whose mode is the squad's fire.
    public ALM_SquadFire? GetSquadFireALM() => null;
}
