namespace Dravon;

/// <summary>The camera of a mission and its modes.</summary>
public sealed class CameraManager : MonoSingletonAuto<CameraManager>;
