namespace Dravon;

/// <summary>The modes of a mission's HUD.</summary>
public sealed class DravonHUDController : MonoSingletonAuto<DravonHUDController>
{
    public enum HUDMode { None, Editor, Game }

    public HUDMode Mode { get; private set; }

    public static void SetMode(HUDMode mode) => Instance.Mode = mode;
}
