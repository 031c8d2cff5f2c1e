namespace Dravon.Engine;

/// <summary>Holds what was destroyed until the loop sweeps it away.</summary>
static class Sweeper
{
    static readonly List<EngineObject> Doomed = [];
    static readonly PriorityQueue<EngineObject, double> Delayed = new();

    public static void Add(EngineObject what, float delay)
    {
        if (delay > 0)
        {
            Delayed.Enqueue(what, Clock.Now + delay);
        }
        else if (!what.Doomed)
        {
            what.Doomed = true;
            Doomed.Add(what);
        }
    }

    public static void Sweep()
    {
        while (Delayed.TryPeek(out var late, out var due) && Clock.Reached(Clock.Now, due))
        {
            Delayed.Dequeue();
            Add(late, 0);
        }

        // Hooks may destroy more: that goes in the same sweep.
        for (var i = 0; i < Doomed.Count; i++)
            EngineObject.DestroyNow(Doomed[i]);
        Doomed.Clear();
    }

    public static void Reset()
    {
        Doomed.Clear();
        Delayed.Clear();
    }
}
