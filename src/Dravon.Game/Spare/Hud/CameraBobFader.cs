namespace Dravon;

/// <summary>A fader that also keeps the rhythm of a walk, by the speed over the ground.</summary>
public sealed class CameraBobFader : Fader
{
    /// <summary>The share of a change of speed that one call takes over.</summary>
    const float Smoothing = 0.1f;

    static readonly SpeedMapping[] Speeds = [new(0, 0, 0), new(3, 0.75f, 0.5f), new(6, 1, 1)];

    float prevGroundSpeed;

    readonly record struct SpeedMapping(float GroundSpeed, float TimeScalar, float BobScalar);

    public static Vector3 SpineScale => new(0.02f, 0.04f, 0);

    public static Vector3 CameraScale => new(0.006f, 0.003f, 0);

    /// <summary>The phase of the stride, from 0 to 1.</summary>
    public float Timer { get; set; }

    public float TimeScalar { get; set; } = 1;

    public float BobScalar { get; set; } = 1;

    public void SetScalarsFromGroundSpeed(float groundSpeed)
    {
        prevGroundSpeed = Maths.Lerp(prevGroundSpeed, groundSpeed, Smoothing);
        var upper = 1;
        while (upper < Speeds.Length - 1 && prevGroundSpeed > Speeds[upper].GroundSpeed)
            upper++;

        var (slow, fast) = (Speeds[upper - 1], Speeds[upper]);
        var share = Maths.InverseLerp(slow.GroundSpeed, fast.GroundSpeed, prevGroundSpeed);
        TimeScalar = Maths.Lerp(slow.TimeScalar, fast.TimeScalar, share);
        BobScalar = Maths.Lerp(slow.BobScalar, fast.BobScalar, share);
    }

    public override void Update()
    {
        base.Update();
        Timer = (Timer + TimeScalar * Clock.Delta) % 1;
    }
}
