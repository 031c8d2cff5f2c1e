namespace Dravon.Engine;

/// <summary>What a push means. A force or acceleration acts for one physics step.</summary>
public enum ForceMode
{
    Force = 0,
    Impulse = 1,
    VelocityChange = 2,
    Acceleration = 5,
}
