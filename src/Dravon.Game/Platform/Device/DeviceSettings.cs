using static Dravon.Hardware;

namespace Dravon;

/// <summary>How much this machine can do, as three levels, and the engine settings that follow from them.</summary>
public sealed class DeviceSettings : MonoSingletonAuto<DeviceSettings>
{
    /// <summary>Sent when a profile is made: this is no beta release.</summary>
    public const int BetaBuild = 0;

    const string DeviceCapsMemLevelPreferenceKey = "DS_DeviceCapsMemLevel";
    const string DeviceCapsPerfLevelPreferenceKey = "DS_DeviceCapsPerfLevel";
    const string DeviceCapsGfxLevelPreferenceKey = "DS_DeviceCapsGfxLevel";
    const int PerfLevels = 10;

    /// <summary>A reference device to pass for; none in normal runs.</summary>
    public iDevice ForcedGameDevice;

    Hardware hardware = new(iDevice.None);
    BuildTargets currentBuildTarget;
    float[]? gameLODBias;

    static DeviceSettings() =>
        GameLoop.OnReset(() => DeviceCapsMemLevel = DeviceCapsPerfLevel = DeviceCapsGfxLevel = 0);

    public static int DeviceCapsMemLevel { get; private set; }

    /// <summary>On the scale of the reference devices, 0 to 9.</summary>
    public static int DeviceCapsPerfLevel { get; private set; }

    public static int DeviceCapsGfxLevel { get; private set; }

    public static bool UseSmallMemoryModel => DeviceCapsMemLevel == 0;

    public static bool UseNonResidentUI => UseSmallMemoryModel;

    /// <summary>Whether another program's music was playing at the start. A desktop does not tell.</summary>
    public static bool AudioIsAlreadyPlaying => false;

    public iDevice CurrentDevice => hardware.IosDevice;

    public static bool PerfIsAtLeast(iDevice dev) =>
        ValidInstance && DeviceCapsPerfLevel >= Hardware.DeviceCapsPerfLevel(dev);

    public static bool PerfIsLessThan(iDevice dev) => !PerfIsAtLeast(dev);

    public static bool IsIPhone() => Instance.hardware.IosDeviceType == DeviceType.Phone;

    public static bool IsIPad() => Instance.hardware.IosDeviceType == DeviceType.Pad;

    public static bool IsMetalDevice() => Instance.hardware.IosIsMetalDevice;

    /// <summary>The music's volume, 0 to 1.</summary>
    public static float AudioVolume() => Audio.Group("Group_Music").Volume;

    public static void ApplyTweakSheetProperties()
    {
        if (MetaConstsManager.Loaded)
            SetDeviceCaps();
    }

    /// <summary>Rates the machine by the server's tunables.</summary>
    public static void SetDeviceCaps()
    {
        if (MetaConstsManager.Loaded)
            SetDeviceCaps(MetaConstsManager.MetaConsts, DeviceYearClass.CategorizeByYear());
        else
            Log.Error("Attempt to set device caps before metaconsts loaded");
    }

    /// <summary>The level-of-detail bias of a mission. The bands are read from the tunables once.</summary>
    public static float GetGameLODBias()
    {
        var bias =
            Instance.gameLODBias ??= ReadBiasBands(MetaConstsManager.MetaConsts.DeviceSettings_gameLODBiasLevels);
        return bias[Math.Clamp(DeviceCapsPerfLevel, 0, PerfLevels - 1)];
    }

    /// <param name="overridePlayerPrefs">
    /// Leaves out the memory and performance levels that an earlier run has stored.
    /// </param>
    public void Initialise(bool overridePlayerPrefs)
    {
        if (currentBuildTarget == BuildTarget)
            return;

        currentBuildTarget = BuildTarget;
        DeviceCapsMemLevel = overridePlayerPrefs ? 0 : Prefs.GetInt(DeviceCapsMemLevelPreferenceKey);
        DeviceCapsPerfLevel = overridePlayerPrefs
            ? hardware.DevCapsPerfLevel
            : Prefs.GetInt(DeviceCapsPerfLevelPreferenceKey, hardware.DevCapsPerfLevel);
        DeviceCapsGfxLevel = Prefs.GetInt(DeviceCapsGfxLevelPreferenceKey);

        SetQualityLevel();
        ApplyQuality();
        Clock.FixedDelta = 0.02f;
        Clock.MaxDelta = 1 / 3f;
        Clock.Scale = 1;
    }

    internal static void SetDeviceCaps(MetaConsts tunables, int year)
    {
        DeviceCapsMemLevel = year < tunables.DevCapsMemDefaultYearMin ? tunables.DevCapsMemDefaultLevelMin
            : year < tunables.DevCapsMemDefaultYearMid ? tunables.DevCapsMemDefaultLevelMid
            : tunables.DevCapsMemDefaultLevelMax;
        DeviceCapsPerfLevel = year < tunables.DevCapsPerfDefaultYearMin ? tunables.DevCapsPerfDefaultLevelMin
            : year < tunables.DevCapsPerfDefaultYearMid ? tunables.DevCapsPerfDefaultLevelMid
            : tunables.DevCapsPerfDefaultLevelMax;

        // Without a list of exceptions the rating holds for this run only.
        if (tunables.DevCapsOverride == null)
            return;

        foreach (var entry in tunables.DevCapsOverride)
        {
            if (entry?.Split('|') is not [var device, var memory, var performance, ..]
                || device != AndroidSystemInfo.Device)
                continue;

            DeviceCapsMemLevel = int.TryParse(memory, out var level) ? level : 0;
            DeviceCapsPerfLevel = int.TryParse(performance, out level) ? level : 0;
            break;
        }

        Prefs.Set(DeviceCapsMemLevelPreferenceKey, DeviceCapsMemLevel);
        Prefs.Set(DeviceCapsPerfLevelPreferenceKey, DeviceCapsPerfLevel);
        Prefs.Save();
    }

    /// <param name="bands">"highest level|bias", each from where the one before has ended.</param>
    internal static float[] ReadBiasBands(IEnumerable<string?>? bands)
    {
        var bias = new float[PerfLevels];
        Array.Fill(bias, 1);
        var next = 0;
        foreach (var band in bands ?? [])
        {
            if (band?.Split('|') is not [var top, var text, ..] || !int.TryParse(top, out var last)
                || !float.TryParse(text, out var value))
            {
                Log.Error($"deviceSettings_gameLODBiasLevels: \"{band}\" is not level|bias");
                continue;
            }

            while (next <= Math.Min(last, PerfLevels - 1))
                bias[next++] = value;
        }

        return bias;
    }

    protected override void OnCreate()
    {
        hardware = new Hardware(ForcedGameDevice);
        Initialise(overridePlayerPrefs: false);
    }

    // Samples and the pace of pictures stay the engine's own.
    static void ApplyQuality()
    {
        Quality.MaxTextureHalving = Reaches(iDevice.iPad2) ? 0 : 1;
        Quality.Anisotropic = Reaches(iDevice.iPhone4S);
        Quality.SkinBones = Reaches(iDevice.iPhone5) ? 4 : Reaches(iDevice.iPad2) ? 2 : 1;
        Quality.ShadowDistance = 150;
        Quality.LodBias = 1;

        static bool Reaches(iDevice device) => DeviceCapsPerfLevel >= Hardware.DeviceCapsPerfLevel(device);
    }

    void SetQualityLevel() => Quality.Select(currentBuildTarget.ToString());
}
