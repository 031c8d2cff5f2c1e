namespace Dravon;

/// <summary>A character that fights, on either side.</summary>
public partial class EnemyBaseController : Script
{
    [Runtime] public AIBrain? AiBrain;
}
