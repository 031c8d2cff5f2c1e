namespace Dravon;

/// <summary>Paths among which a spawn node's character may choose.</summary>
public sealed class SpawnPointRandomPath : Script
{
    /// <summary>-1 leaves it to chance.</summary>
    public int DebugForcePathSet = -1;

    public List<Transform> PathSets = [];
}
