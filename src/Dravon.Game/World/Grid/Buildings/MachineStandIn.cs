namespace Dravon;

/// <summary>
/// The gun that is part of a building's model. It gives way when the one that can shoot has been spawned.
/// </summary>
public sealed class MachineStandIn : Script
{
    EnemyBrainSpawn? spawner;

    protected override void OnStarted()
    {
        spawner = Host.Above<BuildingController>().Alive?.Host.Below<EnemyBrainSpawn>();
        Enabled = spawner != null;
    }

    protected override void OnLateStep()
    {
        if (spawner.Alive is { HasSpawned: true })
            Host.Active = false;
    }
}
