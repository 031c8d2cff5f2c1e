namespace Dravon;

/// <summary>A counting stage whose spawn nodes begin at times drawn by chance.</summary>
public sealed class ActionSceneSpawnNodeRandomiser : ActionSceneRandomiser
{
    public float SpawnTimeMin = 0.0001f, SpawnTimeMax = 1;

    protected override void OnCreated()
    {
        base.OnCreated();
        RandomiseSpawnTimes(SpawnTimeMin, SpawnTimeMax);
    }

    public override void EnableScene()
    {
        Host.Active = true;
        EnableChildScene(0);
    }
}
