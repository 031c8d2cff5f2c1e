namespace Dravon;

/// <summary>While it is taken, no control answers. Whoever needs that takes one of their own, and gives it back.</summary>
/// <remarks>A routine takes it in a <c>using</c>, so that it is given back even if the routine is stopped.</remarks>
/// <param name="spared">Answers all the same, and so does the back key.</param>
public sealed class ControlHold(UIElement? spared = null) : IDisposable
{
    /// <summary>So long the player gets to see that something has come up by itself.</summary>
    public const float FirstMoment = 0.8f;

    static readonly HashSet<ControlHold> Taken = [];

    readonly UIElement? spared = spared;

    static ControlHold() => GameLoop.OnReset(Taken.Clear);

    public static bool Any => Taken.Count > 0;

    /// <summary>Whether that control has to wait; without one, the back key.</summary>
    public static bool Stops(UIElement? control)
    {
        foreach (var hold in Taken)
        {
            if (hold.spared == null || (control != null && control != hold.spared))
                return true;
        }

        return false;
    }

    /// <summary>
    /// For what comes up by itself: the click of its first moment was meant for what lay there before, and so are those
    /// that follow it quickly. Who clicks on and on at one place has to pause for a moment; who has moved the pointer
    /// since has seen what came up, and hardly waits.
    /// </summary>
    public static Steps ForFirstMoment(UIElement? spared = null)
    {
        using var hold = new ControlHold(spared).Take();
        var opening = HandMoment.Now;
        for (var left = FirstMoment; left > 0; left -= Clock.Delta)
        {
            if (InputManager.TouchBegan(0))
                left = MathF.Max(left, opening.IsHandThere ? FirstMoment : Input.DoubleClickSeconds);
            yield return Wait.Frame;
        }
    }

    /// <returns>Itself.</returns>
    public ControlHold Take()
    {
        Taken.Add(this);
        return this;
    }

    public void GiveBack() => Taken.Remove(this);

    void IDisposable.Dispose() => GiveBack();
}
