namespace Dravon;

/// <summary>A camera that follows the player, and the one that it ends in.</summary>
public sealed class TrackPlayerInfo
{
    public SceneObject? MayaCamera;
    public Camera? EndCamera;
    public float EaseOutTime, InitialVFOV;
}

/// <summary>Describes a move of the camera to a cover point. Making the move is up to whoever reads it.</summary>
public class CameraTrigger : Script
{
    public TrackPlayerInfo TrackPlayerInfo = new();
    public MoveToCoverPointInfo MoveToCoverPointInfo = new();

    public virtual Camera? GetEndCamera() => MoveToCoverPointInfo.EndCamera;

    public virtual void SetEndCamera(Camera? camera) => MoveToCoverPointInfo.EndCamera = camera;
}

/// <summary>A move along a curve, from the start camera through the inner points to the end camera.</summary>
public sealed class CameraTriggerSpline : CameraTrigger
{
    /// <summary>The first and the last are not reached: they shape how the curve leaves and arrives.</summary>
    public List<Vector3> Points = [];

    public SplineToCoverPointInfo SplineToCoverPointInfo = new();

    protected override void OnStarted() => SetSplineControlPoints();

    public override Camera? GetEndCamera() => SplineToCoverPointInfo.EndCamera;

    public override void SetEndCamera(Camera? camera) => SplineToCoverPointInfo.EndCamera = camera;

    public void SetSplineControlPoints()
    {
        Vector3[] controlPoints =
        [
            .. Points.Take(1), .. At(SplineToCoverPointInfo.StartCamera), .. Points.Skip(1).SkipLast(1),
            .. At(SplineToCoverPointInfo.EndCamera), .. Points.Skip(1).TakeLast(1),
        ];
        if (controlPoints.Length > 0)
            SplineToCoverPointInfo.Spline.SetControlPoints(controlPoints);

        static Vector3[] At(Camera? camera) => camera == null ? [] : [camera.Transform.Position];
    }
}

/// <summary>Hands the mission's camera to the <see cref="CameraProxy"/> of the scene that it comes with.</summary>
public sealed class CameraTimelineHandler : Script
{
    protected override void OnStarted() => CameraManager.SetMode(CameraManager.CameraMode.Proxy);
}
