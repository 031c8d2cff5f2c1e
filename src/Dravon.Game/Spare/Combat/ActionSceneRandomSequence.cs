namespace Dravon;

/// <summary>A stage whose spawn nodes begin in an order and at gaps drawn by chance.</summary>
public sealed class ActionSceneRandomSequence : ActionScene
{
    public float FirstSpawnTimeMin = 0.1f, FirstSpawnTimeMax = 1;
    public float SpawnTimeMin = 0.1f, SpawnTimeMax = 1;
    public float RespawnTimeMin = 0.25f, RespawnTimeMax = 0.75f;

    /// <summary>Each time counts from the spawn before, not from the beginning.</summary>
    public bool AccumulateSpawnTime;

    public bool SetRespawnTime;

    protected override void OnCreated()
    {
        base.OnCreated();
        SeedByTheClock();
        List<ActionElement> shuffled = [];
        foreach (var element in ChildElements)
            shuffled.Insert(Rand.RandomInt(shuffled.Count + 1), element);

        var time = Rng.Range(FirstSpawnTimeMin, FirstSpawnTimeMax);
        foreach (var node in SpawnNodes(shuffled))
        {
            if (node.SpawnTimeBehaviour != CharBaseSpawn.SpawnTimeRandomBehaviour.UseSpawnTime)
            {
                node.SpawnTime = Kept(node, node.SpawnTime) + time;
                if (SetRespawnTime)
                    node.RespawnTime = Kept(node, node.RespawnTime) + Rng.Range(RespawnTimeMin, RespawnTimeMax);
                time = (AccumulateSpawnTime ? time : 0) + Rng.Range(SpawnTimeMin, SpawnTimeMax);
            }

            node.ForceCacheInitialState();
        }
    }
}
