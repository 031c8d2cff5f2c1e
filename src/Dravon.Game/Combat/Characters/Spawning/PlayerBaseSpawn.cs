namespace Dravon;

/// <summary>Spawns one member of the squad.</summary>
public sealed partial class PlayerBaseSpawn : EnemyBaseSpawn
{
    public RouteHandler.ReservationId InitialReservationId;
}
