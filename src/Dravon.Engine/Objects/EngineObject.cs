using System.Diagnostics.CodeAnalysis;

namespace Dravon.Engine;

/// <summary>Anything the engine keeps: scene objects, components and assets. Once destroyed it equals null.</summary>
public abstract class EngineObject
{
    static int lastId;

    /// <summary>Even, and never used twice in a run.</summary>
    public int Id { get; } = Interlocked.Add(ref lastId, 2);

    [Runtime]
    public virtual string Name { get; set; } = "";

    /// <summary>It will go with the next sweep; until then only look-ups pass over it.</summary>
    internal bool Doomed { get; set; }

    /// <summary>Its last hooks are running or have run.</summary>
    internal bool Ending { get; private protected set; }

    internal bool Gone { get; private protected set; }

    public static bool operator ==(EngineObject? a, EngineObject? b) =>
        ReferenceEquals(a, b) || (ReferenceEquals(a, null) ? b!.Gone : ReferenceEquals(b, null) && a.Gone);

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    /// <summary>
    /// Destroys it at the next sweep, or at the first one after <paramref name="delay"/> of scaled time.
    /// </summary>
    public static void Destroy(EngineObject? what, float delay = 0)
    {
        if (what != null)
            Sweeper.Add(what, delay);
    }

    public static void DestroyNow(EngineObject? what)
    {
        if (what == null || what.Ending)
            return;

        what.Doomed = what.Ending = true;
        what.End();
    }

    /// <summary>Every one that is in a scene or was loaded from content, templates included.</summary>
    public static T[] InMemory<T>() where T : class
    {
        List<T> found = [.. SceneObject.All<T>()];
        foreach (var asset in Packaged.Loaded)
        {
            if (asset is SceneObject template && typeof(T) != typeof(SceneObject))
                template.AddAllBelow(found, inactive: true);
            else if (asset is T match)
                found.Add(match);
        }

        return [.. found];
    }

    public override bool Equals([NotNullWhen(true)] object? obj) => ReferenceEquals(this, obj);

    public override int GetHashCode() => Id;

    public override string ToString() => $"{Name} ({GetType().Name})";

    /// <summary>The last hook: the place to give back what the collector cannot.</summary>
    protected virtual void OnDestroyed()
    {
    }

    private protected virtual void End()
    {
        RunDestroyedHook();
        Gone = true;
    }

    private protected void RunDestroyedHook()
    {
        try
        {
            OnDestroyed();
        }
        catch (Exception e)
        {
            Log.Error($"{this}: {nameof(OnDestroyed)}", e);
        }
    }
}
