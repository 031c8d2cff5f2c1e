namespace Dravon.Engine;

/// <summary>One finger on the picture, as it is in this step.</summary>
/// <param name="Position">Pixels from the bottom left.</param>
/// <param name="Moved">The way since the last step, which took <paramref name="Seconds"/>.</param>
public record struct Touch(
    int Finger, Vector2 Position, Vector2 Moved, float Seconds, TouchPhase Phase, float Pressure, float MaxPressure);

public enum TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Canceled,
}
