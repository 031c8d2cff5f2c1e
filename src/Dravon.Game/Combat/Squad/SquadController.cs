namespace Dravon;

/// <summary>The player's squad in a mission.</summary>
public sealed class SquadController : MonoSingletonAuto<SquadController>
{
    public List<EnemyBaseController> GetSquad() => [];

    public void DestroySquad()
    {
    }
}
