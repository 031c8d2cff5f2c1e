namespace Dravon;

/// <summary>The modes that a fight goes through, from the landing to its end.</summary>
public sealed class DravonGameController : MonoSingletonAuto<DravonGameController>;
