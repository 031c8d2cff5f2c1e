using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>Turns "finger n is here, down or up" into touch records whose every phase lasts a whole step.</summary>
sealed class Fingers
{
    readonly List<Touch> touches = new(10);
    readonly List<Touch> shown = new(10);

    // Fingers that came down on a question or the text line, or lost their touch to a question. The game hears no more
    // of them.
    readonly HashSet<int> taken = [];
    float seconds;

    public ReadOnlySpan<Touch> Touches => CollectionsMarshal.AsSpan(touches);

    /// <summary>Those that are the game's.</summary>
    public ReadOnlySpan<Touch> Shown => CollectionsMarshal.AsSpan(shown);

    public void BeginStep(float stepSeconds)
    {
        seconds = stepSeconds;
        touches.RemoveAll(static touch => touch.Phase >= TouchPhase.Ended);
        foreach (ref var touch in CollectionsMarshal.AsSpan(touches))
            touch = touch with { Moved = default, Seconds = seconds, Phase = TouchPhase.Stationary };
    }

    /// <summary>It came down or went up in this step.</summary>
    public bool JustChanged(int finger) =>
        IndexOf(finger) is >= 0 and var at && touches[at].Phase is not (TouchPhase.Moved or TouchPhase.Stationary);

    /// <returns>False if that has to wait for the next step.</returns>
    public bool Set(int finger, Vector2 position, bool down, float pressure)
    {
        if (JustChanged(finger))
            return false;

        var at = IndexOf(finger);
        if (at < 0)
        {
            if (down)
                touches.Add(new(finger, position, default, seconds, TouchPhase.Began, pressure, 1));
            return true;
        }

        ref var touch = ref CollectionsMarshal.AsSpan(touches)[at];
        touch.Moved += position - touch.Position;
        touch.Position = position;
        if (down)
        {
            touch.Pressure = pressure;
            touch.Phase = touch.Moved == default ? TouchPhase.Stationary : TouchPhase.Moved;
        }
        else
        {
            touch.Phase = TouchPhase.Ended;
        }

        return true;
    }

    /// <returns>False if a touch has only just begun and must be seen first.</returns>
    public bool CancelAll()
    {
        if (touches.Exists(static touch => touch.Phase == TouchPhase.Began))
            return false;

        foreach (ref var touch in CollectionsMarshal.AsSpan(touches))
        {
            if (touch.Phase != TouchPhase.Ended)
                touch.Phase = TouchPhase.Canceled;
        }

        return true;
    }

    /// <param name="asking">A question is open: the game's touches are cancelled and new ones are not shown.</param>
    /// <param name="covered">What begins here is not the game's either.</param>
    public void EndStep(bool asking, Func<Vector2, bool> covered)
    {
        shown.Clear();
        foreach (var touch in touches)
        {
            var hidden = touch.Phase == TouchPhase.Began && (asking || covered(touch.Position));
            if (!hidden && !taken.Contains(touch.Finger))
                shown.Add(asking ? touch with { Phase = TouchPhase.Canceled } : touch);

            if (touch.Phase >= TouchPhase.Ended)
                taken.Remove(touch.Finger);
            else if (asking || hidden)
                taken.Add(touch.Finger);
        }
    }

    public void Clear()
    {
        touches.Clear();
        shown.Clear();
        taken.Clear();
    }

    int IndexOf(int finger)
    {
        for (var i = 0; i < touches.Count; i++)
        {
            if (touches[i].Finger == finger)
                return i;
        }

        return -1;
    }
}
