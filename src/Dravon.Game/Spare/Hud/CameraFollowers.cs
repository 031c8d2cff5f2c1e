namespace Dravon;

/// <summary>Rides along with the mission's camera, offset by the pose in which it was placed.</summary>
public sealed class TrackCamera : Script
{
    Vector3 initialPosition;
    Quaternion initialRotation;

    protected override void OnStarted() =>
        (initialPosition, initialRotation) = (Transform.LocalPosition, Transform.LocalRotation);

    protected override void OnStep()
    {
        if (CameraManager.GetMainCamera().Alive?.Transform.Alive is { } camera)
            (Transform.Position, Transform.Rotation) =
                (camera.Position + initialPosition, camera.Rotation * initialRotation);
    }
}

/// <summary>Hangs its camera on one that was animated in a modelling program, where cameras look backwards.</summary>
public sealed class MayaCameraConverter : Script
{
    /// <summary>From the horizontal angle that such programs give to our vertical one.</summary>
    const float VerticalShare = 0.596f;

    public SceneObject? MayaCamera;
    public float MayaCameraAngleOfView;

    protected override void OnStarted()
    {
        if (MayaCamera != null)
        {
            Transform.SetParent(MayaCamera.Transform);
            (Transform.LocalPosition, Transform.LocalRotation) = (Vector3.Zero, Quaternion.Euler(0, 180, 0));
        }

        if (MayaCameraAngleOfView >= 0)
            Get<Camera>().Alive?.FieldOfView = MayaCameraAngleOfView * VerticalShare;
        else
            Log.Error($"mayaCameraAngleOfView should be greater than 0. It's = {MayaCameraAngleOfView}");
    }
}

/// <summary>Keeps its object over one of the world. Its parent counts pixels from the middle of the screen.</summary>
public sealed class WorldToUISpace : Script
{
    public Camera? MapCamera { get; set; }

    public SceneObject? GoEffectRoot { get; set; }

    protected override void OnStep()
    {
        if (MapCamera == null || GoEffectRoot == null)
            return;

        var middle = new Vector3(Window.Width, Window.Height, 0) / 2;
        Transform.SetLocal(
            MapCamera.WorldToScreen(GoEffectRoot.Transform.Position) - middle, Quaternion.Identity, Vector3.One);
    }
}
