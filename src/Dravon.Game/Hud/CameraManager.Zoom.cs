namespace Dravon;

// Narrows or widens the view towards a group of targets. It rests unless somebody drives it in each step.
public sealed partial class CameraManager
{
    const float ZoomFOVMin = 70;

    bool zooming;
    float zoomBlend, zoomTargetRadius, zoomTargetRadiusVertical;

    /// <summary>Every mode that drives the game's camera begins without zoom.</summary>
    public void InitialiseCommon() => (zooming, zoomBlend, zoomTargetRadius, zoomTargetRadiusVertical) = (false, 0, 0, 0);

    // Later: the angle that holds the target.
    float Zoomed(float fov, Vector3 pos, float radius) => zooming ? Maths.Lerp(fov, ZoomFOVMin, zoomBlend) : fov;
}
