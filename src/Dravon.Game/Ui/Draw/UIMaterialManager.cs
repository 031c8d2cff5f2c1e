namespace Dravon;

/// <summary>
/// Gives elements that look alike one and the same material, and destroys it when the last of them lets go.
/// </summary>
public sealed class UIMaterialManager : MonoSingletonAuto<UIMaterialManager>
{
    /// <summary>
    /// The colours that tell materials apart. Only texts have a second and a third: outline and shadow.
    /// </summary>
    public readonly record struct Colours(Colour Main, Colour Second = default, Colour Third = default)
    {
        public static implicit operator Colours(Colour main) => new(main);
    }

    /// <summary>A material counts by its name, which its copies keep; a bare shader has none.</summary>
    public readonly record struct MaterialID(
        string? Name, int Shader, int ExtraId, int Group, long Main, long Second, long Third);

    sealed class MaterialReference(MaterialID id, Material material)
    {
        public MaterialID Id = id;
        public readonly Material Material = material;
        public readonly Dictionary<int, UIElement> Elements = [];
        public int RefCount;
    }

    const int MinimumBatchingGroup = 0;
    const int MostSpares = 64;

    static readonly Dictionary<MaterialID, MaterialReference> SharedMaterials = [];
    static readonly Dictionary<int, MaterialReference> ByMaterial = [];

    /// <summary>Left over from changes of colour, for the next: a fading text needs another in every step.</summary>
    static readonly Stack<MaterialReference> Spares = [];

    static UIMaterialManager() => GameLoop.OnReset(ReleaseAllMaterials);

    internal static int Count => SharedMaterials.Count;

    /// <summary>Elements of the other groups make a material of their own.</summary>
    public static bool ShouldBatch(int group) => group >= MinimumBatchingGroup;

    public static MaterialID GetCachedMaterialID(Material original, int group, in Colours colours, int extraId) =>
        GetCachedMaterialID(original.Shader, group, colours, extraId) with { Name = original.Name };

    public static MaterialID GetCachedMaterialID(Shader shader, int group, in Colours colours, int extraId) =>
        new(null, shader.Id, extraId, group, Pack(colours.Main), Pack(colours.Second), Pack(colours.Third));

    /// <summary>A copy of the original that all share who ask alike. An element that asks twice counts once.</summary>
    /// <param name="extraId">Whatever else sets it apart: as a rule the id of its texture.</param>
    public static Material RetainSharedMaterial(
        Material original, int group, in Colours colours, UIElement? element, int extraId)
    {
        var id = GetCachedMaterialID(original, group, colours, extraId);
        return Retain(Find(id) ?? Add(id, new Material(original)), element);
    }

    public static Material RetainSharedMaterial(
        Shader shader, int group, in Colours colours, UIElement? element, int extraId)
    {
        var id = GetCachedMaterialID(shader, group, colours, extraId);
        return Retain(Find(id) ?? Add(id, new Material(shader)), element);
    }

    /// <summary>Moves an element from the material it holds to the one for other colours.</summary>
    public Material? ModifySharedMaterial(
        Material? current, int group, in Colours colours, UIElement? element, int extraId)
    {
        if (current == null)
            return null;

        var id = GetCachedMaterialID(current, group, colours, extraId);
        var next = Retain(Find(id) ?? Reuse(id, current) ?? Add(id, new Material(current)), element);
        if (next == current || Release(current, element) is not { } unused)
            return next;

        if (Spares.Count < MostSpares)
            Spares.Push(unused);
        else
            Destroy(current);
        return next;
    }

    public void ReleaseSharedMaterial(Material? material, UIElement? element) =>
        Destroy(Release(material, element)?.Material);

    /// <summary>Elements that still hold one are built again, with a new one.</summary>
    public static void ReleaseAllMaterials()
    {
        foreach (var entry in SharedMaterials.Values)
        {
            DestroyNow(entry.Material);
            foreach (var element in entry.Elements.Values)
                element.Alive?.InvalidateMesh();
        }

        while (Spares.TryPop(out var spare))
            DestroyNow(spare.Material);

        SharedMaterials.Clear();
        ByMaterial.Clear();
    }

    /// <returns>The entry, if that was its last user.</returns>
    static MaterialReference? Release(Material? material, UIElement? element)
    {
        if (material == null || !ByMaterial.TryGetValue(material.Id, out var entry))
            return null;
        if (element != null && !entry.Elements.Remove(element.Id))
            return null;
        if (--entry.RefCount > 0)
            return null;

        SharedMaterials.Remove(entry.Id);
        ByMaterial.Remove(material.Id);
        return entry;
    }

    static MaterialReference? Reuse(in MaterialID id, Material like)
    {
        if (!Spares.TryPop(out var spare) || spare.Material == null)
            return null;

        spare.Material.CopyFrom(like);
        (spare.Id, spare.Material.Name) = (id, like.Name);
        return SharedMaterials[id] = ByMaterial[spare.Material.Id] = spare;
    }

    static MaterialReference? Find(in MaterialID id) =>
        SharedMaterials.TryGetValue(id, out var entry) && entry.Material != null ? entry : null;

    static MaterialReference Add(in MaterialID id, Material material) =>
        SharedMaterials[id] = ByMaterial[material.Id] = new(id, material);

    static Material Retain(MaterialReference entry, UIElement? element)
    {
        if (element == null || entry.Elements.TryAdd(element.Id, element))
            entry.RefCount++;
        return entry.Material;
    }

    /// <summary>In steps of 1/255, with room above 1 for colours that brighten.</summary>
    static long Pack(Colour colour) =>
        (Step(colour.R) << 48) | (Step(colour.G) << 32) | (Step(colour.B) << 16) | Step(colour.A);

    static long Step(float channel) => (ushort)(int)(channel * 255);
}
