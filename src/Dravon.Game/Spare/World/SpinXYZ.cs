namespace Dravon;

/// <summary>Tumbles its object about its own axes, by so many degrees a second.</summary>
public sealed class SpinXYZ : Script
{
    public int SpinRateX, SpinRateY, SpinRateZ;

    protected override void OnStep() => Transform.Turn(new Vector3(SpinRateX, SpinRateY, SpinRateZ) * Clock.Delta);
}
