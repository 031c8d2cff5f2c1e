namespace Dravon;

/// <summary>Scenes that are loaded one after the other, then shown, hidden and unloaded together.</summary>
/// <remarks>A group knows a scene only by its <see cref="SceneRoot"/>; its own object may be inactive.</remarks>
public class SceneGroup : Script
{
    /// <summary>Ends the name of a scene's variant for devices with little memory.</summary>
    const string ReducedSuffix = "_512";

    public bool ActivateDisabledRoots = true;
    public List<string> SceneList = [];

    /// <summary>The name by which the group's owner knows it.</summary>
    public string GroupID = "";

    /// <summary>One scene that holds the roots of all the others. It is loaded first.</summary>
    public string FlattenedScene = "";

    readonly List<string> workingSceneList = [];
    readonly List<string> workingSceneList_512 = [];
    readonly Dictionary<string, SceneRoot> sceneRootCache = new(32);
    Dictionary<string, SceneObject> rootObjectMap = new(32);
    SceneRoot? sceneRoot;
    bool loaded;

    static SceneGroup() => GameLoop.OnReset(() => BlockingLoad = false);

    /// <summary>Loads each scene inside one step instead of spreading it over many.</summary>
    public static bool BlockingLoad { get; set; }

    /// <summary>All scenes are there and their roots switched on.</summary>
    public bool Loaded => loaded;

    public IReadOnlyDictionary<string, SceneObject> RootObjectMap => rootObjectMap;

    public void CreateSceneList(IEnumerable<string> sceneNames)
    {
        SceneList = [.. sceneNames];
        ProcessSceneList();
    }

    public void ProcessSceneList()
    {
        workingSceneList.Clear();
        workingSceneList_512.Clear();
        foreach (var name in SceneList.Where(name => !name.Contains(ReducedSuffix)))
        {
            workingSceneList.Add(name);
            workingSceneList_512.Add(SceneList.Contains(name + ReducedSuffix) ? name + ReducedSuffix : name);
        }
    }

    /// <summary>The scenes that this device loads.</summary>
    public IReadOnlyList<string> WorkingSceneList() =>
        SceneManager.Instance.Use512Scenes() ? workingSceneList_512 : workingSceneList;

    /// <summary>Starts loading what is missing; poll <see cref="Loaded"/>.</summary>
    /// <returns>False if the group has no scenes, and so is loaded already.</returns>
    public bool LoadAsync()
    {
        loaded = SceneList.Count == 0;
        if (loaded)
            return false;

        ProcessSceneList(); // a group that was never active has not done so yet
        SceneManager.Instance.Run(Load([.. WorkingSceneList()]));
        return true;
    }

    /// <param name="destroy">False only hides the scenes: the next load shows them again at once.</param>
    public void Unload(bool destroy)
    {
        var sceneNames = new List<string>();
        UnloadScenes(root =>
        {
            if (destroy)
                sceneNames.Add(root.Name);
            else
                root.Active = false;
        });

        foreach (var name in sceneNames)
            SceneManager.Instance.DeRegisterScene(name);
        foreach (var name in sceneNames.Where(Scene.IsLoaded))
            SceneHelper.UnloadScene(name);
    }

    /// <summary>Destroys the roots at once, and leaves the scenes' other objects alone.</summary>
    public void UnloadImmediate() => UnloadScenes(root => DestroyNow(root));

    public void UnloadScenes(Action<SceneObject> unloadRoot)
    {
        ForceRefreshSceneRootCache();
        var roots = RootObjects();
        sceneRootCache.Clear();
        roots.ForEach(unloadRoot);
        BuildRootObjectMap();
        OnSceneGroupUnloaded();
    }

    public void OnSceneGroupBeginLoad() => loaded = false;

    public void OnSceneGroupUnloaded() => loaded = false;

