namespace Dravon;

/// <summary>Shakes any objects as its timeline shakes the child "ProxyGameObject".</summary>
public sealed class CameraShake : Script
{
    public Vector3 GlobalScale = Vector3.One;

    readonly List<(Transform Target, Vector3 Home, Vector3 Scale)> shaken = [];
    TimelineController? timelineController;
    Transform? shakeProxyTransform;

    protected override void OnStarted()
    {
        timelineController = Get<TimelineController>();
        if (timelineController == null)
            return;

        timelineController.RangeCallback = RangeCallback;
        shakeProxyTransform = Host.Need("ProxyGameObject").Transform;
    }

    protected override void OnStep()
    {
        if (timelineController.Alive?.ActiveRange == null)
            shaken.Clear();
    }

    /// <summary>Those that are being shaken are put back first. Without such a range nothing changes.</summary>
    /// <param name="scales">One for each target.</param>
    public void ApplyCameraShake(IEnumerable<SceneObject> targets, IEnumerable<Vector3> scales, string rangeName)
    {
        if (timelineController == null || !timelineController.PlayRange(rangeName))
            return;

        ReleaseTransforms();
        foreach (var (target, scale) in targets.Zip(scales))
            shaken.Add((target.Transform, target.Transform.Position, scale));
    }

    public void ReleaseTransforms()
    {
        foreach (var (target, rest, _) in shaken)
            target.Alive?.Position = rest;
        shaken.Clear();
    }

    void RangeCallback(TimelineRangeCallbackData data)
    {
        var offset = (shakeProxyTransform.Alive?.LocalPosition ?? Vector3.Zero) * GlobalScale;
        foreach (var (target, rest, scale) in shaken)
        {
            if (target != null)
                target.Position = rest + target.Rotation * (offset * scale);
        }
    }
}

/// <summary>Shakes the mission's camera once, when its object first comes on.</summary>
public sealed class ShakeCamera : Script
{
    public float Duration = 2, Magnitude = 2;

    protected override void OnStarted() => CameraManager.SetShake(Duration, Magnitude);
}
