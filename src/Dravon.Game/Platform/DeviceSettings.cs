namespace Dravon;

/// <summary>What the machine can do, and the quality that follows from it.</summary>
public sealed class DeviceSettings : MonoSingletonAuto<DeviceSettings>
{
    /// <summary>No desktop is so short of memory that it needs the reduced scenes.</summary>
    public static bool UseSmallMemoryModel => false;
}
