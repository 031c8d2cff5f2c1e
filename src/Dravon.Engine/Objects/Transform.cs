using System.Runtime.CompilerServices;

namespace Dravon.Engine;

/// <summary>
/// Where an object stands, and its place in the tree. World values are computed when read after a change.
/// </summary>
public sealed class Transform : Component
{
    const int BatchSize = 256;

    static readonly Matrix4x4 NoParent = Matrix4x4.Identity;

    // Drawing walks through thousands of transforms in each step. Made in batches, they lie side by side in memory.
    [ThreadStatic]
    static Queue<Transform>? batch;

    List<Transform>? children;
    Vector3 localPosition;
    Quaternion localRotation = Quaternion.Identity;
    Vector3 localScale = Vector3.One;

    // Descendants are at least as stale, so marking stops at the first that already is.
    Stale stale = Stale.Axes;
    int version;
    Matrix4x4 world;
    Quaternion worldRotation;

    Transform()
    {
    }

    public Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            if (localPosition == value)
                return;

            localPosition = value;
            Spoil(Stale.Place);
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            if (localRotation == value)
                return;

            localRotation = value.Normalized;
            Spoil(Stale.Axes);
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value)
                return;

            localScale = value;
            Spoil(Stale.Axes);
        }
    }

    public Vector3 LocalEulerAngles
    {
        get => localRotation.EulerAngles;
        set => LocalRotation = Quaternion.Euler(value);
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = Parent == null ? value : Parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Renew();
            return worldRotation;
        }
        set => LocalRotation = Parent == null ? value : Quaternion.Conjugate(Parent.Rotation) * value;
    }

    public Vector3 EulerAngles
    {
        get => Rotation.EulerAngles;
        set => Rotation = Quaternion.Euler(value);
    }

    /// <summary>
    /// Its size along its own axes. Only an estimate below a parent that is both turned and stretched.
    /// </summary>
    public Vector3 WorldScale
    {
        get
        {
            ref readonly var m = ref LocalToWorld;
            return new Vector3(
                Vector3.Dot(new Vector3(m.M11, m.M12, m.M13), Right),
                Vector3.Dot(new Vector3(m.M21, m.M22, m.M23), Up),
                Vector3.Dot(new Vector3(m.M31, m.M32, m.M33), Forward));
        }
    }

    public Vector3 Right => DirectionToWorld(Vector3.UnitX);

    public Vector3 Up => DirectionToWorld(Vector3.UnitY);

    public Vector3 Forward => DirectionToWorld(Vector3.UnitZ);

    /// <summary>For row vectors, as <see cref="Vector3.Transform(Vector3, Matrix4x4)"/> takes it.</summary>
    public ref readonly Matrix4x4 LocalToWorld
    {
        get
        {
            Renew();
            return ref world;
        }
    }

    /// <summary>Differs from its last reading if the object has moved in the world since.</summary>
    public int Version
    {
        get
        {
            Renew();
            return version;
        }
    }

    public Transform? Parent { get; private set; }

    public Transform Root
    {
        get
        {
            var root = this;
            while (!ReferenceEquals(root.Parent, null))
                root = root.Parent;
            return root;
        }
    }

    public int ChildCount => children?.Count ?? 0;

    /// <summary>Grows when it turns or is scaled in the world, but not when it only moves.</summary>
    internal int AxesVersion { get; private set; }

    /// <summary>The enabled colliders, bodies and joints of its object, which must hear when it moves.</summary>
    internal PhysicsPart? FirstPart { get; set; }

    /// <summary>
    /// <see cref="LocalToWorld"/> and <see cref="Version"/> at once, for who visits thousands in a step.
    /// </summary>
    internal ref readonly Matrix4x4 Read(out int version)
    {
        Renew();
        version = this.version;
        return ref world;
    }

    internal static Transform New(SceneObject host)
    {
        batch ??= new Queue<Transform>(BatchSize);
        for (var missing = batch.Count == 0 ? BatchSize : 0; missing > 0; missing--)
            batch.Enqueue(new Transform());

        var transform = batch.Dequeue();
        transform.Host = host;
        return transform;
    }

    public Transform Child(int index) => (children ?? [])[index];

    /// <summary>A list of its own: the tree may change while it is walked.</summary>
    public List<Transform> Children() => children == null ? [] : [.. children];

    public void Children(List<Transform> into)
    {
        into.Clear();
        if (children != null)
            into.AddRange(children);
    }

    /// <summary>Whether it is that transform or one of its descendants.</summary>
    public bool IsBelow(Transform ancestor)
    {
        var at = this;
        while (!ReferenceEquals(at, null) && !ReferenceEquals(at, ancestor))
            at = at.Parent;
        return !ReferenceEquals(at, null);
    }

    public void SetLocal(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        (localPosition, localRotation, localScale) = (position, rotation, scale);
        Spoil(Stale.Axes);
    }

    /// <summary>Makes it the last child of the parent, or a root of the scene it is in.</summary>
    /// <remarks>An object whose last hooks have begun stays where it is: it would live on half dead.</remarks>
    public void SetParent(Transform? parent, bool keepWorld = true)
    {
        parent = parent.Alive;
        if (ReferenceEquals(parent, Parent) || Host.Ending)
            return;

        if (parent != null && (parent.IsBelow(this) || parent.Host.IsTemplate != Host.IsTemplate))
        {
            Log.Error($"{Host} cannot be a child of {parent.Host}: it lies above it, or only one is a template.");
            return;
        }

        var (position, rotation, scale) = keepWorld ? (Position, Rotation, WorldScale) : default;
        var (formerParent, scene) = (Parent, Host.Scene);
        Host.RootOf?.RemoveRoot(Host);
        Detach();
        if (parent == null)
            scene?.AddRoot(Host);
        else
            Attach(parent);

        if (keepWorld)
        {
            Position = position;
            Rotation = rotation;
            localScale = Vector3.One;
            Spoil(Stale.Axes);
            LocalScale = DivideOrZero(scale, WorldScale);
        }

        Host.RefreshActivity();
        Host.TellParentChanged();
        formerParent.Alive?.Host.TellChildrenChanged();
        parent.Alive?.Host.TellChildrenChanged();
    }

    public Vector3 ToWorld(Vector3 point) => Vector3.Transform(point, LocalToWorld);

    /// <summary>An axis that is scaled to nothing gives 0.</summary>
    public Vector3 ToLocal(Vector3 point)
    {
        var inParent = Parent == null ? point : Parent.ToLocal(point);
        return DivideOrZero(
            Vector3.Transform(inParent - localPosition, Quaternion.Conjugate(localRotation)), localScale);
    }

    /// <summary>Turns only: scale does not count.</summary>
    public Vector3 DirectionToWorld(Vector3 direction) => Vector3.Transform(direction, Rotation);

    public Vector3 DirectionToLocal(Vector3 direction) => Vector3.Transform(direction, Quaternion.Conjugate(Rotation));

    public void LookAt(Vector3 point, Vector3? up = null)
    {
        if (point != Position)
            Rotation = Quaternion.Look(point - Position, up);
    }

    public void Turn(Vector3 degrees, bool local = true)
    {
        if (local)
            LocalRotation = localRotation * Quaternion.Euler(degrees);
        else
            Rotation = Quaternion.Euler(degrees) * Rotation;
    }

    internal void Attach(Transform parent)
    {
        Parent = parent;
        (parent.children ??= []).Add(this);
        Spoil(Stale.Axes);
    }

    internal void Detach()
    {
        if (ReferenceEquals(Parent, null))
            return;

        Parent.children!.RemoveAt(Parent.children.LastIndexOf(this));
        Parent = null;
        Spoil(Stale.Axes);
    }

    /// <summary>They keep their parent, and with it their place in the world.</summary>
    internal void DropChildren() => children = null;

    private protected override void End()
    {
        Log.Error($"{this}: a transform goes only with its object.");
        Doomed = Ending = false;
    }

    static Vector3 DivideOrZero(Vector3 a, Vector3 b) =>
        new(b.X == 0 ? 0 : a.X / b.X, b.Y == 0 ? 0 : a.Y / b.Y, b.Z == 0 ? 0 : a.Z / b.Z);

    void Spoil(Stale what)
    {
        if (stale >= what)
            return;

        stale = what;
        if (!ReferenceEquals(FirstPart, null) || children != null)
            PassOn(what);
    }

    void PassOn(Stale what)
    {
        for (var part = FirstPart; !ReferenceEquals(part, null); part = part.NextPart)
            part.Queue();

        if (children == null)
            return;

        foreach (var child in children)
            child.Spoil(what);
    }

    void Renew()
    {
        if (stale != Stale.Nothing)
            Recompute();
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void Recompute()
    {
        ref readonly var around = ref ReferenceEquals(Parent, null) ? ref NoParent : ref Parent.LocalToWorld;
        if (stale == Stale.Axes)
            RecomputeAxes(around);

        world.W = around.X * localPosition.X + around.Y * localPosition.Y + around.Z * localPosition.Z + around.W;
        stale = Stale.Nothing;
        version++;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void RecomputeAxes(in Matrix4x4 around)
    {
        AxesVersion++;
        if (localRotation.IsIdentity)
        {
            // What most of an interface is: its axes are its parent's.
            (world.X, world.Y, world.Z) = (around.X * localScale.X, around.Y * localScale.Y, around.Z * localScale.Z);
            worldRotation = ReferenceEquals(Parent, null) ? localRotation : Parent.worldRotation;
            return;
        }

        var own = Matrix4x4.CreateFromQuaternion(localRotation);
        (world.X, world.Y, world.Z) = (own.X * localScale.X, own.Y * localScale.Y, own.Z * localScale.Z);
        worldRotation = localRotation;
        if (ReferenceEquals(Parent, null))
            return;

        world *= around;
        worldRotation = Parent.worldRotation * localRotation;
    }

    /// <summary>What of the world values has to be computed anew.</summary>
    enum Stale : byte
    {
        Nothing,
        Place,
        Axes,
    }
}
