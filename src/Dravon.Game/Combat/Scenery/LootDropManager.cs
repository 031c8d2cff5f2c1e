namespace Dravon;

/// <summary>The place for what destroyed things drop. They drop nothing, so it holds nothing.</summary>
public sealed class LootDropManager : MonoSingletonAuto<LootDropManager>;
