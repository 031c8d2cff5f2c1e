namespace Dravon.Bench;

/// <summary>Marks what <c>bench/run NAME [NUMBER]</c> starts: a static method that takes NUMBER or nothing.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class MeasurementAttribute(string name) : Attribute
{
    public string Name => name;
}
