namespace Dravon;

public sealed partial class SquadSkillManager
{
    /// <summary>The player has asked for a reload; the active member's reload action takes it up.</summary>
    [Runtime] public bool ManualReloadRequested;
}
