using System.Diagnostics;

namespace Dravon.Engine;

/// <summary>The objects that were loaded together, and go together. Scenes are always added to what is there.</summary>
public sealed class Scene
{
    const int MostRoundsOfDestruction = 8;

    /// <summary>A step that has read parts of a scene for longer leaves the rest to the next.</summary>
    const float PartsShare = 0.25f;

    static readonly List<Scene> Present = [];
    static readonly Queue<Loading> Asked = [];
    static readonly List<Loading> Arrived = [];
    static readonly Handlers<Scene> LoadedHandlers = new();
    static readonly Handlers<Scene> UnloadedHandlers = new();

    readonly List<SceneObject> roots = [];

    Scene(string name) => Name = name;

    public static event Action<Scene> Loaded
    {
        add => LoadedHandlers.Add(value);
        remove => LoadedHandlers.Remove(value);
    }

    public static event Action<Scene> Unloaded
    {
        add => UnloadedHandlers.Add(value);
        remove => UnloadedHandlers.Remove(value);
    }

    /// <summary>The first scene. It stays for good, and top-level objects made at run time belong to it.</summary>
    public static Scene Main { get; private set; } = new("Main");

    /// <summary>Those that were loaded after the main one, oldest first.</summary>
    public static IReadOnlyList<Scene> Added => Present;

    public string Name { get; private set; }

    public IReadOnlyList<SceneObject> Roots => roots;

    /// <summary>Holds what is kept for ever.</summary>
    internal static Scene Kept { get; private set; } = new("Kept");

    /// <summary>Its objects are created inside the call and start in the next start pass.</summary>
    /// <returns>False, with a log line, if there is no such scene or it cannot be read.</returns>
    public static bool Load(string name)
    {
        if (ReadRoots(name) is not { } roots)
            return false;

        var scene = new Scene(BareName(name));
        Present.Add(scene);
        scene.Fill(roots);
        return true;
    }

    /// <summary>When it is done, every active component of the scene has started and stepped once.</summary>
    public static Loading LoadAsync(string name) =>
        Ask(() => Load(name), GameLoop.EvensSteps && !GameLoop.Hurried ? ReadParts(name).GetEnumerator() : null);

    /// <summary>Destroys the scene's objects inside the call.</summary>
    /// <returns>Whether it was loaded.</returns>
    public static bool Unload(string name)
    {
        if (Named(name) is not { } scene || !Present.Remove(scene))
            return false;

        scene.DestroyRoots();
        UnloadedHandlers.Raise(scene);
        return true;
    }

    public static Loading UnloadAsync(string name) => Ask(() => Unload(name));

    public static bool IsLoaded(string name) => Named(name) != null;

    public static bool Exists(string name) => Packaged.LocateScene(name) != null;

    public static Scene? Named(string name)
    {
        name = BareName(name);
        if (Main.Name == name)
            return Main;

        foreach (var scene in Present)
        {
            if (scene.Name == name)
                return scene;
        }

        return null;
    }

    /// <summary>
    /// Reads a scene without bringing it to life, so that whatever is wrong with it shows in the log.
    /// </summary>
    /// <returns>Its roots, as templates.</returns>
    public static SceneObject[]? ReadRoots(string name)
    {
        if (Packaged.LocateScene(name) is var (source, path))
            return Packaged.Read(source, path, file => new TreeReader(file).ReadScene());

        Log.Error($"There is no scene \"{name}\".");
        return null;
    }

    /// <summary>The roots of all scenes, in a list that the caller disposes.</summary>
    internal static Scratch<SceneObject> AllRoots()
    {
        var all = new Scratch<SceneObject>();
        all.List.AddRange(Main.roots);
        foreach (var scene in Present)
            all.List.AddRange(scene.roots);
        all.List.AddRange(Kept.roots);
        return all;
    }

    internal static void FillMain(string? name, SceneObject[] roots)
    {
        if (name == null)
            return;

        Main.Name = BareName(name);
        Main.Fill(roots);
    }

    /// <summary>Goes on with the loads that were asked for, in their order, while the step's budget lasts.</summary>
    internal static void AdvanceLoads()
    {
        var start = Stopwatch.GetTimestamp();
        for (var left = Asked.Count; left > 0; left--)
        {
            var loading = Asked.Peek();
            while (loading.Parts?.MoveNext() == true)
            {
                if (!loading.Parts.Current || HasUsed(PartsShare))
                    return;
            }

            Asked.Dequeue();
            loading.Succeeded = loading.Work();
            Arrived.Add(loading);
            if (GameLoop.EvensSteps && HasUsed(1))
                break;
        }

        bool HasUsed(float share) =>
            Stopwatch.GetElapsedTime(start).TotalMilliseconds > Packaged.LoadBudget * share;
    }

    internal static void FinishLoads()
    {
        foreach (var loading in Arrived)
            loading.Done = true;
        Arrived.Clear();
    }

    internal static void DestroyAll()
    {
        while (Present.Count > 0)
        {
            var newest = Present[^1];
            Present.Remove(newest);
            newest.DestroyRoots();
        }

        // Last hooks may make new objects, whose last hooks may make more.
        for (var round = 0; round < MostRoundsOfDestruction && Main.roots.Count + Kept.roots.Count > 0; round++)
        {
            Main.DestroyRoots();
            Kept.DestroyRoots();
        }
    }

    internal static void Reset()
    {
        Asked.Clear();
        Arrived.Clear();
        LoadedHandlers.Clear();
        UnloadedHandlers.Clear();
        (Main, Kept) = (new Scene("Main"), new Scene("Kept"));
    }

    internal void AddRoot(SceneObject root)
    {
        root.RootOf = this;
        roots.Add(root);
    }

    internal void RemoveRoot(SceneObject root)
    {
        root.RootOf = null;
        if (roots.Count > 0 && roots.LastIndexOf(root) is >= 0 and var at)
            roots.RemoveAt(at);
    }

    static string BareName(string name) => name.Contains('/') ? Path.GetFileNameWithoutExtension(name) : name;

    static IEnumerable<bool> ReadParts(string name) =>
        Packaged.LocateScene(name) is var (source, path) ? Packaged.ReadPartsOf(source, path, []) : [];

    static Loading Ask(Func<bool> work, IEnumerator<bool>? parts = null)
    {
        var loading = new Loading(work, parts);
        Asked.Enqueue(loading);
        return loading;
    }

    void Fill(SceneObject[] read)
    {
        Array.ForEach(read, AddRoot);
        SceneObject.BringToLife(read);
        LoadedHandlers.Raise(this);
    }

    void DestroyRoots()
    {
        // Taken out first, or each would be searched for in the list.
        var leaving = roots.ToArray();
        roots.Clear();
        foreach (var root in leaving)
        {
            if (root.RootOf == this)
                EngineObject.DestroyNow(root);
        }
    }
}
