/*
 * Loads a list of scenes one after the other and keeps their roots in a map, by which they are
 * later shown, hidden or unloaded. LoadAsync and UnloadAsync both pass a routine to Start, which
 * returns an operation that holds its waiters until the work ends. While a scene loads, the
 * Scene.Loaded event fills the map; once all are in, Load waits for the roots' ready tests,
 * notifies their components, sets the active state and only then reports Loaded. Starting an
 * unload clears Loaded as well.
 */
namespace Dravon;

/// <summary>Scenes loaded by path, through the asset service, that count as loaded once all are ready.</summary>
public sealed class SceneCollection : Script
{
    const string SceneExtension = ".scene";

    public string GroupID = "";
    public string FlattenedScene = "";
    public List<string> ScenePaths = [];
    public bool ActivateLoadDisabledRootNodes;

    readonly OrderedDictionary<string, ManagedScene> managedSceneMap = [];
    List<string>? resolvedSceneNames;
    bool scenesLoaded;

    public bool Loaded => scenesLoaded;

    public static SceneObject CreateFromSceneList(string groupID, IEnumerable<string> scenePaths)
    {
        var host = new SceneObject(CollectionNameFromGroupID(groupID));
        var collection = Helper.GetOrAddComponent<SceneCollection>(host);
        collection.ScenePaths.AddRange(scenePaths);
        collection.GroupID = groupID;
        return host;
    }

    public static string CollectionNameFromGroupID(string groupID) => $"sceneCollection_{groupID}";

    /// <summary>
    /// Gives "town" for "maps/town.scene". Without a slash LastIndexOf is -1, so the slice starts
    /// at 0 and keeps the whole path.
    /// </summary>
    public static string SceneNameFromScenePath(string path) =>
        path[(path.LastIndexOf('/') + 1)..].Replace(SceneExtension, "");

    /// <summary>
    /// Built on the first call and kept, so ScenePaths must be complete by then.
    /// </summary>
    public IReadOnlyList<string> SceneNames() => resolvedSceneNames ??= ScenePaths.ConvertAll(SceneNameFromScenePath);

    /// <param name="activate">The state in which the roots are left.</param>
    public SceneCollectionAsyncOperation LoadAsync(bool activate) =>
        ScenePaths.Count == 0 ? new SceneCollectionAsyncOperation() : Start(Load(activate));

    /// <summary>
    /// Copies the keys first, because Unload removes entries from the map as it goes.
    /// </summary>
    public SceneCollectionAsyncOperation UnloadAsync() => UnloadAsync([.. managedSceneMap.Keys]);

    public SceneCollectionAsyncOperation UnloadAsync(string[] rootNames) => Start(Unload(rootNames));

    public void ActivateRootNodes(bool state) => ActivateRootNodes(state, ActivateLoadDisabledRootNodes);

    public void ActivateRootNodes(bool state, bool activateLoadDisabled) =>
        SceneHelper.ActivateRoots(RootObjects(), state, activateLoadDisabled);

    public List<SceneObject> RootObjects() => Roots().ConvertAll(root => root.Host);

    /// <summary>
    /// Keyed by the object's name, not by SceneRootName; of two roots with the same name the later
    /// one wins.
    /// </summary>
    public Dictionary<string, SceneObject> EnumerateRootObjects()
    {
        var byName = new Dictionary<string, SceneObject>();
        foreach (var root in RootObjects())
            byName[root.Name] = root;
        return byName;
    }

    /// <summary>
    /// Drops roots that were destroyed after they were recorded, so callers need not test for them.
    /// </summary>
    List<SceneRoot> Roots() =>
        [.. managedSceneMap.Values.Select(managed => managed.SceneRoot).Where(root => root != null)];

