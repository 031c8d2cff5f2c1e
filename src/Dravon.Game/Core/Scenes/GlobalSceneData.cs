/*
 * Brings in one lasting object with its scene group at boot and tells the project when that is
 * done. LoadGlobalScenes is the routine to run: it copies the prefab, or failing that a matching
 * object in memory, polls the group until it has loaded, then calls OnGlobalScenesLoaded. The
 * static flag and object keep later calls from loading again, until the game loop's reset clears
 * both.
 */
namespace QOR;

/// <summary>The scenes that are loaded once, at boot, and stay for the whole process.</summary>
public static class GlobalSceneData
{
    static GlobalSceneData() => GameLoop.OnReset(() => (GlobalScenesReady, GlobalScenes) = (false, null));

    public static bool GlobalScenesReady { get; private set; }

    /// <summary>The object that carries their group.</summary>
    public static SceneObject? GlobalScenes { get; private set; }

    public static Steps LoadGlobalScenes(SceneObject? prefab)
    {
        if (GlobalScenesReady)
            yield break;

        // A boot that starts over while they are still loading waits for the first copy.
        if (GlobalScenes == null)
            Instantiate(prefab != null ? prefab : FindGlobalSceneObject());

        if (GlobalScenes != null && GlobalScenes.Get<SceneGroup>() is var group && group != null)
        {
            while (!group.Loaded)
                yield return Wait.Frame;
            yield return Wait.EndOfFrame;
        }

        // Also reached when no object was found or it carries no group, so a boot without global
        // scenes still becomes ready.
        OnGlobalScenesLoaded();
    }

    public static SceneObject? FindGlobalSceneObject() => Array.Find(
        EngineObject.InMemory<SceneObject>(),
        candidate => candidate.Transform.Parent == null && candidate.Name == ProjectGlobals.GlobalScenesObjectName());

    public static void OnGlobalScenesLoaded()
    {
        if (GlobalScenesReady)
            return;

        // Runs before the flag goes up, so the project's hook still sees GlobalScenesReady as
        // false.
        ProjectGlobals.OnGlobalScenesLoaded();
        GlobalScenesReady = true;
    }

    static void Instantiate(SceneObject? prefab)
    {
        if (prefab == null)
            return;

        GlobalScenes = prefab.Copy();
        GlobalScenes.Name = Helper.WithoutCloneMark(GlobalScenes.Name);
        SceneManager.AddToPartition(GlobalScenes, PartitionID.SceneGroups);

        var group = GlobalScenes.Get<SceneGroup>();
        if (group != null)
            group.LoadAsync();
        else
            Log.Error($"{GlobalScenes.Name} carries no SceneGroup.");
    }
}
