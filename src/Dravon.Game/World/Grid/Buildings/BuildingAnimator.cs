namespace Dravon;

/// <summary>Spins or swings parts of a model about their own axes: dishes, wheels, flags.</summary>
public sealed class BuildingAnimator : Script
{
    /// <summary>What the names of the parts contain, in any case.</summary>
    public string ApplyToName = "";
    public bool UseSinWave;

    /// <summary>360 is one swing there and back in a second.</summary>
    public float SinWaveRate = 180;

    /// <summary>Degrees a second; for a swing, at its fastest.</summary>
    public float RotateX, RotateY, RotateZ;

    Transform[] applyToList = [];
    float sinWaveTimer;

    protected override void OnStarted()
    {
        var named = Array.FindAll(Host.AllBelow<Transform>(), part =>
            part.Host.Name.Contains(ApplyToName, StringComparison.OrdinalIgnoreCase));
        applyToList = Array.FindAll(named, part => !Array.Exists(named, other => IsDetailOf(part, other)));
    }

    protected override void OnStep()
    {
        var step = Clock.Delta;
        if (UseSinWave)
        {
            sinWaveTimer = (sinWaveTimer + SinWaveRate * Maths.DegToRad * step) % MathF.Tau;
            step *= MathF.Cos(sinWaveTimer);
        }

        var turn = Quaternion.Euler(new Vector3(RotateX, RotateY, RotateZ) * step);
        foreach (var part in applyToList)
            part.Alive?.LocalRotation = (part.LocalRotation * turn).Normalized;
    }

    /// <summary>Such a part turns with the other already.</summary>
    static bool IsDetailOf(Transform part, Transform other) =>
        part.Host.Name.Equals(other.Host.Name + GridCell.ExtraDetailSuffix, StringComparison.OrdinalIgnoreCase)
        && part.IsBelow(other);
}
