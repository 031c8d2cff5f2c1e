namespace Dravon;

/// <summary>For trying out framings: places the main camera so that a span of ground just fills its height.</summary>
public sealed class CameraFramingTest : Script
{
    /// <summary>The middle of the span, which runs along z.</summary>
    public Vector3 CreatePos = new(0, 48, 150);

    /// <summary>Half of its length.</summary>
    public float SphereRadius = 45;

    /// <summary>How far the camera looks down.</summary>
    public float RotX = 45;

    /// <summary>The angle of view to reckon with. The camera's own is left alone.</summary>
    public float VFOV = 60;

    /// <summary>Copies of it show the middle and the ends.</summary>
    public SceneObject? Marker;

    readonly List<SceneObject> markers = [];
    Camera? camera;

    protected override void OnStarted()
    {
        camera = Camera.Main;
        while (Marker != null && markers.Count < 3)
            markers.Add(Marker.Copy(Host));
    }

    protected override void OnStep()
    {
        for (var i = 0; i < markers.Count; i++)
            markers[i].Transform.Position = CreatePos + Vector3.Forward * SphereRadius * (i - 1);

        // Angles count from straight down; from a height of 1 the ground is seen from near to far.
        var (tilt, half) = ((90 - RotX) * Maths.DegToRad, VFOV / 2 * Maths.DegToRad);
        var (near, far) = (MathF.Tan(tilt - half), MathF.Tan(tilt + half));
        if (camera == null || far == near)
            return;

        var height = 2 * SphereRadius / (far - near);
        camera.Transform.Position = CreatePos + new Vector3(0, height, -SphereRadius - near * height);
        camera.Transform.Rotation = Quaternion.Euler(RotX, 0, 0);
    }
}

/// <summary>For trying out views: puts the camera of a cover point where another stands.</summary>
public sealed class CameraViewPresets : Script
{
    public Camera? CoverPointCamera;
    public List<Camera> CameraViews = [];

    public void SetCoverPointCamera(Camera target)
    {
        if (CoverPointCamera == null)
            return;

        CoverPointCamera.Transform.LocalPosition = target.Transform.LocalPosition;
        CoverPointCamera.Transform.LocalRotation = target.Transform.LocalRotation;
        CoverPointCamera.FieldOfView = target.FieldOfView;
    }
}
