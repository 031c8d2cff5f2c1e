namespace Dravon;

// Later: an element of the HUD with the switches for trying out fights.
public sealed class HUD_DebugOptions : Script
{
    public bool InfiniteKillCoverPoint = true;

    public static HUD_DebugOptions? Instance => null;
}
