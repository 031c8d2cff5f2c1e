namespace Dravon;

/// <summary>While this character lives, others keep coming to its side.</summary>
public sealed class AIAction_SubBoss : AIAction
{
    const int Escorts = 4;

    public bool SpawnContinous;

    ActionSceneRecycler? recycler;
    SpawnGroupController? spawnGroups;
    bool spawnContinuousActive;

    public override string ActionTokenName => "subboss";

    public override void InitialiseAction()
    {
        if (!SpawnContinous || spawnContinuousActive || OwnerBrain.SpawnNode.Alive is not EnemyProxySpawn spawn)
            return;

        recycler = OwnerBrain.GetActionScene<ActionSceneRecycler>();
        if (recycler == null)
            return;

        recycler.PushMinimumElementsActive(Escorts);
        spawnGroups = spawn.GetSpawnGroupController();
        spawnGroups.Alive?.PushLockToSpawnGroup(spawn.GetSpawnGroupEntry());
        spawnContinuousActive = true;
    }

    public override int EvaluateWeight()
    {
        if (spawnContinuousActive && OwnerBrain.IsDead)
        {
            SpawnContinous = spawnContinuousActive = false;
            spawnGroups.Alive?.PopLockToSpawnGroup();
            recycler.Alive?.PopMinimumElementsActive();
        }

        return ActionWeights.BACKGROUND;
    }

    public override string ActionStatus() => $"{BasicStatus()}Continuous Spawning {SpawnContinous}";
}
