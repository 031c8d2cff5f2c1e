namespace Dravon;

/// <summary>What destroyed things drop.</summary>
public sealed class LootDropManager : MonoSingletonAuto<LootDropManager>;
