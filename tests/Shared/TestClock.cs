namespace Dravon.Tests;

/// <summary>A clock that stands still until a test moves it.</summary>
sealed class TestClock : TimeProvider
{
    public DateTime Now { get; set; } = new(2026, 1, 5, 12, 0, 0, DateTimeKind.Utc);

    public void Advance(TimeSpan time) => Now += time;

    public override DateTimeOffset GetUtcNow() => Now;
}
