namespace Dravon;

/// <summary>A stage whose spawn nodes begin at times drawn by chance.</summary>
public sealed class ActionSceneRandomiseSpawnNodes : ActionScene
{
    public float SpawnTimeMin = 0.0001f, SpawnTimeMax = 1;

    protected override void OnCreated()
    {
        base.OnCreated();
        RandomiseSpawnTimes(SpawnTimeMin, SpawnTimeMax);
    }
}
