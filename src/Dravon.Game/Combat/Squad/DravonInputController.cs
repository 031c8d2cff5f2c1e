namespace Dravon;

/// <summary>Turns touches during a mission into orders for the squad.</summary>
public sealed class DravonInputController : MonoSingletonAuto<DravonInputController>;
