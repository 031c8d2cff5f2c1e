using System.Xml;

namespace Dravon.Engine;

/// <summary>All content by path. Each file is read once and shared; what is missing or broken is null.</summary>
public static partial class Packaged
{
    /// <summary>Of the budget: the step must also lay out and draw what is made.</summary>
    const float ShareToShow = 0.4f;

    static readonly List<ContentSource> Sources = []; // the newest is asked first
    static readonly Dictionary<(ContentSource Source, string Path), Entry> Entries = [];
    static readonly List<Entry> Reading = []; // each was asked for by the one before

    /// <summary>Milliseconds after which a step begins no more of the loads that do not have to finish at once.</summary>
    public static float LoadBudget { get; set; } = 8;

    /// <summary>
    /// Yield it before a load that does not have to finish at once, and between the parts of other long work: it holds
    /// while the step's budget is spent.
    /// </summary>
    public static Wait Room { get; } = new RoomToLoad(share: 1);

    /// <summary>The same before a part of a screen, which the step must also lay out and draw.</summary>
    public static Wait RoomToShow { get; } = new RoomToLoad(ShareToShow);

    /// <summary>
    /// Lets one part of a screen pass in each step: for parts that cost little to make and much to lay out.
    /// </summary>
    public static Wait Turn { get; } = new TurnToShow();

    internal static IEnumerable<EngineObject> Loaded =>
        Entries.Values.SelectMany(entry => entry.Assets).Where(asset => asset != null);

    /// <param name="path">
    /// From the content's root; the extension may be left out, "#name" picks a part of the file.
    /// </param>
    /// <typeparam name="T">An asset class, or a component on the root of a template.</typeparam>
    public static T? Load<T>(string path) where T : EngineObject => (T?)Load(typeof(T), path);

    public static EngineObject? Load(Type type, string path) =>
        Search(type, path, static (source, key) => source.At(key));

    /// <param name="fileName">Without folders and extension, in any case.</param>
    public static T? Find<T>(string fileName) where T : EngineObject => (T?)Find(typeof(T), fileName);

    public static EngineObject? Find(Type type, string fileName) =>
        Search(type, fileName, static (source, key) => source.Named(key));

    /// <summary>What content means by this text: a path, or else a bare file name.</summary>
    public static T? Named<T>(string text) where T : EngineObject => Load<T>(text).Alive ?? Find<T>(text);

    /// <summary>The asset of a file and all its parts, as far as they are of this kind.</summary>
    public static T[] LoadAll<T>(string path) where T : EngineObject =>
        Locate(path) is var (source, file) ? [.. Open(source, file).Assets.OfType<T>()] : [];

    public static bool Exists(string path) => Locate(path) != null;

    /// <summary>The file as it is, whatever its kind. It is not kept.</summary>
    public static byte[]? ReadBytes(string path) =>
        Locate(path) is var (source, file) ? Read(source, file, f => f.Bytes) : null;

    /// <summary>The paths of all files that begin and end so.</summary>
    public static List<string> List(string folder = "", string extension = "") =>
    [
        .. Sources.SelectMany(source => source.Paths)
            .Where(path => path.StartsWith(folder, StringComparison.OrdinalIgnoreCase)
                && path.EndsWith(extension, StringComparison.OrdinalIgnoreCase))
            .Distinct(),
    ];

    /// <summary>
    /// Lets go of the assets that nothing refers to any more, and collects garbage: beside the game, if its steps are
    /// to stay short.
    /// </summary>
    public static Wait ReleaseUnused()
    {
        foreach (var entry in Entries.Values)
            entry.Loosen();
        if (GameLoop.EvensSteps)
            return new Releasing(GarbageBreaks.CollectAll());

        GC.Collect();
        GC.WaitForPendingFinalizers();
        ForgetLost();
        return Wait.Frame;
    }

    internal static void Mount(ContentSource source) => Sources.Add(source);

