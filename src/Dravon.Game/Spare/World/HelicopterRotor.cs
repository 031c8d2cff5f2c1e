namespace Dravon;

/// <summary>A rotor that starts at any angle, so that several never turn in step.</summary>
public sealed class HelicopterRotor : Script
{
    /// <summary>Degrees a second.</summary>
    public float RotationSpeed = 3;

    /// <summary>0, 1 or 2 for x, y or z.</summary>
    public int Axis = 1;

    Vector3 rotation;

    protected override void OnRead(Action<string> report)
    {
        if (Axis is < 0 or > 2)
            report($"there is no axis {Axis}");
    }

    protected override void OnStarted()
    {
        Enabled = Axis is >= 0 and <= 2;
        if (Enabled)
            rotation = Transform.LocalEulerAngles.WithElement(Axis, Rng.Range(0f, 360));
    }

    protected override void OnStep()
    {
        rotation[Axis] = (rotation[Axis] + RotationSpeed * Clock.Delta) % 360;
        Transform.LocalEulerAngles = rotation;
    }
}
