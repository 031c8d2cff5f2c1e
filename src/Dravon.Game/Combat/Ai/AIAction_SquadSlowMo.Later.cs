namespace Dravon;

/// <summary>Slows the game while no finger steers the squad.</summary>
public static class AIAction_SquadSlowMo
{
    // Later: whether the player has touched the screen at this cover point.
    public static bool PressedThisCoverPoint => false;
}
