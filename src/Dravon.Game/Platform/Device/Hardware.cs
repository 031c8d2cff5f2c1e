/*
 * Rates reference devices by a fixed table, and describes either one forced device or the real
 * machine. DeviceSettings builds an instance from its forced device, takes the starting
 * performance level from it, and later compares the current level with the static lookup. Both
 * paths read the same table, but they treat a device without an entry differently.
 */
using static Dravon.Hardware.DeviceType;
using static Dravon.Hardware.iDevice;

namespace Dravon;

/// <summary>The reference devices whose performance levels, 0 to 9, are the yardstick for this machine's.</summary>
public sealed class Hardware
{
    /// <summary>
    /// Levels are thresholds as well as ratings: DeviceSettings picks texture size, anisotropic
    /// filtering and skin bones by comparing with entries here, so changing one number can move
    /// those switches.
    /// </summary>
    static readonly Dictionary<iDevice, iHardwareMetrics> IdevMetrics = new()
    {
        [iPhone3GS] = new(0, false, Phone),
        [iPhone4] = new(0, false, Phone),
        [iPhone4S] = new(2, false, Phone),
        [iPhone5] = new(5, false, Phone),
        [iPhone5C] = new(5, false, Phone),
        [iPhone5S] = new(8, true, Phone),
        [iPhone6] = new(9, true, Phone),
        [iPhone6Plus] = new(9, true, Phone),
        [iPhoneSE1] = new(9, true, Phone),
        [iPhone6S] = new(9, true, Phone),
        [iPhone6SPlus] = new(9, true, Phone),
        [iPhone7] = new(9, true, Phone),
        [iPhone7Plus] = new(9, true, Phone),
        [iPad1] = new(0, false, Pad),
        [iPad2] = new(1, false, Pad),
        [iPad3] = new(4, false, Pad),
        [iPad4] = new(6, false, Pad),
        [iPad5] = new(9, true, Pad),
        [iPadAir1] = new(8, true, Pad),
        [iPadAir2] = new(9, true, Pad),
        [iPadPro1] = new(9, true, Pad),
        [iPadPro10Inch1] = new(9, true, Pad),
        [iPadMini1] = new(3, false, Pad),
        [iPadMini2] = new(7, true, Pad),
        [iPadMini3] = new(7, true, Pad),
        [iPadMini4] = new(9, true, Pad),
        [iPodTouch3] = new(0, false, Phone),
        [iPodTouch4] = new(0, false, Phone),
        [iPodTouch5] = new(3, false, Phone),
        [iPodTouch6] = new(9, true, Phone),
    };

    /// <param name="forcedDevice">A reference device to pass for; none in normal runs.</param>
    public Hardware(iDevice forcedDevice)
    {
        // Counts only when the table has no entry for the forced device; otherwise the entry's own
        // Metal flag wins. With None, the level is that of iPadMini1, 3, and the type is None.
        var isMetal = Machine.Graphics.StartsWith("Metal", StringComparison.Ordinal);
        IosDevice = forcedDevice;
        (DevCapsPerfLevel, IosIsMetalDevice, IosDeviceType) =
            IdevMetrics.GetValueOrDefault(forcedDevice, new(DeviceCapsPerfLevel(iPadMini1), isMetal, DeviceType.None));
    }

    public enum BuildTargets
    {
        /// <summary>
        /// DeviceSettings starts with this value, which differs from BuildTarget, so its first
        /// Initialise runs and later ones return early.
        /// </summary>
        None,
        StandaloneWindows,
        StandaloneOSX,
        Android,
        iPhone,
        WSA,
    }

    public enum DeviceType
    {
        None,
        Phone,
        Pad,
    }

    public enum iDevice
    {
        /// <summary>
        /// The zero value, hence what an unset ForcedGameDevice holds. It has no table entry.
        /// </summary>
        None,
        iPhone3GS,
        iPhone4,
        iPhone4S,
        iPhone5,
        iPhone5C,
        iPhone5S,
        iPhone6,
        iPhone6Plus,
        iPhoneSE1,
        iPhone6S,
        iPhone6SPlus,
        iPhone7,
        iPhone7Plus,
        iPad1,
        iPad2,
        iPad3,
        iPad4,
        iPad5,
        iPadAir1,
        iPadAir2,
        iPadPro1,
        iPadPro10Inch1,
        iPadMini1,
        iPadMini2,
        iPadMini3,
        iPadMini4,
        iPodTouch3,
        iPodTouch4,
        iPodTouch5,
        iPodTouch6,
    }

    /// <summary>What the program calls itself wherever the server or the content asks for a platform.</summary>
    public static BuildTargets BuildTarget => BuildTargets.Android;

    public iDevice IosDevice { get; }

    /// <summary>
    /// None without a table entry, so IsIPhone and IsIPad are then both false.
    /// </summary>
    public DeviceType IosDeviceType { get; }

    public bool IosIsMetalDevice { get; }

    /// <summary>The level to begin with, before the server's tunables have rated the machine.</summary>
    public int DevCapsPerfLevel { get; }

    /// <summary>
    /// A missing entry yields the default struct, so level 0, not the constructor's 3; any level
    /// from 0 up then passes PerfIsAtLeast.
    /// </summary>
    public static int DeviceCapsPerfLevel(iDevice dev) => IdevMetrics.GetValueOrDefault(dev).DevCapsPerfLevel;

    /// <summary>
    /// The constructor deconstructs by position, so the order of these parameters must match its
    /// assignment.
    /// </summary>
    readonly record struct iHardwareMetrics(int DevCapsPerfLevel, bool Metal, DeviceType DeviceType);
}
