namespace Dravon.Engine;

// Searches look at the object itself first, then depth first in child order, and pass over what is doomed.
public sealed partial class SceneObject
{
    /// <typeparam name="T">A component class or an interface.</typeparam>
    public T? Get<T>() where T : class
    {
        foreach (var component in components)
        {
            if (!component.Doomed && component is T match)
                return match;
        }

        return Transform as T;
    }

    public Component? Get(Type type)
    {
        foreach (var component in components)
        {
            if (!component.Doomed && type.IsInstanceOfType(component))
                return component;
        }

        return type.IsInstanceOfType(Transform) ? Transform : null;
    }

    public T[] GetAll<T>() where T : class
    {
        using var found = new Scratch<T>();
        AddAll(found.List);
        return [.. found.List];
    }

    /// <summary>On itself, then on its ancestors.</summary>
    public T? Above<T>() where T : class
    {
        for (var at = Transform; at != null; at = at.Parent)
        {
            if (at.Host.Get<T>() is { } found)
                return found;
        }

        return null;
    }

    public T? Below<T>(bool inactive = true) where T : class
    {
        if (!inactive && !active)
            return null;

        var found = Get<T>();
        for (var i = 0; found == null && i < Transform.ChildCount; i++)
            found = LivingChild(i).Alive?.Below<T>(inactive);
        return found;
    }

    public T[] AllBelow<T>(bool inactive = true) where T : class
    {
        using var found = new Scratch<T>();
        AddAllBelow(found.List, inactive);
        return [.. found.List];
    }

    public void AllBelow<T>(List<T> into, bool inactive = true) where T : class
    {
        into.Clear();
        AddAllBelow(into, inactive);
    }

    public SceneObject? Below(string name) => Below(name.AsSpan(), inactive: true);

    /// <summary>The first component of this type on an object of this name.</summary>
    public T? Below<T>(string name) where T : class
    {
        var found = Name == name ? Get<T>() : null;
        for (var i = 0; found == null && i < Transform.ChildCount; i++)
            found = LivingChild(i).Alive?.Below<T>(name);
        return found;
    }

    /// <summary>
    /// As <see cref="Below{T}(string)"/>, for what must be there. A missing one is logged, and a hidden stand-in
    /// takes its place, so that the rest of the screen still works.
    /// </summary>
    public T Need<T>(string name) where T : Component =>
        Below<T>(name).Alive ?? StandInFor(name, typeof(T).Name).Add<T>();

    /// <inheritdoc cref="Need{T}(string)"/>
    public SceneObject Need(string name) => Below(name).Alive ?? StandInFor(name, "object");

    /// <summary>Follows names parted by slashes, each a direct child of the one before.</summary>
    public SceneObject? AtPath(ReadOnlySpan<char> path)
    {
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var found = LivingChild(i).Alive?.Matching(path);
            if (found != null)
                return found;
        }

        return null;
    }

    /// <summary>The oldest one on an active object of any scene.</summary>
    public static T? First<T>() where T : class => First(typeof(T)) as T;

    public static Component? First(Type type)
    {
        Component? oldest = null;
        foreach (var list in ComponentRegister.Of(type))
        {
            foreach (var component in list)
            {
                if (IsFindable(component, inactive: false) && (oldest == null || component.Id < oldest.Id))
                    oldest = component;
            }
        }

        return oldest;
    }

    /// <summary>Those of all scenes, oldest first.</summary>
    public static T[] All<T>(bool inactive = true) where T : class
    {
        using var found = new Scratch<T>();
        All(found.List, inactive);
        return [.. found.List];
    }

    public static void All<T>(List<T> into, bool inactive = true) where T : class
    {
        into.Clear();
        if (typeof(T) == typeof(Transform) || typeof(T) == typeof(SceneObject))
        {
            // Every object has these, so the register would only repeat the tree.
            using var roots = Scene.AllRoots();
            foreach (var root in roots.List)
            {
                foreach (var transform in root.Doomed ? [] : root.AllBelow<Transform>(inactive))
                    into.Add(transform as T ?? (T)(object)transform.Host);
            }

            return;
        }

        foreach (var list in ComponentRegister.Of(typeof(T)))
        {
            foreach (var component in list)
            {
                if (IsFindable(component, inactive))
                    into.Add((T)(object)component);
            }
        }

        into.Sort(static (a, b) => ((Component)(object)a).Id.CompareTo(((Component)(object)b).Id));
    }

    /// <summary>Searches all scenes for a name, or for a path from a root such as "Global Scenes/Hud".</summary>
    public static SceneObject? Named(string name, bool inactive = false)
    {
        using var roots = Scene.AllRoots();
        foreach (var root in roots.List)
        {
            var found = root.Doomed ? null : root.Matching(name).Alive ?? root.Below(name, inactive);
            if (found != null && (inactive || found.ActiveInHierarchy))
                return found;
        }

        return null;
    }

    internal void AddAllBelow<T>(List<T> into, bool inactive) where T : class
    {
        if (!inactive && !active)
            return;

        AddAll(into);
        for (var i = 0; i < Transform.ChildCount; i++)
            LivingChild(i).Alive?.AddAllBelow(into, inactive);
    }

    static bool IsFindable(Component component, bool inactive)
    {
        if (component.Doomed || !(inactive || component.Host.ActiveInHierarchy))
            return false;

        for (var at = component.Transform; at != null; at = at.Parent)
        {
            if (at.Host.Doomed)
                return false;
        }

        return true;
    }

    void AddAll<T>(List<T> into) where T : class
    {
        if (Transform is T transform)
            into.Add(transform);
        foreach (var component in components)
        {
            if (!component.Doomed && component is T match)
                into.Add(match);
        }
    }

    SceneObject? Below(ReadOnlySpan<char> name, bool inactive)
    {
        if (!inactive && !active)
            return null;

        var found = name.SequenceEqual(Name) ? this : null;
        for (var i = 0; found == null && i < Transform.ChildCount; i++)
            found = LivingChild(i).Alive?.Below(name, inactive);
        return found;
    }

    /// <summary>Follows a path that begins with its own name. Names may hold slashes themselves.</summary>
    internal SceneObject? Matching(ReadOnlySpan<char> path)
    {
        if (!path.StartsWith(Name))
            return null;

        if (path.Length == Name.Length)
            return this;

        return path[Name.Length] == '/' ? AtPath(path[(Name.Length + 1)..]) : null;
    }

    SceneObject StandInFor(string name, string what)
    {
        Log.WrongName(what, name, Path);
        var standIn = new SceneObject(name) { Active = false };
        standIn.Transform.SetParent(Transform, keepWorld: false);
        return standIn;
    }

    SceneObject? LivingChild(int index)
    {
        var child = Transform.Child(index).Host;
        return child.Doomed ? null : child;
    }
}