    public void OnSceneGroupLoaded()
    {
        EventManager.BroadcastEvent("OnSceneGroupLoaded", this);
        BuildRootObjectMap();
        ActivateRootNodes(true, ActivateDisabledRoots);
        AssignLightProbes();
        loaded = true;
    }

    public void ActivateRootNodes(bool state, bool activateDisabledRoots) =>
        SceneHelper.ActivateRoots([.. rootObjectMap.Values], state, activateDisabledRoots);

    public SceneObject? RootObject(string sceneName) => rootObjectMap.GetValueOrDefault(sceneName).Alive;

    public Dictionary<string, SceneObject> CloneRootObjectMap() => new(rootObjectMap);

    public void EnableScene(string sceneName, bool state) => RootObject(sceneName).Alive?.Active = state;

    /// <summary>Finds only active roots, so it can hide scenes but not show them.</summary>
    public void EnableScenes(bool state)
    {
        foreach (var name in SceneList)
            SceneObject.Named(name).Alive?.Active = state;
    }

    /// <summary>The root of the scene that the group itself stands in.</summary>
    public SceneRoot? GetSceneRoot()
    {
        if (sceneRoot != null)
            return sceneRoot;

        return sceneRoot = Transform.Root.Get<SceneRoot>();
    }

    /// <summary>The roots that the last scan found, in the order of the list.</summary>
    public List<SceneObject> RootObjects() =>
        [.. SceneList.Append(FlattenedScene).Where(IsCached).Select(name => sceneRootCache[name].Host)];

    public void BuildRootObjectMap()
    {
        rootObjectMap = new Dictionary<string, SceneObject>(32);
        foreach (var root in RootObjects())
            rootObjectMap[root.Name] = root;
    }

    public void ForceRefreshSceneRootCache()
    {
        foreach (var root in SceneObject.All<SceneRoot>())
            sceneRootCache[root.Host.Name] = root;
    }

    public void RefreshSceneRootCache(string sceneName)
    {
        if (!IsCached(sceneName))
            ForceRefreshSceneRootCache();
    }

    public void AssignLightProbes() => rootObjectMap.Values
        .Select(Helper.FindInChildren<LightProbeHelper>)
        .FirstOrDefault(probes => probes != null).Alive?.Assign();

    /// <summary>More than the list is long means that a scene was loaded twice.</summary>
    public int CountSceneInstances() =>
        SceneObject.All<Transform>(inactive: false).Sum(found => SceneList.Count(name => name == found.Host.Name));

    public virtual bool IsValidRootObject(SceneObject? go) => go != null && go.Transform.Parent == null;

    protected override void OnCreated() => ProcessSceneList();

    // Another group that shares a scene may have unloaded it since the scan.
    bool IsCached(string sceneName) => sceneRootCache.GetValueOrDefault(sceneName) != null;

    Steps Load(string[] sceneNames)
    {
        var scenes = SceneManager.Instance;
        if (FlattenedScene.Length > 0 && GetSceneRoot().Alive?.Host.Name != FlattenedScene)
        {
            if (!scenes.SceneRegistered(FlattenedScene))
                yield return Wait.For(SceneHelper.LoadSceneAdditive(FlattenedScene));
            Register(scenes, FlattenedScene);
        }

        foreach (var name in sceneNames)
        {
            RefreshSceneRootCache(name);
            var missing = !scenes.SceneRegistered(name) && !IsCached(name);
            if (scenes.LoadInFlight(name) != null || (missing && !BlockingLoad))
                yield return scenes.LoadScene(name);
            else if (missing)
                Scene.Load(name);

            Register(scenes, name);
        }

        OnSceneGroupLoaded();
        yield return Wait.EndOfFrame;
    }

    void Register(SceneManager scenes, string sceneName)
    {
        RefreshSceneRootCache(sceneName);

        // One that could not be read is tried again with the next load.
        if (Scene.IsLoaded(sceneName) && !scenes.SceneRegistered(sceneName))
            scenes.RegisterScene(sceneName);
    }
}
