using System.Xml.Linq;

namespace Dravon.Engine;

public static partial class Packaged
{
    const float RestSeconds = 0.5f;

    /// <summary>Another core mostly needs no longer for a file, and then the step need not end for it.</summary>
    const int ShortWaitMs = 1;

    /// <summary>Apart from <see cref="RoomToShow"/>, or on a slow machine it would take the turns of what opens.</summary>
    static readonly RoomToLoad RoomAtRest = new(ShareToShow);

    static (ContentSource Source, ContentFile File)? prepared;

    /// <summary>
    /// As <see cref="RoomToShow"/>, but it also holds while the player waits for a level or is touching something, and
    /// until the code is compiled and the garbage collected that would get in his way.
    /// </summary>
    public static Wait Rest { get; } = Wait.While(IsBusy);

    /// <summary>
    /// Reads a file and all that it refers to, one after the other, so that whoever loads it next finds it there. Where
    /// steps need not be short it does nothing, for that is more work than a plain load.
    /// </summary>
    /// <param name="room">Passed before each file: <see cref="Room"/> or <see cref="Rest"/>.</param>
    public static Steps ReadAhead(string path, Wait room)
    {
        if (!GameLoop.EvensSteps || GameLoop.Hurried || Locate(path) is not var (source, file))
            yield break;

        yield return room;
        foreach (var hasRead in ReadAll(source, file, []))
            yield return hasRead ? room : Wait.Frame;
    }

    /// <summary>Reads the files that this one refers to, those first that others are made of.</summary>
    /// <returns>True after each file, and false to wait for another core.</returns>
    internal static IEnumerable<bool> ReadPartsOf(ContentSource source, string path, HashSet<string> seen)
    {
        if (Path.GetExtension(path) is not (".scene" or ".prefab" or ".controller"))
            yield break;

        var words = Read(source, path, file => file.Xml())?.DescendantsAndSelf().Attributes()
            .Where(attribute => attribute.Value.Contains('/'))
            .SelectMany(attribute => attribute.Value.Split([' ', ',', ';'], StringSplitOptions.RemoveEmptyEntries));
        foreach (var word in words ?? [])
        {
            if (Locate(word.Split('#')[0]) is not var (holder, part))
                continue;

            foreach (var hasRead in ReadAll(holder, part, seen))
                yield return hasRead;
        }
    }

    static bool IsBusy() => GameLoop.EvensSteps
        && (GameLoop.Hurried || CodeAhead.IsDue || Shader.CompilesApart || Input.IdleSeconds < RestSeconds || !GarbageBreaks.HasRoom
            || RoomAtRest.Holds);

    static IEnumerable<bool> ReadAll(ContentSource source, string path, HashSet<string> seen)
    {
        if (!seen.Add(path) || Entries.ContainsKey((source, path)))
            yield break;

        foreach (var hasRead in ReadPartsOf(source, path, seen))
            yield return hasRead;

        var preparing = path.EndsWith(".glb", StringComparison.OrdinalIgnoreCase)
            ? Task.Run(() => PrepareModel(source, path))
            : null;
        while (preparing?.Wait(ShortWaitMs) == false)
            yield return false;

        // Nobody has it yet, so a closing bundle may take it along.
        var before = lending;
        (lending, prepared) = (true, preparing?.Result is { } file ? (source, file) : null);
        Open(source, path);
        (lending, prepared) = (before, null);
        yield return true;
    }

    /// <returns>Null if it cannot be read: then whoever loads it finds out why.</returns>
    static ContentFile? PrepareModel(ContentSource source, string path)
    {
        try
        {
            var file = new ContentFile(path, source.ReadApart(path));
            var reader = new ModelReader(file);
            reader.Prepare();
            file.Prepared = reader;
            return file;
        }
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            return null;
        }
    }

    static ContentFile? TakePrepared(ContentSource source, string path) =>
        prepared is var (holder, file) && holder == source && file.Path == path ? file : null;
}
