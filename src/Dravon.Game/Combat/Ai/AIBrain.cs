namespace Dravon;

/// <summary>Decides what one character does.</summary>
public sealed partial class AIBrain : Script
{
    [Runtime] public EnemyCard? EnemyCard;

    public void OnNewCoverPoint(BuildingController building)
    {
    }
}
