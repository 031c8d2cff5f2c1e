namespace Dravon;

/// <summary>Turns its object as the camera is turned, when it is shown.</summary>
public sealed class BillBoard : Script
{
    /// <summary>It does so in every step.</summary>
    public bool ExpensiveBillboard;

    /// <summary>It stays upright and keeps looking at the camera.</summary>
    public bool YAxis;

    [Runtime] public Camera? M_Camera;

    protected override void OnEnabled()
    {
        M_Camera = GetCamera();
        if (M_Camera != null)
            Transform.Rotation = M_Camera.Transform.Rotation;
    }

    protected override void OnStep()
    {
        M_Camera = GetCamera();
        if (M_Camera == null)
            return;

        if (ExpensiveBillboard)
            Transform.Rotation = M_Camera.Transform.Rotation;
        if (YAxis)
            Transform.LookAt(M_Camera.Transform.Position with { Y = Transform.Position.Y });
    }

    public Camera? GetCamera() => Host.Layer == (int)Layers.User_UI3D && Host.Above<UIRoot>().Alive is { } root
        ? root.CameraUI
        : CameraManager.GetMainCamera();
}
