namespace Dravon;

/// <summary>A random offset that jumps many times a second and dies away.</summary>
public sealed class CamShake
{
    /// <summary>The duration and the range that a request's factors multiply.</summary>
    public float ShakeTimerMax = 0.5f;

    /// <inheritdoc cref="ShakeTimerMax"/>
    public Vector3 ShakeMagnitudeMax = new(0.5f, 0.5f, 5);

    /// <summary>How long each offset stays.</summary>
    public float ShakeHold = 0.025f;

    /// <summary>What its owner has made of the offset in this step.</summary>
    public Vector3 VShake;

    float shakeHoldTimer;

    /// <summary>The time that is left.</summary>
    public float ShakeTimer { get; private set; }

    public float ShakeTimerLimit { get; private set; } = 0.5f;

    public Vector3 ShakeMagnitudeLimit { get; private set; } = new(0.5f, 0.5f, 5);

    public Vector3 ShakeOffset { get; private set; }

    /// <summary>A point in the box of this size around zero.</summary>
    public static Vector3 RandomWithin(Vector3 size) =>
        size * new Vector3(Rand.RandomFastFloat(), Rand.RandomFastFloat(), Rand.RandomFastFloat()) - size / 2;

    public void ActivateShake(float duration, float magnitude)
    {
        ShakeTimer = ShakeTimerLimit = ShakeTimerMax * duration;
        (ShakeMagnitudeLimit, shakeHoldTimer) = (ShakeMagnitudeMax * magnitude, -1);
    }

    public void ResetShake() => (ShakeTimer, shakeHoldTimer) = (0, -1);

    /// <returns>Whether it was shaking.</returns>
    public bool UpdateShake()
    {
        if (ShakeTimer <= 0)
            return false;

        if (shakeHoldTimer <= 0)
            (ShakeOffset, shakeHoldTimer) =
                (RandomWithin(ShakeMagnitudeLimit / ShakeTimerLimit * ShakeTimer), ShakeHold);
        else
            shakeHoldTimer -= Clock.Delta;

        ShakeTimer -= Clock.Delta;
        return true;
    }
}
