namespace Dravon.Engine;

/// <summary>
/// A node of the object tree and the components it carries. One that belongs to no scene is a template.
/// </summary>
public sealed partial class SceneObject : EngineObject
{
    readonly List<Component> components = [];
    bool active = true;

    /// <summary>Makes an active object at the top of the main scene.</summary>
    public SceneObject(string name, params Type[] components)
    {
        Name = name;
        Transform = Transform.New(this);
        ActiveInHierarchy = true;
        Scene.Main.AddRoot(this);
        foreach (var type in components)
            Add(type);
    }

    /// <summary>Makes a node of a tree that is still being built: it is in no scene and runs no hook.</summary>
    SceneObject(string name, SceneObject? parent)
    {
        Name = name;
        IsTemplate = true;
        Transform = Transform.New(this);
        if (parent != null)
            Transform.Attach(parent.Transform);
    }

    public Transform Transform { get; }

    /// <summary>Its own switch. Setting it runs the hooks of the whole subtree inside the assignment.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value)
                return;

            active = value;
            RefreshActivity();
        }
    }

    public bool ActiveInHierarchy { get; private set; }

    public int Layer
    {
        get;
        set
        {
            LayerChanges += field != value && ActiveInHierarchy ? 1 : 0;
            field = value;
        }
    }

    public string Tag { get; set; } = "";

    public bool IsStatic { get; set; }

    public bool IsTemplate { get; private set; }

    /// <summary>Null for a template.</summary>
    public Scene? Scene => Transform.Root.Host.RootOf;

    /// <summary>The names from its root down to itself, parted by slashes.</summary>
    public string Path => ReferenceEquals(Transform.Parent, null) ? Name : $"{Transform.Parent.Host.Path}/{Name}";

    /// <summary>All but the transform, in the order in which they were added.</summary>
    public IReadOnlyList<Component> Components => components;

    /// <summary>The scene that lists it as a root.</summary>
    internal Scene? RootOf { get; set; }

    /// <summary>Counts how often an active object has changed its layer.</summary>
    internal static int LayerChanges { get; private set; }

    /// <summary>Makes a template, or a further node of one. Its components never run.</summary>
    public static SceneObject NewTemplate(string name, SceneObject? parent = null) => new(name, parent);

    public T Add<T>() where T : Component => (T)Add(typeof(T));

    public Component Add(Type type)
    {
        var component = (Component)Activator.CreateInstance(type, nonPublic: true)!;
        component.Host = this;
        components.Add(component);
        if (!IsTemplate && !Gone)
        {
            ComponentRegister.Add(component);
            component.Refresh();
        }

        return component;
    }

    public T GetOrAdd<T>() where T : Component => Get<T>().Alive ?? Add<T>();

    public void SetLayer(int layer, bool below)
    {
        Layer = layer;
        for (var i = 0; below && i < Transform.ChildCount; i++)
            Transform.Child(i).Host.SetLayer(layer, below);
    }

    /// <summary>Lets it, and the whole tree it stands in, survive the unloading of scenes.</summary>
    public void KeepForever()
    {
        if (IsTemplate || Ending)
            return;

        var root = Transform.Root.Host;
        root.RootOf?.RemoveRoot(root);
        Scene.Kept.AddRoot(root);
    }

    /// <summary>
    /// Calls the <see cref="CallableAttribute"/> methods of this name on its components, if it is active.
    /// </summary>
    /// <returns>Whether anybody answered.</returns>
    public bool Send(string method, object? argument = null)
    {
        if (!ActiveInHierarchy)
            return false;

        var answered = false;
        using var receivers = new Scratch<Component>();
        receivers.List.AddRange(components);
        foreach (var component in receivers.List)
            answered |= component != null && CallTable.Call(component, method, argument);
        return answered;
    }

    public override string ToString() => Path;

    internal void Remove(Component component) => components.Remove(component);

    /// <summary>Turns finished trees into members of a scene. All are in place before the first hook runs.</summary>
    internal static void BringToLife(ReadOnlySpan<SceneObject> roots)
    {
        using var changed = new Scratch<Component>();
        foreach (var root in roots)
        {
            root.Register();
            root.SpreadActivity(changed.List);
        }

        foreach (var component in changed.List)
            component.Refresh();
    }

    /// <summary>Runs what follows from a new switch or a new parent.</summary>
    internal void RefreshActivity()
    {
        using var changed = new Scratch<Component>();
        SpreadActivity(changed.List);
        foreach (var component in changed.List)
            component.Refresh();
    }

    internal void TellParentChanged()
    {
        using var below = new Scratch<Component>();
        CollectComponents(below.List);
        foreach (var component in below.List)
            component.TellParentChanged();
    }

    internal void TellChildrenChanged()
    {
        for (var i = 0; i < components.Count && !Ending; i++)
            components[i].TellChildrenChanged();
    }

    private protected override void End()
    {
        using var ending = new Scratch<Component>();
        do
        {
            // A last hook may add components or children: they go too.
            ending.List.Clear();
            BeginEnd(ending.List);
            foreach (var component in ending.List)
                component.RunLastHook();
        }
        while (ending.List.Count > 0);

        var parent = Transform.Parent;
        RootOf?.RemoveRoot(this);
        Transform.Detach();
        Vanish();
        parent.Alive?.Host.TellChildrenChanged();
    }

    /// <summary>Switches the subtree off for good. A child that a hook moves away before its turn lives on.</summary>
    /// <param name="ending">Takes the components whose last hook is still to run.</param>
    void BeginEnd(List<Component> ending)
    {
        Ending = true;
        using var own = new Scratch<Component>();
        own.List.AddRange(components);
        foreach (var component in own.List)
        {
            if (component.BeginEnd())
                ending.Add(component);
        }

        using var children = new Scratch<Transform>();
        Transform.Children(children.List);
        foreach (var child in children.List)
        {
            if (ReferenceEquals(child.Parent, Transform))
                child.Host.BeginEnd(ending);
        }
    }

    /// <summary>Whoever still holds a piece of it, by oversight, must not hold all that stood around the piece.</summary>
    void Vanish()
    {
        Doomed = Ending = Gone = true;
        ActiveInHierarchy = false;
        Transform.Vanish();
        foreach (var component in components)
            component.Vanish();
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.Child(i).Host.Vanish();

        components.Clear();
        Transform.DropChildren();
    }

    void Register()
    {
        IsTemplate = false;
        foreach (var component in components)
            ComponentRegister.Add(component);
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.Child(i).Host.Register();
    }

    void SpreadActivity(List<Component> changed)
    {
        var parent = Transform.Parent;
        var now = active && !IsTemplate && !Gone && (parent == null || parent.Host.ActiveInHierarchy);
        if (now == ActiveInHierarchy)
            return;

        ActiveInHierarchy = now;
        changed.AddRange(components);
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.Child(i).Host.SpreadActivity(changed);
    }

    void CollectComponents(List<Component> into)
    {
        into.AddRange(components);
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.Child(i).Host.CollectComponents(into);
    }
}
