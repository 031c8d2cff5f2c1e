namespace Dravon;

public sealed partial class MissionManager
{
    // Later: ends the time that is left for the boss.
    public void ForceBossTimeLimitUp()
    {
    }
}
