namespace Dravon;

/// <summary>
/// What a drawn element holds while it is on screen: its mesh, its material and the pooled components that show them.
/// </summary>
sealed class UIDrawing(UIElement owner)
{
    /// <summary>The batching group of elements that keep their material to themselves.</summary>
    public const int OwnMaterial = -1;

    /// <summary>The group that the present material was obtained for.</summary>
    int prevBatchingGroup;

    /// <summary>What the element's own material was made from.</summary>
    EngineObject? madeFrom;

    MeshHolder? meshFilter;

    public Mesh? SharedMesh { get; private set; }

    public Material? SharedMaterial { get; private set; }

    public MeshRenderer? MeshRenderer { get; private set; }

    /// <summary>Whether the render pass has reason to give the element a mesh.</summary>
    public bool IsShown(UIClipper.ClipStatus status) =>
        status != UIClipper.ClipStatus.Total
        && owner.ReadFlag(UIElement.CoreFlags.ActiveInHierarchy)
        && owner.GetIsVisibleInHierarchy();

    /// <summary>Makes or borrows whatever of mesh and components is missing.</summary>
    public Mesh Obtain(int batchingGroup, bool castShadows, bool receiveShadows)
    {
        if (MeshRenderer == null || meshFilter == null)
        {
            meshFilter = UIManager.ObtainMeshFilter(owner);
            MeshRenderer = UIManager.ObtainMeshRenderer(owner, batchingGroup);
            MeshRenderer.CastShadows = castShadows;
            MeshRenderer.ReceiveShadows = receiveShadows;
        }

        if (SharedMesh == null)
            SharedMesh = new Mesh { Dynamic = true };
        meshFilter.SharedMesh = SharedMesh;
        return SharedMesh;
    }

    /// <summary>
    /// Draws with a copy of the original: the cache's, or in a group that does not batch the element's own.
    /// </summary>
    /// <param name="texture">Takes the place of the original's picture.</param>
    /// <param name="variant">0 or 1: tells apart two materials of one texture.</param>
    public Material Use(
        Material original, int group, in UIMaterialManager.Colours colours, Texture? texture, int variant = 0)
    {
        var material = UIMaterialManager.ShouldBatch(group)
            ? UIMaterialManager.RetainSharedMaterial(original, group, colours, owner, IdOf(texture) + variant)
            : OwnCopyOf(original).Alive ?? new Material(original);
        if (texture != null)
            material.MainTexture = texture;
        return Hold(material, group, original);
    }

    public Material Use(Shader shader, int group, Colour colour)
    {
        var material = UIMaterialManager.ShouldBatch(group)
            ? UIMaterialManager.RetainSharedMaterial(shader, group, colour, owner, 0)
            : OwnCopyOf(shader).Alive ?? new Material(shader);
        return Hold(material, group, shader);
    }

    /// <summary>Moves to the cache's material for these colours. Writing them into it is left to the caller.</summary>
    public Material? Recolour(in UIMaterialManager.Colours colours, int variant = 0)
    {
        if (SharedMaterial == null || !UIMaterialManager.ShouldBatch(prevBatchingGroup))
            return SharedMaterial.Alive;

        var extraId = IdOf(SharedMaterial.MainTexture) + variant;
        SharedMaterial =
            UIMaterialManager.Instance.ModifySharedMaterial(SharedMaterial, prevBatchingGroup, colours, owner, extraId);
        MeshRenderer.Alive?.SharedMaterial = SharedMaterial;
        return SharedMaterial;
    }

    public void ReleaseMaterial()
    {
        if (SharedMaterial == null)
            return;

        if (!UIMaterialManager.ShouldBatch(prevBatchingGroup))
            EngineObject.Destroy(SharedMaterial);
        else if (UIMaterialManager.ValidInstance)
            UIMaterialManager.Instance.ReleaseSharedMaterial(SharedMaterial, owner);

        SharedMaterial = null;
        madeFrom = null;
        MeshRenderer.Alive?.SharedMaterial = null;
    }

    public void CleanUp(bool releaseComponents, bool immediate)
    {
        ReleaseMaterial();
        EngineObject.Destroy(SharedMesh);
        SharedMesh = null;
        meshFilter.Alive?.SharedMesh = null;
        if (!releaseComponents)
            return;

        UIManager.ReleaseMeshInfo(owner, immediate);
        meshFilter = null;
        MeshRenderer = null;
    }

    /// <summary>The style of that name in the skin of the element's root.</summary>
    public UISkin.UIStyle? FindStyle(string name) =>
        owner.Root == null ? null : UIManager.GetSkin(owner.Root.Skin)?.GetStyle(name);

    Material? OwnCopyOf(EngineObject original) =>
        madeFrom == original && !UIMaterialManager.ShouldBatch(prevBatchingGroup) ? SharedMaterial : null;

    Material Hold(Material material, int group, EngineObject original)
    {
        if (material != SharedMaterial)
        {
            // Clean-up must not bring the manager to life, so it has to be there by now.
            _ = UIMaterialManager.Instance;
            ReleaseMaterial();
            SharedMaterial = material;
            prevBatchingGroup = group;
            UIShaders.UseVertexColours(material, true);
        }

        madeFrom = original;
        MeshRenderer.Alive?.SharedMaterial = material;
        return material;
    }

    static int IdOf(Texture? texture) => texture == null ? 0 : texture.Id;
}
