namespace Dravon;

/// <summary>The behaviours that brains are built from.</summary>
public sealed class AIBrainManager : MonoSingletonAuto<AIBrainManager>
{
    public int EnumerateData() => 2;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestDataFile2("AIBehaviour.JSON", _ => { });
        ServerDataManager.Instance.RequestDataFile2("ProjectilePatterns.JSON", _ => { });
    }

    public HashSet<AIBrain> BrainList { get; } = [];
}
