namespace Dravon;

/// <summary>Plays the title's animation on the loading screen, filmed from where its timeline says.</summary>
public sealed class LogoAnimController : Script
{
    /// <summary>Holds a timeline with the range "AnimRange", and a camera proxy.</summary>
    public SceneObject? AnimPrefab;

    public Camera? LogoCamera;

    SceneObject? animInstance;
    TimelineController? timelineController;
    CameraProxy? logoCameraProxy;

    public static LogoAnimController? FindLogoAnimController(SceneObject root) => root.Below<LogoAnimController>();

    public void BindCamera(Camera cam) => LogoCamera = cam;

    public void CreateAnim()
    {
        if (animInstance != null || AnimPrefab == null)
            return;

        animInstance = AnimPrefab.Copy(Host);
        animInstance.SetLayer(Host.Layer, below: true);
        timelineController = animInstance.Below<TimelineController>();
        logoCameraProxy = animInstance.Below<CameraProxy>();
    }

    public void PlayAnim() => timelineController.Alive?.PlayRange("AnimRange");

    /// <returns>True when it has ended.</returns>
    public bool UpdateAnim()
    {
        if (LogoCamera != null && logoCameraProxy != null)
        {
            LogoCamera.Transform.Position = logoCameraProxy.Transform.Position;
            LogoCamera.Transform.Rotation = logoCameraProxy.Transform.Rotation;
            LogoCamera.FieldOfView = logoCameraProxy.FieldOfView;
        }

        return timelineController == null || timelineController.Time >= timelineController.EndTime;
    }
}
