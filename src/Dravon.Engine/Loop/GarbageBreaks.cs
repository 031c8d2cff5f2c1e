using System.Diagnostics;
using System.Runtime;

namespace Dravon.Engine;

/// <summary>
/// Keeps the garbage collector out of the steps in which a screen opens. It gets its turn once the player has let go
/// and nothing new is being made.
/// </summary>
static class GarbageBreaks
{
    /// <summary>More than any screen needs. Whoever needs more still gets it, with the usual interruptions.</summary>
    const long Room = 48 << 20;

    const long WorthABreak = 4 << 20, Calm = 16 << 10;
    const int CalmSteps = Clock.Rate / 2;

    /// <summary>The collector may see no need to do what it is asked, and nobody waits for that longer.</summary>
    const float LongestWait = 1;

    static long allocated, allocatedAtBreak;
    static int calmSteps;

    static long LastFullCollection => Math.Max(
        GC.GetGCMemoryInfo(GCKind.Background).Index, GC.GetGCMemoryInfo(GCKind.FullBlocking).Index);

    /// <summary>Everything is collected beside the game. It may take a tenth of a second.</summary>
    /// <returns>Holds until that is done.</returns>
    public static Wait CollectAll()
    {
        if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion)
            GC.EndNoGCRegion();

        var (before, start) = (LastFullCollection, Stopwatch.GetTimestamp());
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        return Wait.While(() =>
            LastFullCollection == before && Stopwatch.GetElapsedTime(start).TotalSeconds < LongestWait);
    }

    public static void Step()
    {
        var before = allocated;
        allocated = GC.GetAllocatedBytesForCurrentThread();
        calmSteps = allocated - before > Calm || Input.IdleSeconds == 0 ? 0 : calmSteps + 1;
        if (calmSteps < CalmSteps || allocated - allocatedAtBreak < WorthABreak)
            return;

        // A collection that somebody has asked for ends the region too.
        if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion)
            GC.EndNoGCRegion();

        // If it grows into a full one, that runs beside the game.
        GC.Collect(generation: 1, GCCollectionMode.Forced, blocking: false);
        GC.TryStartNoGCRegion(Room, disallowFullBlockingGC: true);
        allocatedAtBreak = allocated;
    }
}
