namespace QOR;

/// <summary>
/// Gives the span of the thread on its object a meaning. An object without a thread gets one of this span.
/// </summary>
public abstract class TimelineMarker : Script
{
    public float From;

    /// <summary>Without one, the timeline's end.</summary>
    public float? To;

    /// <summary>The component of that class on the marker's object, if there is one.</summary>
    private protected Component? FindData(string className) =>
        TypeTable.Find(className) is { } type ? Host.Get(type) : null;
}
