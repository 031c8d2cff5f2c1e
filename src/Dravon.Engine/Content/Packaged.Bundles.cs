namespace Dravon.Engine;

public static partial class Packaged
{
    static BundleSource? installed;
    static bool lending;

    /// <summary>Since the last <see cref="Install"/> a bundle could not be read: what lies in it is missing.</summary>
    public static bool InstalledIsDamaged { get; private set; }

    /// <summary>
    /// Tells which bundle file holds which path, in place of an earlier call. From then on content finds what it
    /// refers to exactly as in a folder, whether the bundle is open or not.
    /// </summary>
    public static void Install(IEnumerable<(string Path, string File)> contents)
    {
        if (installed != null)
            Unmount(installed, withObjects: false);
        Mount(installed = new BundleSource(contents));
        InstalledIsDamaged = false;
    }

    /// <returns>Null, with a log line, if the file is no bundle or is open already.</returns>
    public static Bundle? Open(string file) => Open(file, () => new BundleFile(file));

    public static Opening OpenAsync(string file) => new(file);

    /// <param name="read">Gives the file's table, which another thread may have read, or throws why it cannot.</param>
    internal static Bundle? Open(string file, Func<BundleFile> read)
    {
        BundleFile stored;
        try
        {
            stored = read();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{file} cannot be opened: {e.Message}");
            InstalledIsDamaged = true;
            return null;
        }

        var source = installed;
        if (source == null || !source.Covers(file))
            Mount(source = new BundleSource(stored.Paths.Select(path => (path, file))));
        if (source.Open(file, stored))
            return new Bundle(source, file, stored.Paths);

        stored.Dispose();
        Log.Error($"{file} is open already.");
        return null;
    }

    /// <summary>A load whose result, and all that it is made of, may be destroyed when its bundle closes.</summary>
    internal static EngineObject? Lend(BundleSource source, string path, Type type)
    {
        var before = lending;
        lending = true;
        var asset = Pick(source, path, type, part: null);
        lending = before;
        return asset;
    }

    internal static void Close(BundleSource source, string file, bool withObjects)
    {
        source.Close(file);
        foreach (var (key, entry) in Entries)
            entry.Given |= !withObjects && key.Source == source && source.IsIn(key.Path, file);

        if (withObjects)
            DestroyUnneeded();
        if (source != installed)
            Unmount(source, withObjects: false);
    }

    static void DestroyUnneeded()
    {
        var needed = new HashSet<Entry>();
        foreach (var (key, entry) in Entries)
        {
            if (entry.Given || key.Source is not BundleSource bundles || bundles.IsOpen(key.Path))
                Mark(entry);
        }

        foreach (var (key, entry) in Entries.Where(pair => !needed.Contains(pair.Value)).ToList())
        {
            Entries.Remove(key);
            Array.ForEach(entry.Assets, EngineObject.DestroyNow);
        }

        void Mark(Entry entry)
        {
            if (!needed.Add(entry))
                return;

            foreach (var key in entry.Uses)
            {
                if (Entries.TryGetValue(key, out var used))
                    Mark(used);
            }
        }
    }
}
