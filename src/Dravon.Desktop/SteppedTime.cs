namespace Dravon.Desktop;

/// <summary>The loop's time, for the server of a run without a window: stepping moves both sides alike.</summary>
public sealed class SteppedTime : TimeProvider
{
    public override DateTimeOffset GetUtcNow() => new(Clock.UtcNow.Ticks, TimeSpan.Zero);
}