    /// <param name="withObjects">Whether what was read from it is destroyed too.</param>
    internal static void Unmount(ContentSource source, bool withObjects)
    {
        Sources.Remove(source);
        foreach (var (key, entry) in Entries.Where(pair => pair.Key.Source == source).ToList())
        {
            Entries.Remove(key);
            if (withObjects)
                Array.ForEach(entry.Assets, EngineObject.DestroyNow);
        }
    }

    internal static void Reset()
    {
        while (Sources.Count > 0)
        {
            (Sources[^1] as BundleSource)?.CloseAll();
            Unmount(Sources[^1], withObjects: true);
        }

        (installed, InstalledIsDamaged, LoadBudget) = (null, false, 8);
    }

    /// <summary>The scene of this name or path.</summary>
    internal static (ContentSource Source, string Path)? LocateScene(string name)
    {
        for (var i = Sources.Count - 1; i >= 0; i--)
        {
            foreach (var file in name.Contains('/') ? Sources[i].At(name) : Sources[i].Named(name))
            {
                if (file.EndsWith(".scene", StringComparison.OrdinalIgnoreCase))
                    return (Sources[i], file);
            }
        }

        return null;
    }

    /// <summary>
    /// Runs a reader on a file. This is the door: whatever is wrong with the file ends here, in the log.
    /// </summary>
    internal static T? Read<T>(ContentSource source, string path, Func<ContentFile, T?> reader) where T : class
    {
        try
        {
            return reader(TakePrepared(source, path) ?? new ContentFile(path, source.Read(path)));
        }
        catch (XmlException e)
        {
            Log.Error($"{path}({e.LineNumber}): {e.Message}");
        }
        catch (Exception e)
        {
            Log.Error($"{path} cannot be read", e);
            InstalledIsDamaged |= source == installed && (e is IOException or UnauthorizedAccessException);
        }

        return null;
    }

    /// <summary>The asset of one file, or one of its parts.</summary>
    internal static EngineObject? Pick(ContentSource source, string file, Type type, string? part)
    {
        var onTemplate = type.IsInterface || typeof(Component).IsAssignableFrom(type);
        if (part == null && !AssetReaders.For(file).MayMake(onTemplate ? typeof(SceneObject) : type))
            return null;

        var assets = Open(source, file).Assets;
        if (part != null)
            return Array.Find(assets, asset => type.IsInstanceOfType(asset) && asset.Name == part);

        return assets switch
        {
            [SceneObject template, ..] when onTemplate => template.Get(type),
            [var asset, ..] when type.IsInstanceOfType(asset) => asset,
            _ => null,
        };
    }

    static EngineObject? Search(Type type, string key, Func<ContentSource, string, IReadOnlyList<string>> files)
    {
        var hash = key.IndexOf('#');
        var part = hash < 0 ? null : key[(hash + 1)..];
        for (var i = Sources.Count - 1; i >= 0; i--)
        {
            var candidates = files(Sources[i], hash < 0 ? key : key[..hash]);
            for (var k = 0; k < candidates.Count; k++)
            {
                // A template that wraps the model of the same name is looking for that model.
                if (candidates.Count > 1 && Reading.Count > 0 && Reading[^1].Path == candidates[k])
                    continue;

                var found = Pick(Sources[i], candidates[k], type, part);
                if (found != null)
                    return found;
            }
        }

        return null;
    }

    static (ContentSource Source, string Path)? Locate(string path)
    {
        for (var i = Sources.Count - 1; i >= 0; i--)
        {
            if (Sources[i].At(path) is [var file, ..])
                return (Sources[i], file);
        }

        return null;
    }

    static Entry Open(ContentSource source, string path)
    {
        if (Entries.TryGetValue((source, path), out var entry) && Reading.Contains(entry))
        {
            Log.Error($"{path} needs itself: {string.Join(" > ", Reading.Select(link => link.Path))} > {path}");
            return entry;
        }

        if (entry == null || !entry.IsCurrent)
        {
            if (entry != null)
                Forget((source, path), entry);
            Entries[(source, path)] = entry = new Entry(source, path);
            Reading.Add(entry);
            entry.Assets = Read(source, path, ReadAssets) ?? [];
            Reading.RemoveAt(Reading.Count - 1);
        }

        if (Reading.Count > 0)
            Reading[^1].Uses.Add((source, path));
        else if (!lending)
            entry.Given = true;

        // A template holds a copy of those it uses, so it is old when they are.
        if (Reading.Count > 0 && entry.Assets is [SceneObject, ..])
            Reading[^1].MadeFrom.UnionWith(entry.MadeFrom);
        return entry;
    }

