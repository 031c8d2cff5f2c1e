namespace Dravon;

/// <summary>The developer's switches, placed in the first scene.</summary>
public sealed class DebugGlobal : MonoSingleton<DebugGlobal>
{
    const string UsualTheme = "TRO";

    public bool ForceAssetBundles;

    /// <summary>Off, every step of the tutorial counts as complete.</summary>
    public bool NewTutorial = true;

    public bool New3DHand;
    public bool ShowDebugMissions;
    public bool EnableInactivityTimeOut;
    public int DebugTimeoutThreshold;
    public bool EnableOffers;

    /// <summary>Every island is built in <see cref="LocationTheme"/>.</summary>
    public bool OverrideTheme;

    public int OnBoardingSet;
    public int HqTestLevel = -1;
    public bool EnableCulling = true;
    public Hardware.iDevice EditorEmulateDevice;
    public string LocationTheme = UsualTheme;

    /// <summary>The boot installs the content from the server.</summary>
    public bool PatchContent;

    public bool PatchOverride;
    public string PatchOldVersion = "", PatchNewVersion = "", PatchFilterVersion = "", CdnRootURL = "";

    /// <summary>Sets the switches that decide how the shipped game behaves, whatever the scene says.</summary>
    public static void OnCoreInit()
    {
        if (!ValidInstance(canCreate: true))
            return;

        var switches = Instance;
        switches.NewTutorial = switches.EnableInactivityTimeOut = switches.EnableOffers = true;
        TutorialEventManager.Instance.DebugNewTutorial = switches.NewTutorial;

        // A game that reads the content's own folder has nothing to install.
        switches.ForceAssetBundles = switches.PatchContent = AssetManager.Instance.UseAssetBundles;
    }

    /// <summary>Hands on the debugging switches among the server's tunables.</summary>
    public static void PropDebugTweaks()
    {
        if (ValidInstance(canCreate: true))
            AssetManager.Instance.ThrowOnNullBundle_FILE =
                MetaConstsManager.MetaConsts.AssetManagerThrowOnNullBundle_FILE;
    }

    /// <summary>Puts the switches back to the values that are shipped.</summary>
    public void OnWillSaveScene()
    {
        ForceAssetBundles = ShowDebugMissions = EnableInactivityTimeOut = EnableOffers = false;
        OverrideTheme = PatchContent = PatchOverride = false;
        PatchOldVersion = PatchNewVersion = "";
        (DebugTimeoutThreshold, HqTestLevel, EnableCulling) = (0, -1, true);
        (LocationTheme, EditorEmulateDevice) = (UsualTheme, Hardware.iDevice.None);
    }
}
