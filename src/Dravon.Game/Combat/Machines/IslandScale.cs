namespace Dravon;

/// <summary>Lets the body of a machine grow with the island, as buildings do. It sits below the brain, which keeps its size.</summary>
public sealed class IslandScale : Script
{
    /// <summary>The share of the island's growth that it takes: at full size a gun would not fit into the picture.</summary>
    public float Share = 1;

    protected override void OnCreated() => Transform.LocalScale *= Maths.Lerp(1, LevelBuilder.Instance.IslandScalar(), Share);
}
