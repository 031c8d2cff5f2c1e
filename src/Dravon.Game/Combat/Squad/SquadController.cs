namespace Dravon;

/// <summary>The player's squad in a mission.</summary>
public sealed partial class SquadController : MonoSingletonAuto<SquadController>
{
    public List<EnemyBaseController> GetSquad() => [];

    public void DestroySquad()
    {
    }

    /// <summary>The member who leads; null while there is no squad.</summary>
    public EnemyBaseController? GetActiveSquadMember() => null;

    /// <summary>The health that members can pool.</summary>
    public Health GetHealthComponent() => Host.GetOrAdd<Health>();

    /// <param name="squadBaseID">The start of the member's friendly id.</param>
    public bool IsSquadIDDead(string squadBaseID) => false;

    public bool IsSquadActive(string metaID) => GetActiveSquadMember().Alive?.MetaCard?.IID.ID == metaID;

    public bool IsSquadActiveAndSkilled(string metaID) => false;

    public bool IsSquadAliveAndSkilled(string metaID) => false;
}
