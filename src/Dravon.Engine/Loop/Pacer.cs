namespace Dravon.Engine;

/// <summary>
/// Tells by the clock how many steps are due, so that there are sixty a second however slow pictures are.
/// </summary>
sealed class Pacer(double start)
{
    public const double StepSeconds = 1.0 / Clock.Rate;

    const int MostSteps = 4;

    // Enough to follow a monitor that is two beats a second off.
    const double PullOfTheMonitor = 0.07;

    double next = start;

    /// <param name="monitorBeat">The monitor holds the loop back, so each of its beats gets one step.</param>
    /// <returns>Seconds until the next step is due; 0 or less if it is.</returns>
    public double TimeLeft(double now, bool monitorBeat) => next - now - (monitorBeat ? StepSeconds / 2 : 0);

    /// <summary>Takes the steps that are due. After a long gap that is one step of the whole gap.</summary>
    public (int Steps, float Seconds) Take(double now, bool monitorBeat)
    {
        var late = now - next;
        var steps = Math.Max((int)(late / StepSeconds + (monitorBeat ? 1.25 : 1)), 1);
        if (steps > MostSteps)
        {
            next = now + StepSeconds;
            return (1, (float)(late + StepSeconds));
        }

        next += steps * StepSeconds + (monitorBeat && steps == 1 ? late * PullOfTheMonitor : 0);
        return (steps, 1f / Clock.Rate);
    }
}
