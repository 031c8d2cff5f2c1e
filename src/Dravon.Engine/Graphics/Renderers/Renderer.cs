namespace Dravon.Engine;

public enum ShadowCastingMode
{
    Off,
    On,
    TwoSided,
    ShadowsOnly,
}

/// <summary>Draws a mesh where its object stands, each part with one material.</summary>
public abstract class Renderer : Component
{
    Material?[] materials = [];

    /// <summary>
    /// Copies of its own, made at the first reading and destroyed with it. The array is the caller's.
    /// </summary>
    [AlsoNamed("material")]
    public Material?[] Materials
    {
        get
        {
            for (var slot = 0; slot < materials.Length; slot++)
                MakeOwn(slot);
            return SharedMaterials;
        }
        set => SharedMaterials = value;
    }

    /// <summary>The materials as they are, shared with whoever else uses them. The array is the caller's.</summary>
    [Runtime]
    public Material?[] SharedMaterials
    {
        get => [.. materials];
        set
        {
            materials = [.. value];
            Changed();
        }
    }

    /// <summary>The first material as a copy of its own.</summary>
    [Runtime]
    public Material? Material
    {
        get => materials.Length == 0 ? null : MakeOwn(0);
        set => SharedMaterial = value;
    }

    [Runtime]
    public Material? SharedMaterial
    {
        get => SharedMaterialAt(0);
        set
        {
            if (materials.Length == 0)
                materials = new Material?[1];
            else if (ReferenceEquals(materials[0], value))
                return;

            materials[0] = value;
            Changed();
        }
    }

    public int MaterialCount => materials.Length;

    public ShadowCastingMode ShadowCastingMode { get; set => Change(ref field, value); } = ShadowCastingMode.On;

    public bool CastShadows
    {
        get => ShadowCastingMode != ShadowCastingMode.Off;
        set => ShadowCastingMode = value ? ShadowCastingMode.On : ShadowCastingMode.Off;
    }

    public bool ReceiveShadows { get; set => Change(ref field, value); } = true;

    /// <summary>
    /// Among see-through things of one queue and distance, the higher is drawn later. Within ±250,000.
    /// </summary>
    public int Order { get; set => Change(ref field, value); }

    /// <summary>Kept for content that has them. There is no baked light, so these four change nothing.</summary>
    public int LightmapIndex { get; set; } = -1;

    public Vector4 LightmapScaleOffset { get; set; } = new(1, 1, 0, 0);

    public bool UseLightProbes { get; set; }

    public Transform? ProbeAnchor { get; set; }

    /// <summary>In the world; also while it is switched off.</summary>
    public virtual Box Bounds => (DrawnMesh.Alive?.Bounds ?? default).Transformed(Transform.LocalToWorld);

    /// <summary>Where its records begin; -1 while it has none.</summary>
    internal int FirstRecord { get; set; } = -1;

    /// <summary>It moved until it was switched off, and will probably go on when it comes back.</summary>
    internal bool WasMoving { get; set; }

    /// <summary>Another level of its <see cref="LodGroup"/> is shown.</summary>
    internal bool HiddenByLod { get; set => Change(ref field, value); }

    internal abstract Mesh? DrawnMesh { get; }

    /// <summary>It wants <see cref="Prepare"/> before each camera.</summary>
    internal virtual bool Prepares => false;

    /// <summary>Its mesh and bounds are in the world already, whatever its transform says.</summary>
    internal virtual bool DrawnInWorld => false;

    public Material? SharedMaterialAt(int slot) => slot < materials.Length ? materials[slot].Alive : null;

    /// <summary>The material of one slot as a copy of its own.</summary>
    public Material? MaterialAt(int slot) => slot < materials.Length ? MakeOwn(slot) : null;

    internal virtual Material? DrawnMaterial(int slot) => SharedMaterialAt(slot);

    /// <summary>Fills its mesh for the camera that is about to draw.</summary>
    internal virtual void Prepare(in CameraView view)
    {
    }

    /// <summary>Something that its records hold has changed.</summary>
    internal void Changed()
    {
        if (FirstRecord >= 0)
            DrawRecords.Renew(this);
    }

    protected override void OnCreated()
    {
        // It is the copy of a renderer that had materials of its own, and those will go with that one.
        for (var slot = 0; slot < materials.Length; slot++)
        {
            if (!ReferenceEquals(materials[slot].Alive?.Owner, null))
                MakeOwn(slot);
        }
    }

    protected override void OnEnabled() => DrawRecords.Add(this);

    protected override void OnDisabled() => DrawRecords.Remove(this);

    protected override void OnDestroyed()
    {
        foreach (var material in materials)
        {
            if (ReferenceEquals(material.Alive?.Owner, this))
                DestroyNow(material);
        }
    }

    private protected void Change<T>(ref T storage, T value)
    {
        if (EqualityComparer<T>.Default.Equals(storage, value))
            return;

        storage = value;
        Changed();
    }

    Material? MakeOwn(int slot)
    {
        var material = materials[slot].Alive;
        if (material == null || ReferenceEquals(material.Owner, this))
            return material;

        materials[slot] = new Material(material) { Owner = this };
        Changed();
        return materials[slot];
    }
}
