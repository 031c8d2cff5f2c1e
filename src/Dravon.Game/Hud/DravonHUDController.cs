namespace Dravon;

/// <summary>The modes of a mission's HUD.</summary>
public sealed class DravonHUDController : MonoSingletonAuto<DravonHUDController>;
