/*
 * Each Update moves the phase on by Clock.Delta and keeps the new sine value in Result.
 */
namespace Dravon;

/// <summary>A sine wave that keeps its own time.</summary>
public sealed class WobbleWave
{
    public float Amplitude, Speed, WaveOffset;

    public float Timer { get; private set; }

    public float Result { get; private set; }

    public void ResetTimer() => Timer = 0;

    public float Update(float speedScale)
    {
        // Wrapping at a full turn keeps the phase small, so float precision holds.
        Timer = (Timer + Speed * Clock.Delta * speedScale) % MathF.Tau;
        return Result = MathF.Sin(WaveOffset + Timer) * Amplitude;
    }
}
