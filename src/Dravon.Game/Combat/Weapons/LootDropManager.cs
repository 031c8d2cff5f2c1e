namespace Dravon;

// Later: the tables of drops, and the pickups that come of them.
/// <summary>What destroyed things drop.</summary>
public sealed class LootDropManager : MonoSingletonAuto<LootDropManager>;
