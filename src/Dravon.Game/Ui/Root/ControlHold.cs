namespace Dravon;

/// <summary>While it is taken, no control answers. Whoever needs that takes one of their own, and gives it back.</summary>
/// <remarks>A routine takes it in a <c>using</c>, so that it is given back even if the routine is stopped.</remarks>
public sealed class ControlHold : IDisposable
{
    static readonly HashSet<ControlHold> Taken = [];

    static ControlHold() => GameLoop.OnReset(Taken.Clear);

    public static bool Any => Taken.Count > 0;

    /// <returns>Itself.</returns>
    public ControlHold Take()
    {
        Taken.Add(this);
        return this;
    }

    public void GiveBack() => Taken.Remove(this);

    void IDisposable.Dispose() => GiveBack();
}
