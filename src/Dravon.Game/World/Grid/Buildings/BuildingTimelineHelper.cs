namespace Dravon;

/// <summary>Lets a timeline squash and stretch the building that it is attached to.</summary>
public sealed class BuildingTimelineHelper : Script, IPoolRecycleable
{
    TimelineController? timelineController;

    [Runtime]
    public Vector3 BuildingScale
    {
        get;
        set
        {
            field = value;
            UpdateBuilding();
        }
    } = Vector3.One;

    protected override void OnCreated() => timelineController = Get<TimelineController>();

    protected override void OnStep()
    {
        if (timelineController.Alive?.ActiveRange?.Identifier == "DefaultRange")
            BuildingScale = Vector3.One;
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
        timelineController = Get<TimelineController>();
        BuildingScale = Vector3.One;
    }

    public void PoolObject_OnDestroy() => timelineController = null;

    public SceneObject? GetBuilding() => Transform.Parent.Alive?.Host;

    public void UpdateBuilding()
    {
        if (GetBuilding().Alive?.Transform.Alive is { } building && building.LocalScale != BuildingScale)
            building.LocalScale = BuildingScale;
    }

    /// <param name="force">Start it again even if it is playing.</param>
    public void PlayTimelineRange(string range, bool force)
    {
        if (timelineController != null && (force || timelineController.ActiveRange?.Identifier != range))
            timelineController.PlayRange(range, forceUpdate: true);
    }
}
