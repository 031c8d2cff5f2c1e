namespace Dravon;

public sealed partial class CameraManager
{
    /// <summary>How fast the camera's interest in one enemy grows and fades, a second.</summary>
    public float CameraTargetingWeightRiseRate = 5, CameraTargetingWeightDropRate = 1;
}
