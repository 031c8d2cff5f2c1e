namespace Dravon;

/// <summary>A value and its synced copy: hit points, the rounds in a clip, a mission's cash.</summary>
public sealed class CA(float value, float copy)
{
    float va = value;
    float vs = copy;

    /// <summary>Never below 0.</summary>
    public float Val => MathF.Max(va, 0);

    public float Valraw => va;

    public float Syncval => vs;

    public void Set(float value, float copy) => (va, vs) = (value, copy);
}
