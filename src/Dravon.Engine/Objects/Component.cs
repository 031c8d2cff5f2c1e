namespace Dravon.Engine;

/// <summary>One ability of a scene object.</summary>
public abstract class Component : EngineObject
{
    bool enabled = true;
    bool creating;

    /// <summary>The object that carries it. Not yet known in a constructor or field initialiser.</summary>
    public SceneObject Host { get; internal set; } = null!;

    public Transform Transform => Host.Transform;

    [Runtime]
    public override string Name
    {
        get => Host.Name;
        set => Host.Name = value;
    }

    /// <summary>The component's own switch.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value)
                return;

            enabled = value;
            if (!ReferenceEquals(Host, null))
                Refresh();
        }
    }

    /// <summary>
    /// Switched on and on an active object: between <see cref="OnEnabled"/> and <see cref="OnDisabled"/>.
    /// </summary>
    public bool ActiveAndEnabled { get; private set; }

    /// <summary><see cref="OnCreated"/> has begun.</summary>
    public bool IsCreated { get; private set; }

    /// <summary>Its place in the register of its class; -1 in a template.</summary>
    internal int RegisterSlot { get; set; } = -1;

    /// <summary>
    /// What content wrote through setters, for want of storage. A copy takes these over the same way.
    /// </summary>
    internal List<(AuthoredMember Member, object? Value)>? AuthoredSetters { get; set; }

    public T? Get<T>() where T : class => Host.Get<T>();

    /// <summary>Takes over the authored members of another component of the same class.</summary>
    public void CopyFrom(Component other)
    {
        if (other.GetType() != GetType())
            throw new ArgumentException($"{this} cannot take the members of {other}.", nameof(other));

        // Off and on again, because no setter runs that could tell it of its new values.
        Enabled = false;
        new Copier().CopyMembers(other, this);
        Refresh();
    }

    public override string ToString() => $"{Host.Alive?.Path ?? "no object"} ({GetType().Name})";

    /// <summary>
    /// On a template, once the file that describes it has been read: the place to check and prepare what copies
    /// inherit.
    /// </summary>
    /// <param name="report">Tells of a fault, with the file and line of the component.</param>
    protected internal virtual void OnRead(Action<string> report)
    {
    }

    /// <summary>
    /// Once, when its object is active for the first time, whether or not the component is switched on.
    /// </summary>
    protected virtual void OnCreated()
    {
    }

    protected virtual void OnEnabled()
    {
    }

    protected virtual void OnDisabled()
    {
    }

    /// <summary>Its object, or one above it, has a new parent. Only for created components.</summary>
    protected virtual void OnParentChanged()
    {
    }

    /// <summary>
    /// Its object has gained or lost a child, or their order has changed. Only for created components.
    /// </summary>
    protected virtual void OnChildrenChanged()
    {
    }

    /// <summary>Runs the hooks that are due, given its own switch and its object's state. Safe to repeat.</summary>
    internal void Refresh()
    {
        if (Gone || creating)
            return;

        if (!IsCreated && Host.ActiveInHierarchy && !Ending)
        {
            IsCreated = creating = true;
            Guarded(static c => c.OnCreated(), nameof(OnCreated));
            creating = false;
        }

        var present = Host.ActiveInHierarchy && !Ending;
        var wanted = present && enabled;
        if (wanted != ActiveAndEnabled)
        {
            ActiveAndEnabled = wanted;
            Switched(wanted);
            if (wanted)
                Guarded(static c => c.OnEnabled(), nameof(OnEnabled));
            else
                Guarded(static c => c.OnDisabled(), nameof(OnDisabled));
        }

        if (!Host.ActiveInHierarchy || Ending)
            Deactivated();
    }

    internal void TellParentChanged()
    {
        if (IsCreated && !Ending)
            Guarded(static c => c.OnParentChanged(), nameof(OnParentChanged));
    }

    internal void TellChildrenChanged()
    {
        if (IsCreated && !Ending)
            Guarded(static c => c.OnChildrenChanged(), nameof(OnChildrenChanged));
    }

    /// <summary>The first half of destruction.</summary>
    /// <returns>False if its last hook is somebody else's to run.</returns>
    internal bool BeginEnd()
    {
        if (Ending)
            return false;

        Ending = true;
        Refresh();
        return true;
    }

    internal void RunLastHook()
    {
        if (IsCreated)
            RunDestroyedHook();
    }

    internal void Vanish()
    {
        Gone = true;
        ComponentRegister.Remove(this);
    }

    private protected virtual void Switched(bool on)
    {
    }

    private protected virtual void Deactivated()
    {
    }

    private protected override void End()
    {
        Refresh();
        RunLastHook();
        Vanish();
        Host.Remove(this);
    }

    void Guarded(Action<Component> hook, string name)
    {
        try
        {
            hook(this);
        }
        catch (Exception e)
        {
            Log.Error($"{this}: {name}", e);
        }
    }
}
