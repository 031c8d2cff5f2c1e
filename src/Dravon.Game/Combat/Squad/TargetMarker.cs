namespace Dravon;

/// <summary>Something that can be aimed at.</summary>
public sealed partial class TargetMarker : Script
{
    [Flags]
    public enum TargetType
    {
        Environment = 8,
        BuildingFocus = 64,
        ALL = 127,
        Disabled = 1 << 20,
    }

    public string TargetName = "";
    [AlsoNamed("targetType")] public TargetType Type = TargetType.ALL;
    public Vector3 VTMOffset;
    public Transform? ParentTransform;
    public BuildingController? BuildingOwner;

    public static TargetMarker AddTargetMarker(BuildingDestructibleGroup group, float radius) =>
        group.Host.GetOrAdd<TargetMarker>();

    /// <summary>Takes the hits that are aimed at this marker.</summary>
    [Runtime] public SceneObject? RedirectOwnerObj;

    public SceneObject? OwnerObj { get; private set; }

    public void SetOwnerObject(SceneObject owner) => OwnerObj = owner;
}
