namespace Dravon;

/// <summary>Tells when a countdown needs a new short text, so that none is made in between.</summary>
public sealed class ShownTime
{
    long shown = -1;

    public bool Changes(TimeSpan remaining)
    {
        // A short time has two units: from an hour on, its seconds do not show.
        var seconds = (long)remaining.TotalSeconds;
        var now = remaining.TotalHours >= 1 ? seconds - seconds % 60 : seconds;
        (var before, shown) = (shown, now);
        return now != before;
    }

    public void Forget() => shown = -1;
}
