using System.Runtime;

namespace Dravon.Bench;

/// <summary>
/// What the main thread has used, how much of it went into compiling and collecting garbage, and how many pages of memory
/// were touched for the first time.
/// </summary>
readonly record struct StepCost(double Ms, double CompilingMs, long Methods, double CollectingMs, long Bytes, long Pages)
{
    public static StepCost None => default;

    /// <summary>Nothing happened but the collection that had waited for that.</summary>
    public bool IsBreak => CollectingMs > 0 && Bytes < 16 << 10;

    public static StepCost Now() => new(
        Probe.ThreadNs() / 1e6, JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds,
        JitInfo.GetCompiledMethodCount(currentThread: true), GC.GetTotalPauseDuration().TotalMilliseconds,
        GC.GetAllocatedBytesForCurrentThread(), Probe.NewPages());

    public static StepCost operator -(StepCost a, StepCost b) => new(
        a.Ms - b.Ms, a.CompilingMs - b.CompilingMs, a.Methods - b.Methods, a.CollectingMs - b.CollectingMs,
        a.Bytes - b.Bytes, a.Pages - b.Pages);

    public override string ToString() =>
        $"{Ms,6:0.0} ms, compiling {CompilingMs,5:0.0} ({Methods,3}), collecting {CollectingMs,5:0.0}, "
        + $"{Bytes / 1024,6} kB, {Pages,5} new pages";
}
