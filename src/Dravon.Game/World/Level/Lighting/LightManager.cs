namespace Dravon;

/// <summary>The lights of the level.</summary>
public sealed class LightManager : MonoSingletonAuto<LightManager>;
