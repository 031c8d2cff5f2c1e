using System.Runtime;

namespace Dravon.Bench;

/// <summary>
/// Tells on standard error what each phase of a start took: by the clock, and of that the main thread's processor time
/// and the part of it that went to compiling.
/// </summary>
sealed class BootPhases
{
    static readonly string[] LevelEvents = ["OnLevelLoadBegin", "OnSceneReady", "OnLevelLoadFinalised", "OnLevelAwake"];

    string phase = "First picture", noted = "";
    (double Clock, double Thread, double Compiling) began;

    public BootPhases()
    {
        foreach (var name in LevelEvents)
            EventManager.AddListener(name, (_, _) => Begin(name));
    }

    public void Step()
    {
        var notes = Log.Notes.ToDictionary();
        if ($"{notes.GetValueOrDefault("stage")} {notes.GetValueOrDefault("phase")}" is var now && now != noted)
            Begin(noted = now);
    }

    public void End() => Begin("");

    void Begin(string next)
    {
        var now = (Clock: Probe.SinceStart(), Thread: Probe.ThreadNs() / 1e6,
            Compiling: JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds);
        Console.Error.WriteLine($"{now.Clock - began.Clock,6:0} ms, {now.Thread - began.Thread,5:0} busy, "
            + $"{now.Compiling - began.Compiling,4:0} compiling: {phase}");
        (phase, began) = (next, now);
    }
}
