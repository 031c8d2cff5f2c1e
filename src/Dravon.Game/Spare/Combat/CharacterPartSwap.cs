/*
 * Waits until ReplacementPart is set, then does the swap in one step and destroys itself. The
 * skinned renderer takes the other model's mesh and materials but is bound to this figure's bones,
 * matched by name. The remaining components on the renderer's object are then replaced by copies
 * of the source's.
 */
namespace Dravon;

/// <summary>Lets a figure show another model's skinned mesh on its own bones, once it is given one.</summary>
public sealed class CharacterPartSwap : Script
{
    public SceneObject? ReplacementPart;

    protected override void OnStep()
    {
        if (ReplacementPart == null)
            return;

        if (ReplacementPart.Below<SkinnedRenderer>().Alive is { } source && Host.Below<SkinnedRenderer>().Alive is { } target)
        {
            TakeMesh(source, target);
            TakeComponents(source.Host, target.Host);
        }

        // Reached even if either renderer is missing, so the swap is tried only once.
        Destroy(this);
    }

    /// <summary>
    /// Leaves out what must survive on the target: its transform, its renderer and this script.
    /// </summary>
    static bool BelongsToPart(Component component) =>
        component is not (Engine.Transform or SkinnedRenderer or CharacterPartSwap);

    static void TakeMesh(SkinnedRenderer source, SkinnedRenderer target)
    {
        Transform? skeleton = null;
        // Climbs from the renderer until some ancestor has a direct child named "GameRoot";
        // without one, the mesh stays as it was.
        for (var above = target.Transform; above != null && skeleton == null; above = above.Parent)
            skeleton = above.Children().Find(child => child.Name == "GameRoot");
        if (skeleton == null)
            return;

        // A skinned mesh refers to bones by index, so the source's order is kept and only each
        // entry is exchanged for its namesake.
        target.Bones = Array.ConvertAll(source.Bones, Own);
        (target.RootBone, target.Mesh, target.SharedMaterials) = (Own(source.RootBone), source.Mesh, source.SharedMaterials);

        Transform? Own(Transform? bone) => bone == null ? null : Helper.FindInChildren(skeleton, bone.Name);
    }

    static void TakeComponents(SceneObject source, SceneObject target)
    {
        // ToList fixes the selection before anything is destroyed; the last component goes first.
        foreach (var old in target.Components.Where(BelongsToPart).Reverse().ToList())
            Destroy(old);
        foreach (var component in source.Components.Where(BelongsToPart))
            CharacterColliderSetup.CopyComponent(component, target);
    }
}
