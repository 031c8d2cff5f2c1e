namespace QOR;

/// <summary>Gives objects made at run time a home, owns the pools and knows which scenes groups have loaded.</summary>
public sealed class SceneManager : MonoSingletonAuto<SceneManager>
{
    readonly List<Partition> partitions = [];
    readonly List<string> registeredScenes = [];
    readonly Dictionary<string, Loading> loadsInFlight = [];
    readonly ObjectPoolManager objectPoolManager = new();

    /// <summary>Null while the service does not exist, which means: no pooling.</summary>
    public static ObjectPoolManager? ObjectPools => ValidInstance ? Instance.objectPoolManager : null;

    /// <summary>Keeps the world placement.</summary>
    public static void AddToPartition(SceneObject go, PartitionID id) => AddToPartition(go.Transform, id);

    /// <summary>Keeps the world placement.</summary>
    public static void AddToPartition(Transform transform, PartitionID id)
    {
        if (Instance != null && GetPartition(id) is var container && container != null)
            transform.SetParent(container.Transform);
    }

    public static SceneObject GetPartition(PartitionID id) => Instance.partitions[(int)id].GameObject;

    public static SceneObject? FindInPartition(PartitionID id, string name) =>
        Helper.FindInChildren(GetPartition(id), name);

    public static SceneObject? FindInPartitions(string name) =>
        Enum.GetValues<PartitionID>().Select(id => FindInPartition(id, name)).FirstOrDefault(found => found != null);

    /// <summary>Destroys what is in the partitions that do not persist, at the end of this step.</summary>
    public static void FlushPartitions()
    {
        foreach (var id in Enum.GetValues<PartitionID>())
            FlushPartition((int)id);
    }

    public static void FlushPartition(int id)
    {
        if (Instance != null && Instance.partitions[id] is { Persists: false } partition)
            partition.Empty();
    }

    public void RegisterScene(string sceneName) => registeredScenes.Add(sceneName);

    public void DeRegisterScene(string sceneName) => registeredScenes.Remove(sceneName);

    public bool SceneRegistered(string sceneName) => registeredScenes.Contains(sceneName);

    /// <summary>Whether groups load the reduced variants of their scenes.</summary>
    public bool Use512Scenes() => DeviceSettings.UseSmallMemoryModel;

    /// <summary>Starts loading a scene, or joins the load of it that is under way.</summary>
    internal Loading LoadScene(string sceneName) =>
        LoadInFlight(sceneName) ?? (loadsInFlight[sceneName] = Scene.LoadAsync(sceneName));

    internal Loading? LoadInFlight(string sceneName) =>
        loadsInFlight.GetValueOrDefault(sceneName) is { Done: false } loading ? loading : null;

    protected override void OnCreate()
    {
        CreatePartitions();
        RegisterEventListeners();
    }

    void RegisterEventListeners() => EventManager.AddListener("OnLevelReady", OnLevelReady);

    // Forgets the loads that have finished.
    void OnLevelReady(Component? source, EventArgs? args)
    {
        foreach (var (sceneName, loading) in loadsInFlight)
        {
            if (loading.Done)
                loadsInFlight.Remove(sceneName);
        }
    }

    void CreatePartitions()
    {
        var root = new SceneObject("[Partitions]");
        root.KeepForever();
        foreach (var id in Enum.GetValues<PartitionID>())
        {
            var container = new SceneObject($"[{(int)id}] Partition : {id}");
            container.Transform.SetParent(root.Transform);
            container.Active = !ProjectGlobals.HidePartitions().Contains(id);
            partitions.Add(new Partition(container, ProjectGlobals.PersistentPartitions().Contains(id)));
        }
    }

    sealed record Partition(SceneObject GameObject, bool Persists)
    {
        public void Empty() => Helper.DestroyAllChildren(GameObject);
    }
}
