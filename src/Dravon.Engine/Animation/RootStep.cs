namespace Dravon.Engine;

/// <summary>A way and a turn, in the axes of where they begin.</summary>
readonly record struct RootStep(Vector3 Way, Quaternion Turn)
{
    public static RootStep None => new(default, Quaternion.Identity);

    public static RootStep Lerp(RootStep from, RootStep to, float share) =>
        new(Vector3.Lerp(from.Way, to.Way, share), Quaternion.Lerp(from.Turn, to.Turn, share));

    public RootStep Then(RootStep next) => new(Way + Turn * next.Way, Turn * next.Turn);
}
