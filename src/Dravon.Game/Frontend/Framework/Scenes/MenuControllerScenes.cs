namespace Dravon;

/// <summary>Loads and unloads the menu's scene groups, which stand below it, and knows their roots by name.</summary>
public sealed class MenuControllerScenes : MonoSingleton<MenuControllerScenes>
{
    /// <summary>A scene in the folder of a group's name belongs to it without being listed.</summary>
    const string GroupFolders = "Assets/Scenes/FrontEnd/";

    const int FramesAfterUnload = 4;
    const int ExpectedRoots = 64;

    // Null before the first load, and while an unload is under way.
    Dictionary<string, Dictionary<string, SceneObject>>? sceneGroupToRootNodesMap;
    Dictionary<string, SceneObject>? rootNodeMap;
    Dictionary<string, Camera?>? rootCameraMap;
    Dictionary<int, SceneObject>? rootInstanceIDMap;

    public Dictionary<string, SceneGroup> SceneGroupMap => field ??= EnumerateSceneGroups();

    public static bool IsGroupLoaded(string name) => Instance.Alive?.AttachedSceneGroup(name).Alive?.Loaded ?? false;

    public Dictionary<string, SceneGroup> EnumerateSceneGroups()
    {
        var groups = new Dictionary<string, SceneGroup>();
        foreach (var group in Host.AllBelow<SceneGroup>())
        {
            var filed = Packaged.List($"{GroupFolders}{group.GroupID}/", ".scene").Order(StringComparer.Ordinal);
            group.CreateSceneList(group.SceneList.Union(filed.Select(path => Path.GetFileNameWithoutExtension(path))));
            groups[group.GroupID] = group;
        }

        return groups;
    }

    public SceneGroup? AttachedSceneGroup(string id) => SceneGroupMap.GetValueOrDefault(id);

    public List<string> LoadedGroups() => [.. SceneGroupMap.Keys.Where(id => SceneGroupMap[id].Loaded)];

    public List<string> UnloadedGroups() => [.. SceneGroupMap.Keys.Where(id => !SceneGroupMap[id].Loaded)];

    public List<string> GroupIDsForScenes(IEnumerable<string> scenes) =>
    [
        .. scenes
            .SelectMany(scene => SceneGroupMap.Keys.Where(id => SceneGroupMap[id].SceneList.Contains(scene)))
            .Distinct(),
    ];

    public bool ScenesLoaded(string?[]? names)
    {
        if (names == null)
            return Refuse("names is null");

        if (rootNodeMap == null)
            return Refuse($"rootNodeMap is null : {string.Concat(names.Select(name => $"{name} : "))}");

        return Array.TrueForAll(names, name => name == null ? Refuse("name is null") : rootNodeMap.ContainsKey(name));

        static bool Refuse(string reason)
        {
            Log.Error($"ScenesLoaded: {reason}");
            return false;
        }
    }

    public Dictionary<string, SceneObject>? RootNodeMap() => rootNodeMap;

    public Dictionary<string, Camera?>? RootCameraMap() => rootCameraMap;

    public Dictionary<int, SceneObject>? RootInstanceIDMap() => rootInstanceIDMap;

    public SceneObject? SceneRootNode(string name) => rootNodeMap?.GetValueOrDefault(name).Alive;

    public void ReleaseRootNodeCache() =>
        (sceneGroupToRootNodesMap, rootNodeMap, rootCameraMap, rootInstanceIDMap) = (null, null, null, null);

    public void RefreshRootNodeCache()
    {
        sceneGroupToRootNodesMap =
            SceneGroupMap.ToDictionary(pair => pair.Key, pair => pair.Value.CloneRootObjectMap());
        (rootNodeMap, rootCameraMap, rootInstanceIDMap) = (new(ExpectedRoots), new(ExpectedRoots), new(ExpectedRoots));
        foreach (var (name, root) in sceneGroupToRootNodesMap.Values.SelectMany(roots => roots))
        {
            if (!rootNodeMap.TryAdd(name, root))
            {
                Log.Error($"The menu scene {name} is in more than one group.");
                continue;
            }

            rootCameraMap[name] = Helper.FindInChildren<Camera>(root, "UI Camera");
            rootInstanceIDMap[root.Id] = root;
        }
    }

    public Steps Load(string id)
    {
        var group = AttachedSceneGroup(id);
        if (group == null || group.Loaded)
            yield break;

        group.LoadAsync();
        while (!group.Loaded)
            yield return Wait.Frame;

        RefreshRootNodeCache();
    }

    /// <param name="destroy">False only hides the group's scenes.</param>
    public Steps Unload_Async(string id, bool destroy) =>
        Unload(SceneGroupMap.TryGetValue(id, out var group) ? [group] : [], destroy);

    /// <summary>Unloads every group.</summary>
    public Steps Unload_Async(bool destroy) => Unload([.. SceneGroupMap.Values], destroy);

    Steps Unload(SceneGroup[] groups, bool destroy)
    {
        if (groups.Length == 0)
            yield break;

        foreach (var group in groups)
            group.Unload(destroy);

        ReleaseRootNodeCache();
        yield return Core.WaitForEndOfFrames(FramesAfterUnload);
        RefreshRootNodeCache();
    }
}