    /// <summary>
    /// Copies of a template outlive it, and they refer to all that it did. With the entry goes the only record of
    /// that, so no closing bundle may destroy those assets any more.
    /// </summary>
    static void Forget((ContentSource Source, string Path) key, Entry entry)
    {
        Entries.Remove(key);
        foreach (var use in entry.Uses)
        {
            if (Entries.TryGetValue(use, out var used))
                used.Given = true;
        }
    }

    static void ForgetLost()
    {
        foreach (var (key, entry) in Entries)
        {
            if (!entry.Tighten())
                Forget(key, entry);
        }
    }

    static EngineObject[]? ReadAssets(ContentFile file)
    {
        var asset = AssetReaders.For(file.Path).Read(file);
        if (asset == null)
            return null;

        if (asset.Name.Length == 0)
            asset.Name = file.Name;
        return [asset, .. file.Parts];
    }

    sealed class Releasing(Wait collection) : Wait
    {
        public override bool Holds
        {
            get
            {
                if (collection.Holds)
                    return true;

                ForgetLost();
                return false;
            }
        }
    }

    sealed class RoomToLoad(float share) : Wait
    {
        /// <summary>Since when it has held, and when it was last asked then.</summary>
        int? heldSince;
        int heldInFrame;

        /// <summary>Where every step is a long one, every other still gives room.</summary>
        public override bool Holds
        {
            get
            {
                if (GameLoop.EvensSteps && GameLoop.StepTime.TotalMilliseconds > LoadBudget * share)
                {
                    if (heldSince == null || Clock.Frame - heldInFrame is not (0 or 1))
                        heldSince = Clock.Frame;
                    heldInFrame = Clock.Frame;
                    if (heldInFrame - heldSince < 2)
                        return true;
                }

                heldSince = null;
                return false;
            }
        }
    }

    sealed class TurnToShow : Wait
    {
        int takenInFrame;

        public override bool Holds
        {
            get
            {
                if (GameLoop.EvensSteps && takenInFrame == Clock.Frame)
                    return true;

                takenInFrame = Clock.Frame;
                return false;
            }
        }
    }

    sealed class Entry(ContentSource source, string path)
    {
        /// <summary>Its assets while the collector looks for those that nobody holds.</summary>
        WeakReference<EngineObject>[]? loose;

        bool lost;

        public string Path => path;

        /// <summary>The file's asset, then its parts. None if it is broken.</summary>
        public EngineObject[] Assets
        {
            get
            {
                Tighten();
                return field;
            }

            set;
        } = [];

        public HashSet<(ContentSource Source, string Path, long Stamp)> MadeFrom { get; } =
            [(source, path, source.Stamp(path))];

        /// <summary>The files that were asked for while this one was read.</summary>
        public HashSet<(ContentSource Source, string Path)> Uses { get; } = [];

        /// <summary>Somebody has it who holds no bundle for it, so only the garbage collector may end it.</summary>
        public bool Given { get; set; }

        public bool IsCurrent => Tighten() && (Assets.Length == 0 || Assets[0] != null)
            && MadeFrom.All(static file => file.Source.Stamp(file.Path) == file.Stamp);

        public void Loosen()
        {
            var assets = Assets;
            (loose, Assets) = (Array.ConvertAll(assets, asset => new WeakReference<EngineObject>(asset)), []);
        }

        /// <returns>False once it has lost assets that nobody held, or if it never had any.</returns>
        public bool Tighten()
        {
            if (loose is not { } held)
                return !lost;

            loose = null;
            Assets = [.. held.Select(weak => weak.TryGetTarget(out var asset) ? asset : null).OfType<EngineObject>()];
            lost |= Assets.Length == 0 || Assets.Length < held.Length;
            return !lost;
        }
    }
}
