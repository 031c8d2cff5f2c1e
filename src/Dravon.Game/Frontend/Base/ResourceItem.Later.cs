namespace Dravon;

// Later: the label shows what its mode says, as seen by the camera.
public sealed partial class ResourceItem
{
    public enum Mode { Inactive, Info = 4 }

    Mode mode;

    public Mode GetMode() => mode;

    public void SetMode(Mode newMode) => mode = newMode;

    public void LinkToCamera(Camera? viewer)
    {
    }
}
