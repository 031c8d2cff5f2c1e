using System.Diagnostics;
using System.Runtime;

namespace Dravon.Engine;

/// <summary>
/// Keeps the garbage collector out of the steps in which a screen opens. It gets its turn once the player has let go
/// and nothing new is being made.
/// </summary>
static class GarbageBreaks
{
    /// <summary>
    /// More than most screens need. Whoever needs more still gets it, with the usual interruptions. It is reserved anew
    /// after each break: of a larger room the system would have taken back most, and fresh pages make slow steps.
    /// </summary>
    const long Room = 16 << 20;

    const long WorthABreak = 2 << 20, Calm = 16 << 10;
    const int CalmSteps = Clock.Rate / 2;

    /// <summary>The collector may see no need to do what it is asked, and nobody waits for that longer.</summary>
    const float LongestWait = 1;

    static long allocated, allocatedAtBreak;
    static int calmSteps, fullWhenHeldOff;
    static bool heldOff;

    /// <summary>Holds while a full collection runs beside the game. No other can be held off before it has ended.</summary>
    static Wait? fullCollection;

    /// <summary>Enough is left for a screen to open. If not, it comes back with the next break.</summary>
    public static bool HasRoom => allocated - allocatedAtBreak < Room / 2;

    static long LastFullCollection => Math.Max(
        GC.GetGCMemoryInfo(GCKind.Background).Index, GC.GetGCMemoryInfo(GCKind.FullBlocking).Index);

    /// <summary>Everything is collected beside the game. It may take a tenth of a second.</summary>
    /// <returns>Holds until that is done.</returns>
    public static Wait CollectAll()
    {
        var done = FullCollection();
        Collect(GC.MaxGeneration);
        return fullCollection = done;
    }

    public static void Step()
    {
        var before = allocated;
        allocated = GC.GetAllocatedBytesForCurrentThread();
        calmSteps = allocated - before > Calm || Input.IdleSeconds == 0 ? 0 : calmSteps + 1;
        if (fullCollection != null)
        {
            if (!fullCollection.Holds)
                HoldOff();
            return;
        }

        // An island that loads uses up the room. The collection that follows makes a new one.
        if (heldOff && GCSettings.LatencyMode != GCLatencyMode.NoGCRegion)
        {
            if (GC.CollectionCount(GC.MaxGeneration) != fullWhenHeldOff)
            {
                fullCollection = FullCollection(); // that one is full, and still runs
                return;
            }

            HoldOff();
        }

        if (calmSteps < CalmSteps || allocated - allocatedAtBreak < WorthABreak)
            return;

        var (small, full, done) = (GC.CollectionCount(1), GC.CollectionCount(GC.MaxGeneration), FullCollection());
        Collect(generation: 1);
        if (GC.CollectionCount(1) > small && GC.CollectionCount(GC.MaxGeneration) == full)
            HoldOff();
        else
            fullCollection = done; // it has grown into a full one, or one was running already
    }

    static void Collect(int generation)
    {
        // A collection that somebody has asked for ends the region too.
        if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion)
            GC.EndNoGCRegion();
        GC.Collect(generation, GCCollectionMode.Forced, blocking: false);
        allocatedAtBreak = allocated;
    }

    /// <summary>Until the next break, or until the room is used up.</summary>
    static void HoldOff()
    {
        fullCollection = null;
        heldOff = GC.TryStartNoGCRegion(Room, disallowFullBlockingGC: true);
        fullWhenHeldOff = GC.CollectionCount(GC.MaxGeneration);
    }

    /// <returns>Holds until one more has ended.</returns>
    static Wait FullCollection()
    {
        var (before, start) = (LastFullCollection, Stopwatch.GetTimestamp());
        return Wait.While(() =>
            LastFullCollection == before && Stopwatch.GetElapsedTime(start).TotalSeconds < LongestWait);
    }
}
