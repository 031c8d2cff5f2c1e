namespace Dravon;

/// <summary>Enemies that stand close enough together to be aimed at as one.</summary>
public sealed partial class EnemyTargetGroup
{
    public int GroupTargetID;
    public Vector3 GroupTargetPos;
    public float GroupTargetRadius;
}
