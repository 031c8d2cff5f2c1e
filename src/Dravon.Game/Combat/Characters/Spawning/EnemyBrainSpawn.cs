namespace Dravon;

/// <summary>Spawns guns, vehicles and other machines where it stands, if chance allows.</summary>
public sealed class EnemyBrainSpawn : EnemyBaseSpawn
{
    /// <summary>It moves there when it starts.</summary>
    public Transform? ParentTransform;

    /// <summary>Orders the weapons of a mech.</summary>
    public int SpawnIndex;

    /// <summary>People stay away from the front end's islands, where they would be as tall as the walls.</summary>
    public bool OnlyInRaids;

    protected override void OnStarted()
    {
        base.OnStarted();
        if (ParentTransform == null)
            return;

        Transform.SetParent(ParentTransform);
        (Transform.LocalPosition, Transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
    }

    protected override void CheckSpawningNewEnemy()
    {
        if (OnlyInRaids && EditorSpawnPoint)
        {
            Host.Active = false; // nobody is to wait for it
            return;
        }

        SpawnTime -= Clock.Delta;
        if (Enemy != null || SpawnTime >= 0 || RespawnCount <= 0 || !EnemyManager.Instance.CanSpawn(this))
            return;

        if (Rng.Value > SpawnChance)
        {
            RespawnCount = 0;
        }
        else if (EnemyManager.Instance.SpawnEnemy(this))
        {
            (SpawnTime, RespawnCount, HasSpawned) = (RespawnTime, RespawnCount - 1, true);
            LevelBuilder.Instance.LetTapsMeet(Enemy.Alive?.Host);
        }
    }
}
