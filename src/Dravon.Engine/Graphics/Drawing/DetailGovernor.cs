namespace Dravon.Engine;

/// <summary>
/// Takes the world's picture down a rung when this machine is too slow for it, and up again when it is not.
/// </summary>
sealed class DetailGovernor
{
    // Verdicts count pictures instead of adding times, so that the stall of a load decides nothing.
    const int PicturesPerVerdict = 10, LeastPatience = 12;
    const double SlowSeconds = 1 / 32.0, FastSeconds = 1 / 70.0;
    const string RungKey = "Picture_Rung";

    int pictures, slow, fast, fastVerdicts, wanted;
    double quickest = double.MaxValue;

    // Each climb that is soon taken back doubles the patience before the next, so the picture does not flicker between
    // two rungs. One that has held costs nothing: something else will have slowed the machine down.
    int verdictsToClimb = LeastPatience, verdictsSinceClimb = LeastPatience;

    /// <summary>Begins where the last run ended: a machine is seldom faster the next day.</summary>
    public DetailGovernor() => Quality.Rung = wanted = Math.Clamp(Prefs.GetInt(RungKey), 0, Quality.Ladder.Length - 1);

    /// <param name="seconds">What a picture of the world took, with its steps.</param>
    /// <param name="monitor">
    /// That includes waiting for a monitor that shows each picture for so long: room to spare is not to be seen, and a
    /// slow monitor is no slow machine. Null if nobody waited.
    /// </param>
    public void Note(double seconds, double? monitor)
    {
        if (wanted != Quality.Rung)
        {
            ChangeWhenReady();
            return;
        }

        var inTime = Math.Max(monitor ?? 0, Pacer.StepSeconds) * 1.1;
        var late = Math.Max(SlowSeconds, inTime);
        slow += seconds > late ? 1 : 0;
        fast += seconds < (monitor != null ? inTime : FastSeconds) ? 1 : 0;
        quickest = Math.Min(quickest, seconds);
        if (++pictures < PicturesPerVerdict)
            return;

        verdictsSinceClimb++;
        fastVerdicts = fast >= pictures * 0.9 ? fastVerdicts + 1 : 0;
        if (slow > pictures * 0.6 && Quality.Rung < Quality.Ladder.Length - 1)
        {
            // A rung saves about a third.
            wanted = Math.Min(wanted + (quickest > late * 2 ? 2 : 1), Quality.Ladder.Length - 1);
            verdictsToClimb = verdictsSinceClimb < verdictsToClimb ? verdictsToClimb * 2 : LeastPatience;
        }
        else if (fastVerdicts >= verdictsToClimb && Quality.Rung > 0)
        {
            wanted--;
            fastVerdicts = verdictsSinceClimb = 0;
        }

        (pictures, slow, fast, quickest) = (0, 0, 0, double.MaxValue);
        if (wanted != Quality.Rung)
            ChangeWhenReady();
    }

    /// <summary>Each rung has its own kind of picture, for which drivers compile all of the world's shaders anew.</summary>
    void ChangeWhenReady()
    {
        if (Screen.Current?.PrepareWorldFor(Quality.Ladder[wanted]) == false)
            return;

        Quality.Rung = wanted;
        Prefs.Set(RungKey, wanted);
    }
}
