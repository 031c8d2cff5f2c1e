namespace Dravon.Engine;

/// <summary>
/// How far a joint may turn one way, in degrees. Limits are hard: the other two values are only kept.
/// </summary>
public record struct JointLimit(float Limit, float Bounciness = 0, float ContactDistance = 0)
{
    /// <summary>In content a limit is just its angle.</summary>
    public static JointLimit Parse(string text) => new(NumberList.Parse(text, 1)[0]);
}
