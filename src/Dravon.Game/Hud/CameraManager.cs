namespace Dravon;

/// <summary>The camera of a mission and its modes.</summary>
public sealed class CameraManager : MonoSingletonAuto<CameraManager>
{
    /// <summary>The camera that shows the world.</summary>
    public static Camera? GetMainCamera() => Camera.Main;
}
