namespace Dravon;

/// <summary>Sways a thing of the base view, and tilts it the more the further it is from the camera.</summary>
public sealed class MoveRotate : Script
{
    const float TiltPerMetre = 0.5f;

    public Vector3 MoveVector;

    /// <summary>In radians a second.</summary>
    public float MoveSpeed;

    /// <summary>The axis about which it spins while there is no camera.</summary>
    public Vector3 RotateVector;

    public float RotateSpeed;

    double time;
    Vector3 startPosition;
    Quaternion startRotation;

    protected override void OnStarted() => (startPosition, startRotation) = (Transform.Position, Transform.Rotation);

    protected override void OnStep()
    {
        if (UIGame.Instance.Alive is not { } view)
        {
            time = 0;
            return;
        }

        time += Clock.Delta;
        var position = Transform.Position = startPosition + MoveVector * (float)Math.Sin(time * MoveSpeed);
        Transform.Rotation = startRotation * (FindCamera(view).Alive is { } camera
            ? Quaternion.Euler((camera.Transform.Position.Z - position.Z) * TiltPerMetre, 0, 0)
            : Quaternion.AngleAxis((float)(time * RotateSpeed % 360), RotateVector));
    }

    static Camera? FindCamera(UIGame view)
    {
        if (MenuController.GetMode() == MenuModes.MainMenu)
            return view.Camera3D;

        var editor = CameraManager.Instance.EditorCamera;
        return editor != null && editor.Host.ActiveInHierarchy ? editor : MenuController.GetMap3DCamera();
    }
}
