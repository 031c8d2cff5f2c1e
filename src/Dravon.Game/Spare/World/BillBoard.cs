namespace Dravon;

/// <summary>Turns its object as the camera is turned, when it is shown.</summary>
public sealed class BillBoard : Script
{
    /// <summary>It does so in every step.</summary>
    public bool ExpensiveBillboard;

    /// <summary>It stays upright and keeps looking at the camera.</summary>
    public bool YAxis;

    [Runtime] public Camera? FacedCamera;

    protected override void OnEnabled()
    {
        FacedCamera = GetCamera();
        if (FacedCamera != null)
            Transform.Rotation = FacedCamera.Transform.Rotation;
    }

    protected override void OnStep()
    {
        FacedCamera = GetCamera();
        if (FacedCamera == null)
            return;

        if (ExpensiveBillboard)
            Transform.Rotation = FacedCamera.Transform.Rotation;
        if (YAxis)
            Transform.LookAt(FacedCamera.Transform.Position with { Y = Transform.Position.Y });
    }

    public Camera? GetCamera() => Host.Layer == (int)Layers.User_UI3D && Host.Above<UIRoot>().Alive is { } root
        ? root.CameraUI
        : CameraManager.GetMainCamera();
}
