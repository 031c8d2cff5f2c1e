namespace Dravon;

/// <summary>While it is taken, no control answers. Whoever needs that takes one of their own, and gives it back.</summary>
/// <remarks>A routine takes it in a <c>using</c>, so that it is given back even if the routine is stopped.</remarks>
public sealed class ControlHold : IDisposable
{
    /// <summary>So long the player gets to see that something has come up by itself.</summary>
    public const float FirstMoment = 0.8f;

    static readonly HashSet<ControlHold> Taken = [];

    static ControlHold() => GameLoop.OnReset(Taken.Clear);

    public static bool Any => Taken.Count > 0;

    /// <summary>
    /// For what comes up by itself: the click of its first moment was meant for what lay there before, and so are those
    /// that follow it quickly.
    /// </summary>
    public static Steps ForFirstMoment()
    {
        using var hold = new ControlHold().Take();
        for (var left = FirstMoment; left > 0; left = PassMoment(left))
            yield return Wait.Frame;
    }

    /// <returns>What a step leaves of a first moment. It outlasts the second half of a double click.</returns>
    public static float PassMoment(float left) =>
        (InputManager.TouchBegan(0) ? MathF.Max(left, UIRoot.DoubleClickSeconds) : left) - Clock.Delta;

    /// <returns>Itself.</returns>
    public ControlHold Take()
    {
        Taken.Add(this);
        return this;
    }

    public void GiveBack() => Taken.Remove(this);

    void IDisposable.Dispose() => GiveBack();
}
