namespace Dravon;

/// <summary>The root object under which the services live, their numbering and the registry of singletons.</summary>
public static class SingletonGlobals
{
    const int FirstManualIndex = 9000;

    static readonly List<MonoSingletonBase> SingletonCollection = [];
    static int createIndex;
    static int manualAddIndex;
    static SceneObject? singletonRoot;

    static SingletonGlobals() => GameLoop.OnReset(() =>
    {
        (createIndex, manualAddIndex) = (0, 0);
        OnDestroySingletonRoot();
    });

    /// <summary>The number of the next service. Reading it uses it up.</summary>
    public static int CreateIndex => createIndex++;

    public static SceneObject SingletonRoot
    {
        get
        {
            if (singletonRoot != null)
                return singletonRoot;

            singletonRoot = new SceneObject("!", typeof(SingletonRoot), typeof(DestroyOnSave));
            singletonRoot.Name = $"[Singletons {singletonRoot.Id}]";
            singletonRoot.KeepForever();
            return singletonRoot;
        }
    }

    public static void Init() => (createIndex, manualAddIndex) = (0, FirstManualIndex);

    /// <summary>Takes an object that carries singletons under the root, so that it outlives all scenes.</summary>
    public static void ManualAddSingleton(SceneObject go)
    {
        if (go.Get<MonoSingletonBase>() == null)
        {
            Log.Error($"{go.Name} is not a singleton!");
            return;
        }

        go.Name = $"[{manualAddIndex++}] {Helper.WithoutCloneMark(go.Name)}";
        go.Transform.SetParent(SingletonRoot.Transform);
    }

    public static void OnSingletonCreate(MonoSingletonBase singleton) => SingletonCollection.Add(singleton);

    public static void OnSingletonDestroy(MonoSingletonBase singleton) => SingletonCollection.Remove(singleton);

    public static void OnDestroySingletonRoot()
    {
        singletonRoot = null;
        SingletonCollection.Clear();
    }

    /// <summary>The live singletons of a kind, oldest first.</summary>
    public static List<MonoSingletonBase> FilterSingletons<T>() => SingletonCollection.FindAll(entry => entry is T);

    /// <param name="dumpAll">Also those in memory that nobody has asked for.</param>
    public static void DebugDumpSingletons(string msg, bool dumpAll)
    {
        IEnumerable<MonoSingletonBase> all = dumpAll ? EngineObject.InMemory<MonoSingletonBase>() : SingletonCollection;
        Log.Info($"{msg}: {string.Join(", ", all.Select(singleton => singleton.GetType().Name))}");
    }
}
