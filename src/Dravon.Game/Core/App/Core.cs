namespace Dravon;

/// <summary>The one-time start of the game's services, and the release of what nothing uses any more.</summary>
public static class Core
{
    static bool coreInitialized;

    // Interned texts start afresh with every run, as they do with every process.
    static Core() => GameLoop.OnReset(() =>
    {
        coreInitialized = false;
        GlobalStringCache.Reset();
    });

    public static Wait WaitForEndOfFrame => Wait.EndOfFrame;

    /// <summary>The first wait ends with the step that is running.</summary>
    public static Wait WaitForEndOfFrames(int count) =>
        Wait.For(Enumerable.Repeat<Wait?>(Wait.EndOfFrame, count).GetEnumerator());

    public static void Init()
    {
        if (coreInitialized)
            return;

        SingletonGlobals.Init();
        DeviceSettings.Create();
        TimeManager.Create();
        UIManager.LeastHeight = ProjectGlobals.UiScreenHeight;
        UIManager.Create();
        ProjectGlobals.CreateManagers();
        coreInitialized = true;
    }

    public static Steps UnloadUnusedAssets()
    {
        yield return Packaged.ReleaseUnused();
        yield return Wait.EndOfFrame;
    }

    public static void DumpClasses()
    {
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            foreach (var type in Helper.GetLoadableTypes(assembly).Where(type => type.IsClass))
                Log.Error($"Assembly : {assembly.FullName} Class : {type.Name}");
        }
    }
}
