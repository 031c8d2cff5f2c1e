namespace Dravon;

/// <summary>
/// Stands beside a camera that draws UI roots, to have something else moved in its place or to carry roots.
/// </summary>
public sealed class UICamera : Script
{
    readonly record struct RootInfo(Transform RelocatedTransform, Transform? OldParent);

    const float AttachedDistance = 35;

    public Clearing VrClearFlags;

    readonly Dictionary<UIRoot, RootInfo> attachedUIRoots = [];

    /// <summary>What a root moves instead of the camera.</summary>
    public Transform? TransformProxy { get; set; }

    public Clearing DefaultClearFlags { get; private set; }

    /// <summary>Holds the root in front of the camera, together with all that is above it in the scene.</summary>
    public void AttachUIRoot(UIRoot root)
    {
        var top = root.Transform.Root;
        if (!attachedUIRoots.TryAdd(root, new(top, top.Parent)))
            return;

        top.SetParent(Transform, keepWorld: false);
        top.SetLocal(Vector3.Zero, Quaternion.Identity, top.LocalScale);
        HoldInFront(root);
    }

    public void DetatchUIRoot(UIRoot root)
    {
        if (attachedUIRoots.Remove(root, out var info))
            info.RelocatedTransform.Alive?.SetParent(info.OldParent);
    }

    protected override void OnCreated() => DefaultClearFlags = Get<Camera>().Alive?.Clear ?? default;

    protected override void OnLateStep()
    {
        foreach (var root in attachedUIRoots.Keys)
        {
            if (root != null)
                HoldInFront(root);
        }
    }

    static void HoldInFront(UIRoot root)
    {
        root.Transform.LocalPosition = (root.RenderSize.ToVector() / 2 - root.PivotPoint).WithZ(AttachedDistance);
        root.Transform.LocalRotation = Quaternion.Identity;
    }
}
