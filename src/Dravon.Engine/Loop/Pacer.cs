namespace Dravon.Engine;

/// <summary>
/// Tells by the clock how many steps are due, so that there are sixty a second however slow pictures are.
/// </summary>
sealed class Pacer(double start)
{
    public const double StepSeconds = 1.0 / Clock.Rate;

    const int MostSteps = 4;

    /// <summary>Slower pictures than this are no play. Such a gap is a stall, and only one step makes up for it.</summary>
    const double LongestShared = 0.3;

    // Enough to follow a monitor that is two beats a second off.
    const double PullOfTheMonitor = 0.07;

    double next = start;

    /// <param name="monitorBeat">The monitor holds the loop back, so each of its beats gets one step.</param>
    /// <returns>Seconds until the next step is due; 0 or less if it is.</returns>
    public double TimeLeft(double now, bool monitorBeat) => next - now - (monitorBeat ? StepSeconds / 2 : 0);

    /// <summary>
    /// Takes the steps that are due. Where pictures are too slow for that, a few longer ones share the time, so that a
    /// fight stays the same.
    /// </summary>
    public (int Steps, float Seconds) Take(double now, bool monitorBeat)
    {
        var late = now - next;
        var steps = Math.Max((int)(late / StepSeconds + (monitorBeat ? 1.25 : 1)), 1);
        if (steps > MostSteps)
        {
            next = now + StepSeconds;
            var gap = late + StepSeconds;
            return gap > LongestShared ? (1, (float)gap) : (MostSteps, (float)(gap / MostSteps));
        }

        next += steps * StepSeconds + (monitorBeat && steps == 1 ? late * PullOfTheMonitor : 0);
        return (steps, 1f / Clock.Rate);
    }
}
