namespace Dravon;

/// <summary>How the player last looked at one island.</summary>
public sealed class CameraData(float distance, float angle, Vector3 position, Quaternion rotation)
{
    public float MaxCameraDistance { get; } = distance;

    /// <summary>From the camera to the point that it zooms on.</summary>
    public float CameraDistance { get; set; } = distance;

    public float CameraAngle { get; } = angle;

    public Vector3 FirstPosition { get; } = position;

    public Quaternion FirstRotation { get; } = rotation;

    public Vector3 CameraPosition { get; private set; } = position;

    public Quaternion CameraRotation { get; private set; } = rotation;

    public void Refresh(Vector3 position, Quaternion rotation) =>
        (CameraPosition, CameraRotation) = (position, rotation);
}