    SceneCollectionAsyncOperation Start(Steps work)
    {
        var operation = new SceneCollectionAsyncOperation();
        Run(Held());
        return operation;

        Steps Held()
        {
            operation.SetWaiting();
            scenesLoaded = false;
            try
            {
                yield return Run(work);
            }
            finally
            {
                // Releases the waiters even if the work fails. Loaded then stays false, since only
                // the last step of Load sets it.
                operation.ClearWaiting();
            }
        }
    }

    Steps Load(bool activate)
    {
        foreach (var path in ScenePaths.ToArray())
        {
            var name = SceneNameFromScenePath(path);
            // A scene that was loaded elsewhere is skipped without entering the map, so this
            // collection neither shows nor unloads it.
            if (managedSceneMap.ContainsKey(name) || Scene.IsLoaded(name))
                continue;

            // A loaded scene keeps what it is made of, so its bundles are needed only while it is read.
            var bundles = AssetManager.AssetExists(path) ? AssetManager.LoadAsset(path, asyncLoad: true) : null;
            try
            {
                if (bundles != null)
                    yield return bundles;
                yield return Run(LoadAndManage(name));
            }
            finally
            {
                AssetManager.UnloadAsset(bundles);
            }
        }

        // Every root must be ready before the first component is notified, so OnSceneLoaded may
        // rely on the other scenes. A root destroyed meanwhile ends its own wait.
        foreach (var root in Roots())
            yield return Wait.While(() => root != null && !root.IsSceneReady());
        foreach (var component in Roots().SelectMany(root => root.GetSceneInterfaceComponents()))
            component.OnSceneLoaded();

        ActivateRootNodes(activate);
        scenesLoaded = true;
    }

    // Waits for the load, not for the notice: a scene that does not exist sends none.
    Steps LoadAndManage(string sceneName)
    {
        // Subscribed before the load starts so that the notice cannot be missed; the handler
        // compares names because other scenes may finish loading in the meantime.
        Scene.Loaded += OnLoaded;
        try
        {
            yield return SceneManager.Instance.LoadScene(sceneName);
        }
        finally
        {
            Scene.Loaded -= OnLoaded;
        }

        void OnLoaded(Scene scene)
        {
            if (scene.Name == sceneName)
                Manage(scene);
        }
    }

    /// <summary>
    /// One scene may add several entries, one for each top-level object with a SceneRoot, and a
    /// repeated SceneRootName replaces the earlier entry.
    /// </summary>
    void Manage(Scene scene)
    {
        foreach (var top in scene.Roots)
        {
            var root = top.Get<SceneRoot>();
            if (root != null)
                managedSceneMap[root.SceneRootName] = new ManagedScene(root, scene);
            else
                Log.Error($"[SCENE] Error : root {top.Name} of scene {scene.Name} has no SceneRoot component");
        }
    }

    Steps Unload(string[] rootNames)
    {
        foreach (var name in rootNames)
        {
            // Unknown names are passed over. If two roots share a scene, the first unloads it and
            // the second only leaves the map.
            if (managedSceneMap.Remove(name, out var managed) && Scene.IsLoaded(managed.NativeScene.Name))
                yield return Scene.UnloadAsync(managed.NativeScene.Name);
        }
    }

    /// <summary>A scene that a collection has loaded.</summary>
    public sealed record ManagedScene(SceneRoot SceneRoot, Scene NativeScene);

    /// <summary>Compares by the names of the scenes, whatever their case.</summary>
    public sealed class ManagedSceneComparer : IEqualityComparer<ManagedScene>
    {
        static readonly StringComparer Names = StringComparer.InvariantCultureIgnoreCase;

        public bool Equals(ManagedScene? x, ManagedScene? y) => Names.Equals(x?.NativeScene.Name, y?.NativeScene.Name);

        /// <summary>
        /// Must use the same comparer as Equals, so that "Town" and "TOWN" are equal and also hash
        /// alike.
        /// </summary>
        public int GetHashCode(ManagedScene obj) => Names.GetHashCode(obj.NativeScene.Name);
    }
}
