namespace Dravon;

/// <summary>The developer's switches, placed in the first scene.</summary>
public sealed class DebugGlobal : MonoSingleton<DebugGlobal>
{
    public bool ForceAssetBundles;
    public bool NewTutorial = true;
    public bool EnableInactivityTimeOut;
    public bool EnableOffers;
    public bool PatchContent;

    /// <summary>Sets the switches that decide how the shipped game behaves, whatever the scene says.</summary>
    public static void OnCoreInit()
    {
        if (!ValidInstance(canCreate: true))
            return;

        var switches = Instance;
        switches.NewTutorial = true;
        switches.EnableInactivityTimeOut = true;
        switches.EnableOffers = true;
        switches.ForceAssetBundles = true;
        switches.PatchContent = true;
    }
}
