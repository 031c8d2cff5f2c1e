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
    /// Two of the largest screens, which take 18 MB. Whoever needs more still gets it, with the usual interruptions. It
    /// is reserved anew after each break.
    /// </summary>
    const long Room = 32 << 20;

    const long WorthABreak = 2 << 20, Calm = 16 << 10;

    /// <summary>The shorter pause will do when little room is left, or none is reserved.</summary>
    const int CalmSteps = Clock.Rate / 2, FewCalmSteps = Clock.Rate / 10;

    /// <summary>The collector may see no need to do what it is asked, and nobody waits for that longer.</summary>
    const float LongestWait = 1;

    static long allocated, used, reservedAt;
    static int calmSteps, fullWhenHeldOff;
    static bool heldOff;

    /// <summary>
    /// Set while no room is reserved. It holds while a full collection runs beside the game, since no other can be held
    /// off before that has ended.
    /// </summary>
    static Wait? fullCollection;

    /// <summary>Enough is left for a screen to open. If not, it comes back with the next break.</summary>
    public static bool HasRoom => used - reservedAt < Room / 2;

    static long LastFullCollection => Math.Max(
        GC.GetGCMemoryInfo(GCKind.Background).Index, GC.GetGCMemoryInfo(GCKind.FullBlocking).Index);

    /// <summary>Everything is collected beside the game. It may take a tenth of a second.</summary>
    /// <returns>Holds until that is done.</returns>
    public static Wait CollectAll()
    {
        var done = FullCollection();

        // What was loaded moves twice until it is old. The player had better wait for that than watch it.
        for (var moves = 0; moves < GC.MaxGeneration && GameLoop.Hurried; moves++)
            Collect(generation: 1);
        Collect(GC.MaxGeneration);
        return fullCollection = done;
    }

    public static void Step()
    {
        var before = allocated;
        allocated = GC.GetAllocatedBytesForCurrentThread();
        used = GC.GetTotalAllocatedBytes(); // the server and whoever reads ahead take from the same room
        calmSteps = allocated - before > Calm || Input.IdleSeconds == 0 ? 0 : calmSteps + 1;
        if (fullCollection != null)
        {
            // Reserving takes as long as a small collection. Only who waits for a level needs the room at once.
            if (!fullCollection.Holds && (calmSteps >= FewCalmSteps || GameLoop.Hurried))
                HoldOff();
            return;
        }

        if (heldOff && GCSettings.LatencyMode != GCLatencyMode.NoGCRegion)
        {
            // The room is used up. If the collection that followed is a full one, it still runs.
            fullCollection = GC.CollectionCount(GC.MaxGeneration) != fullWhenHeldOff ? FullCollection() : Wait.Frame;
            return;
        }

        if (calmSteps < (HasRoom ? CalmSteps : FewCalmSteps) || used - reservedAt < WorthABreak)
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
    }

    /// <summary>Until the next break, or until the room is used up.</summary>
    static void HoldOff()
    {
        (fullCollection, reservedAt) = (null, used);
        heldOff = GC.TryStartNoGCRegion(Room, disallowFullBlockingGC: true);
        fullWhenHeldOff = GC.CollectionCount(GC.MaxGeneration);
        DriverMemory.Reserve();
    }

    /// <returns>Holds until one more has ended.</returns>
    static Wait FullCollection()
    {
        var (before, start) = (LastFullCollection, Stopwatch.GetTimestamp());
        return Wait.While(() =>
            LastFullCollection == before && Stopwatch.GetElapsedTime(start).TotalSeconds < LongestWait);
    }
}
